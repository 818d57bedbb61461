import type { Dictionary } from '../../../kit/locale/dictionary';
import ENGLISH from './languages/en-US';
import { LocaleId } from './localeId';

const fetchTraditional = () => import('./languages/zh-TW');

const CHINESE: Partial<Record<LocaleId, () => Promise<{ default: Dictionary }>>> = {
  [LocaleId.zhCN]: () => import('./languages/zh-CN'),
  [LocaleId.zhTW]: fetchTraditional,
  [LocaleId.zhHK]: fetchTraditional,
};

const dictionaries = new Map<string, Dictionary>(
  Object.values(LocaleId).flatMap((locale) => (CHINESE[locale] ? [] : [[locale, ENGLISH]])),
);

/**
 * The dictionaries that the page has loaded, by language. English is always there, also for the languages without texts
 * of their own. Chinese is fetched only when it is chosen, so that the page starts faster.
 */
export const PAGE_DICTIONARIES: ReadonlyMap<string, Dictionary> = dictionaries;

export async function fetchDictionary(locale: LocaleId): Promise<void> {
  const fetchChinese = CHINESE[locale];
  if (fetchChinese && !dictionaries.has(locale)) dictionaries.set(locale, (await fetchChinese()).default);
}
