import { type LanguageEntry, SHARED_LANGUAGES } from '../../kit/config/sharedDictionaries/languages';
import type { Dictionary } from '../../kit/locale/dictionary';
import { toKitLocale } from '../../kit/locale/globalLocale';
import { KitLocaleId as PageLocale } from '../../kit/locale/localeIds';

export { PageLocale };

const fetchSimplified = () => import('../messages/languages/zh-CN');

const TEXTS: Partial<Record<PageLocale, () => Promise<{ default: Dictionary }>>> = {
  [PageLocale.zhCN]: fetchSimplified,
  [PageLocale.enUS]: () => import('../messages/languages/en-US'),
  [PageLocale.zhHant]: () => import('../messages/languages/zh-Hant'),
  [PageLocale.koKR]: () => import('../messages/languages/ko-KR'),
};

/** The languages that the operator can choose. Texts are fetched only for the chosen one. */
export const PAGE_LANGUAGES: readonly Omit<LanguageEntry, 'value'>[] = SHARED_LANGUAGES.filter(({ key }) => TEXTS[key]);

/** The page's locale for one of the console, which has more languages and writes some differently. */
export const normalizePageLocale = toKitLocale;

export const fetchPageMessages = async (locale: PageLocale): Promise<Dictionary> =>
  (await (TEXTS[locale] ?? fetchSimplified)()).default;
