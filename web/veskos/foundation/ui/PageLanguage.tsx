import { type ReactNode, useContext, useMemo } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { configureKit } from '../../../kit/config/kitSettings';
import { setGlobalLocale } from '../../../kit/locale/globalLocale';
import { ConfigManage } from '../config/runtimeConfig';
import { GlobalInstances } from '../instances/globalInstances';
import { LocaleContext, type LocaleContextValue } from '../instances/localeContext';
import { logger } from '../logging/logger';
import type { LocaleId } from '../messages/localeId';
import { type FormatMessage, formatterFor, STORED_LANGUAGE_KEY } from '../messages/lookup';
import { fetchDictionary, PAGE_DICTIONARIES } from '../messages/pageDictionaries';
import { DBManager } from '../storage/dbManager';
import { pageLanguageAtom } from '../stores/pageLanguageAtom';

const languageStore = createStore<LocaleContextValue>(() => ({
  locale: '',
  setLocale: (locale) =>
    setPageLanguage(locale).catch((error) => logger.error('[PageLanguage] the texts could not be fetched', error)),
}));
let chosenLocale: LocaleId | undefined;

/** Switches to the language that the operator has chosen, and remembers it for later starts. */
export const setPageLanguage = (locale: LocaleId) => showPageLanguage(locale, { isChoice: true });

/**
 * Switches the language of the page. Views, the kit's controls and code outside the views all follow. The switch is
 * immediate if the texts are loaded. Otherwise it waits for them, unless another language is chosen meanwhile.
 */
export async function showPageLanguage(locale: LocaleId, { isChoice = false } = {}): Promise<void> {
  chosenLocale = locale;
  if (!PAGE_DICTIONARIES.has(locale)) await fetchDictionary(locale);
  if (locale !== chosenLocale) return;

  ConfigManage.getInstance().setInitLang(locale);
  configureKit({ messages: PAGE_DICTIONARIES.get(locale) });
  setGlobalLocale(locale, { isChoice });
  languageStore.setState({ locale });
  GlobalInstances.getInstance().setLocaleContext(languageStore.getState());
  pageLanguageAtom.set(locale);
  DBManager.getInstance()
    .setItem(STORED_LANGUAGE_KEY, locale)
    .catch((error) => logger.error('[PageLanguage] the language could not be stored', error));
}

export function PageLanguageProvider({ children }: { children: ReactNode }) {
  return <LocaleContext value={useStore(languageStore)}>{children}</LocaleContext>;
}

export function useFormatMessage(): FormatMessage {
  const { locale } = useContext(LocaleContext);
  return useMemo(() => formatterFor(locale), [locale]);
}
