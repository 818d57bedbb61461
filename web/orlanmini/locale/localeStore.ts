import { createRememberedChoice } from '../../kit/config/rememberedChoice';
import { PageLocale } from './pageLanguages';

/** Apart from "locale", under which the console of the same origin keeps its own language. */
const choice = createRememberedChoice('orlanmini-locale', String);

/** The language that the operator chose on this page, also at its next start. */
export const LocaleStore = {
  en: PageLocale.enUS,
  cn: PageLocale.zhCN,
  /** Without a choice the browser decides between two languages. */
  get: (): string => choice.get() ?? (navigator.language.startsWith('en') ? PageLocale.enUS : PageLocale.zhCN),
  /** Nothing until the operator has chosen. */
  getChoice: choice.get,
  set: choice.set,
  isEn: (): boolean => LocaleStore.get() === PageLocale.enUS,
  subscribe: choice.subscribe,
};
