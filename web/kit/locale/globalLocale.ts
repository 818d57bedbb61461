import { createRememberedChoice } from '../config/rememberedChoice';
import { matchAnyClass, switchBodyTheme } from '../theme/switchBodyTheme';
import { KitLocaleId } from './localeIds';

/** The stored language. Pages of one origin share it, and some write English as "en". */
const localeChoice = createRememberedChoice('locale', (stored) => (stored === 'en' ? KitLocaleId.enUS : stored));

/** The classes of all locales. A page may also choose one that is not here, whose class must go when the next comes. */
const localeClasses = new Set(Object.values(KitLocaleId).map((id) => id.toLowerCase()));

export const KitLocaleStore = {
  en: KitLocaleId.enUS,
  cn: KitLocaleId.zhCN,
  get: (): string => localeChoice.get() ?? toKitLocale(globalThis.navigator?.language ?? ''),
  /** Gives the stored language, or nothing where no page of this origin has stored one. */
  getChoice: localeChoice.get,
  set: localeChoice.set,
  subscribe: localeChoice.subscribe,
  isEn: (): boolean => KitLocaleStore.get() === KitLocaleId.enUS,
};

/** Sets the page's language. It is stored for the next start only when it is the operator's choice. */
export function setGlobalLocale(locale: string, { isChoice = true } = {}): void {
  if (isChoice) KitLocaleStore.set(locale);
  else localeChoice.use(locale);
  localeClasses.add(locale.toLowerCase());
  switchBodyTheme(matchAnyClass([...localeClasses]), locale.toLowerCase());
  // By this, screen readers choose their voice, and the browser the regional forms of Chinese characters.
  document.documentElement.lang = locale;
}

/** The locale of the kit for a language, however that is written. */
export function toKitLocale(language: string): KitLocaleId {
  if (/^zh-(hant|tw|hk|mo)\b/i.test(language)) return KitLocaleId.zhHant;
  if (/^zh\b/i.test(language)) return KitLocaleId.zhCN;
  return /^ko\b/i.test(language) ? KitLocaleId.koKR : KitLocaleId.enUS;
}
