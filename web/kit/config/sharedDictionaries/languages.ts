import type { Locale } from 'antd/es/locale';
import enUS from 'antd/locale/en_US';
import koKR from 'antd/locale/ko_KR';
import zhCN from 'antd/locale/zh_CN';
import zhTW from 'antd/locale/zh_TW';
import dayjs from 'dayjs';
// These have the names of months and weekdays for the date pickers.
import 'dayjs/locale/ko';
import zhCnDates from 'dayjs/locale/zh-cn';
import 'dayjs/locale/zh-tw';
import controlTexts from '../../locale/controlTexts.json';
import { type Dictionary, readColumn } from '../../locale/dictionary';
import { KitLocaleId } from '../../locale/localeIds';
import {
  SHARED_MESSAGES_EN_US,
  SHARED_MESSAGES_KO_KR,
  SHARED_MESSAGES_ZH_CN,
  SHARED_MESSAGES_ZH_HANT,
} from '../../locale/sharedMessages';

// A week begins on Sunday in every language, so that all calendars of a page agree.
dayjs.locale({ ...zhCnDates, weekStart: 0 }, undefined, true);

export interface LanguageEntry {
  readonly key: KitLocaleId;
  readonly value: Dictionary;
  /** The texts of the ready-made controls in this language. */
  readonly frameworkLocale: Locale;
  /** The language's own name. */
  readonly label: string;
}

/** The languages. The first entry serves every locale that has none of its own. */
export type LanguageRegistry = readonly [LanguageEntry, ...LanguageEntry[]];

export const SHARED_LANGUAGES: LanguageRegistry = [
  { key: KitLocaleId.zhCN, value: {}, frameworkLocale: zhCN, label: '简体中文' },
  { key: KitLocaleId.enUS, value: {}, frameworkLocale: enUS, label: 'English' },
  { key: KitLocaleId.zhHant, value: {}, frameworkLocale: zhTW, label: '繁体中文' },
  { key: KitLocaleId.zhTW, value: {}, frameworkLocale: zhTW, label: '繁体中文' },
  { key: KitLocaleId.koKR, value: {}, frameworkLocale: koKR, label: '한국어' },
];

export function buildLanguageRegistry(items: readonly { key: string; value: Dictionary }[]): LanguageRegistry {
  const fill = (entry: LanguageEntry) => ({
    ...entry,
    value: items.find(({ key }) => key === entry.key)?.value ?? entry.value,
  });
  const [first, ...others] = SHARED_LANGUAGES;
  return [fill(first), ...others.map(fill)];
}

export const findLanguage = (registry: LanguageRegistry, locale: string): LanguageEntry =>
  registry.find(({ key }) => key === locale) ?? registry[0];

export const SHARED_MESSAGE_REGISTRY = register(
  SHARED_MESSAGES_EN_US,
  SHARED_MESSAGES_ZH_CN,
  SHARED_MESSAGES_ZH_HANT,
  SHARED_MESSAGES_KO_KR,
);

/** Words that only the controls need, mostly names for screen readers. */
export const CONTROL_MESSAGE_REGISTRY = register(
  readColumn(0, controlTexts),
  readColumn(1, controlTexts),
  readColumn(2, controlTexts),
  readColumn(3, controlTexts),
);

export function register(english: Dictionary, simplified: Dictionary, traditional: Dictionary, korean: Dictionary) {
  return buildLanguageRegistry([
    { key: KitLocaleId.enUS, value: english },
    { key: KitLocaleId.zhCN, value: simplified },
    { key: KitLocaleId.zhHant, value: traditional },
    { key: KitLocaleId.zhTW, value: traditional },
    { key: KitLocaleId.koKR, value: korean },
  ]);
}
