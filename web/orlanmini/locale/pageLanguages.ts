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

/** The languages that the operator can choose. Their texts are fetched only then, since nobody reads the others. */
export const PAGE_LANGUAGES: readonly Omit<LanguageEntry, 'value'>[] = SHARED_LANGUAGES.filter(({ key }) => TEXTS[key]);

/** The console has more languages than this page, and writes some differently. */
export const normalizePageLocale = toKitLocale;

export const fetchPageMessages = async (locale: PageLocale): Promise<Dictionary> =>
  (await (TEXTS[locale] ?? fetchSimplified)()).default;
