import { createContext } from 'react';
import type { LocaleId } from '../messages/localeId';

export interface LocaleContextValue {
  /** Empty outside a provider. */
  locale: LocaleId | '';
  setLocale(locale: LocaleId): void;
}

/** For views. Code outside the view tree asks `GlobalInstances` for the value when it needs it. */
export const LocaleContext = createContext<LocaleContextValue>({ locale: '', setLocale() {} });
