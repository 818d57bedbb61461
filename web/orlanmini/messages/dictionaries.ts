/*
 * Builds one flat dictionary for each language out of tables that hold all languages side by side.
 * `readColumn` takes one language from the tables, and the results are then spread over each other
 * in layers: feature texts lowest, the kit's shared texts above them, the page's own on top. The
 * type of valid ids is derived from the same tables, so an id added there is known to the compiler
 * at once.
 */
import { COMMON_FEATURE_TEXTS, COMMON_TEXTS } from '../../common/texts';
import { readColumn } from '../../kit/locale/dictionary';
import {
  SHARED_MESSAGES_EN_US,
  SHARED_MESSAGES_KO_KR,
  SHARED_MESSAGES_ZH_CN,
  SHARED_MESSAGES_ZH_HANT,
} from '../../kit/locale/sharedMessages';
import { FEATURE_TEXTS } from './features';
import { PAGE_TEXTS } from './texts';

/**
 * Joins the ids of all topics into one union: for { a: { x }, b: { y } } it gives 'x' | 'y',
 * whereas a plain `keyof` would give the topic names.
 */
type IdIn<Topics> = { [Topic in keyof Topics]: keyof Topics[Topic] }[keyof Topics];

export type PageMessageId =
  IdIn<typeof COMMON_TEXTS> | IdIn<typeof PAGE_TEXTS> | IdIn<typeof FEATURE_TEXTS> | IdIn<typeof COMMON_FEATURE_TEXTS>;

/**
 * The numbers 0 to 3 are the positions of the languages in each id's list of texts, so the order
 * here must match the JSON files.
 */
enum Column {
  enUS,
  zhCN,
  zhHant,
  koKR,
}

/**
 * Kept apart from the feature tables because the kit's texts go between the two layers.
 */
const PAGE_TABLES = [...Object.values(COMMON_TEXTS), ...Object.values(PAGE_TEXTS)];
export const PAGE_TABLE_EN_US = readColumn(Column.enUS, ...PAGE_TABLES);
export const PAGE_TABLE_ZH_CN = readColumn(Column.zhCN, ...PAGE_TABLES);
export const PAGE_TABLE_ZH_HANT = readColumn(Column.zhHant, ...PAGE_TABLES);
export const PAGE_TABLE_KO_KR = readColumn(Column.koKR, ...PAGE_TABLES);

const FEATURE_TABLES = [...Object.values(COMMON_FEATURE_TEXTS), ...Object.values(FEATURE_TEXTS)];
export const FEATURE_MESSAGES_EN_US = readColumn(Column.enUS, ...FEATURE_TABLES);
export const FEATURE_MESSAGES_ZH_CN = readColumn(Column.zhCN, ...FEATURE_TABLES);
const FEATURE_MESSAGES_KO_KR = readColumn(Column.koKR, ...FEATURE_TABLES);

/** The page's texts in each language. Where several layers have an id, the last one counts. */
export const PAGE_MESSAGES_EN_US = { ...FEATURE_MESSAGES_EN_US, ...SHARED_MESSAGES_EN_US, ...PAGE_TABLE_EN_US };
export const PAGE_MESSAGES_ZH_CN = { ...FEATURE_MESSAGES_ZH_CN, ...SHARED_MESSAGES_ZH_CN, ...PAGE_TABLE_ZH_CN };
export const PAGE_MESSAGES_ZH_HANT = {
  // These come first for features without traditional texts, which then show their simplified ones.
  ...FEATURE_MESSAGES_ZH_CN,
  ...readColumn(Column.zhHant, ...FEATURE_TABLES),
  ...SHARED_MESSAGES_ZH_HANT,
  ...PAGE_TABLE_ZH_HANT,
};
export const PAGE_MESSAGES_KO_KR = { ...FEATURE_MESSAGES_KO_KR, ...SHARED_MESSAGES_KO_KR, ...PAGE_TABLE_KO_KR };
