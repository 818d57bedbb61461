import { createContext } from 'react';
import type { LocaleId } from '../messages/localeId';

export interface LocaleContextValue {
  /** The language of the page. It is empty outside a provider. */
  locale: LocaleId | '';
  setLocale(locale: LocaleId): void;
}

/** The language for views. Code outside of views finds it in `GlobalInstances`. */
export const LocaleContext = createContext<LocaleContextValue>({ locale: '', setLocale() {} });
