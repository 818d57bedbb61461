import { type ReactNode, useContext, useMemo } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { configureKit } from '../../../kit/config/kitSettings';
import { setGlobalLocale } from '../../../kit/locale/globalLocale';
import { ConfigManage } from '../config/runtimeConfig';
import { GlobalInstances } from '../instances/globalInstances';
import { LocaleContext, type LocaleContextValue } from '../instances/localeContext';
import { logger } from '../logging/logger';
import { MESSAGE_TABLES } from '../messages/dictionaries';
import type { LocaleId } from '../messages/localeId';
import { type FormatMessage, formatterFor, STORED_LANGUAGE_KEY } from '../messages/lookup';
import { DBManager } from '../storage/dbManager';
import { pageLanguageAtom } from '../stores/pageLanguageAtom';

const languageStore = createStore<LocaleContextValue>(() => ({ locale: '', setLocale: setPageLanguage }));

/** The one way to switch the language: views, the kit's controls and code outside the views all follow. */
export function setPageLanguage(locale: LocaleId): void {
  ConfigManage.getInstance().setInitLang(locale);
  configureKit({ messages: MESSAGE_TABLES.get(locale) });
  setGlobalLocale(locale);
  languageStore.setState({ locale });
  pageLanguageAtom.set(locale);
  GlobalInstances.getInstance().setLocaleContext(languageStore.getState());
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
