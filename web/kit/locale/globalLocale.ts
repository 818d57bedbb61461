import { createRememberedChoice } from '../config/rememberedChoice';
import { matchAnyClass, switchBodyTheme } from '../theme/switchBodyTheme';
import { KitLocaleId } from './localeIds';

/** Pages of one origin share the stored id, and some of them write English as "en". */
const localeChoice = createRememberedChoice('locale', (stored) => (stored === 'en' ? KitLocaleId.enUS : stored));

/** A page may choose a locale that the kit has no texts for; its class must go too when the next one comes. */
const localeClasses = new Set(Object.values(KitLocaleId).map((id) => id.toLowerCase()));

export const KitLocaleStore = {
  en: KitLocaleId.enUS,
  cn: KitLocaleId.zhCN,
  get: (): string => localeChoice.get() ?? toKitLocale(globalThis.navigator?.language ?? ''),
  /** Nothing where no page of this origin has stored one. */
  getChoice: localeChoice.get,
  set: localeChoice.set,
  subscribe: localeChoice.subscribe,
  isEn: (): boolean => KitLocaleStore.get() === KitLocaleId.enUS,
};

/** Only a choice of the operator's counts at the next start as well. */
export function setGlobalLocale(locale: string, { isChoice = true } = {}): void {
  if (isChoice) KitLocaleStore.set(locale);
  else localeChoice.use(locale);
  localeClasses.add(locale.toLowerCase());
  switchBodyTheme(matchAnyClass([...localeClasses]), locale.toLowerCase());
  // Screen readers choose their voice by it, and the browser the regional forms of Chinese characters.
  document.documentElement.lang = locale;
}

/** The locale whose texts serve the readers of a language, however it is written. */
export function toKitLocale(language: string): KitLocaleId {
  if (/^zh-(hant|tw|hk|mo)\b/i.test(language)) return KitLocaleId.zhHant;
  if (/^zh\b/i.test(language)) return KitLocaleId.zhCN;
  return /^ko\b/i.test(language) ? KitLocaleId.koKR : KitLocaleId.enUS;
}
