import { createRememberedChoice } from '../../kit/config/rememberedChoice';
import { PageLocale } from './pageLanguages';

/** The stored language of this page. Under "locale", the console of the same origin keeps its own. */
const choice = createRememberedChoice('orlanmini-locale', String);

/** The language that the operator chose on this page, also at its next start. */
export const LocaleStore = {
  en: PageLocale.enUS,
  cn: PageLocale.zhCN,
  /** Gives the language. Without a choice, that of the browser decides between English and Chinese. */
  get: (): string => choice.get() ?? (navigator.language.startsWith('en') ? PageLocale.enUS : PageLocale.zhCN),
  /** Gives the operator's choice, or nothing when there is none. */
  getChoice: choice.get,
  set: choice.set,
  isEn: (): boolean => LocaleStore.get() === PageLocale.enUS,
  subscribe: choice.subscribe,
};
