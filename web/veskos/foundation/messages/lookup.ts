import { fillPlaceholders, type PlaceholderValues } from '../../../common/fillPlaceholders';
import { ConfigManage } from '../config/runtimeConfig';
import { DBManager } from '../storage/dbManager';
import type { MessageId } from './dictionaries';
import { isLocaleId, LocaleId } from './localeId';
import { fetchDictionary, PAGE_DICTIONARIES } from './pageDictionaries';

export type { MessageId };

export interface MessageDescriptor {
  id: MessageId;
}

export type FormatMessage = (descriptor: MessageDescriptor, values?: PlaceholderValues) => string;

/** The key under which the page's database keeps the language, for code that runs without the page's configuration. */
export const STORED_LANGUAGE_KEY = 'vesko-locale';

/** Gives a text with its placeholders. It is empty when the language lacks it, and no other language steps in. */
export const getLocalizedText = (locale: string, { id }: MessageDescriptor): string =>
  PAGE_DICTIONARIES.get(locale)?.[id] ?? '';

export const formatterFor =
  (locale: string): FormatMessage =>
  (descriptor, values) =>
    fillPlaceholders(getLocalizedText(locale, descriptor), values);

/** Gives a text in the page's present language. Views use `useFormatMessage` instead, which follows a change. */
export const formatMessage: FormatMessage = (descriptor, values) =>
  formatterFor(ConfigManage.getInstance().getInitLang())(descriptor, values);

export async function formatMessageAsync(descriptor: MessageDescriptor, values?: PlaceholderValues): Promise<string> {
  const stored = await DBManager.getInstance().getItem(STORED_LANGUAGE_KEY);
  const locale = isLocaleId(stored) ? stored : LocaleId.zhCN;
  await fetchDictionary(locale);
  return formatterFor(locale)(descriptor, values);
}
