/*
 * Guards the text tables and the dictionaries built from them. The first two tests join the tables
 * of all four sources into one list of entries and look for repeated ids, missing texts and
 * differing placeholders. The last one reads finished dictionaries, to see which layer wins where
 * several have an id.
 */
import { expect, test } from 'vitest';
import { COMMON_FEATURE_TEXTS, COMMON_TEXTS } from '../../common/texts';
import * as dictionaries from './dictionaries';
import { FEATURE_TEXTS } from './features';
import { PAGE_TEXTS } from './texts';

const TABLES: Record<string, string[]>[] = [
  ...Object.values(COMMON_TEXTS),
  ...Object.values(PAGE_TEXTS),
  ...Object.values(COMMON_FEATURE_TEXTS),
  ...Object.values(FEATURE_TEXTS),
];
const ENTRIES = TABLES.flatMap((table) => Object.entries(table));

test('every id stands once and has a text in all four languages', () => {
  // An id is reported at each place after its first: for a, b, a the third has a first index of 0,
  // below its own 2. Repeats across tables are found too, since all entries are in one list.
  const ids = ENTRIES.map(([id]) => id);
  expect(ids.filter((id, index) => ids.indexOf(id) < index)).toEqual([]);
  // A text that is only a lock sign or blanks counts as missing.
  const isWritten = ([, texts]: [string, string[]]) =>
    texts.length === 4 && texts.every((text) => text.replace('🔒', '').trim());
  // These are units, which English and Korean leave out.
  expect(ENTRIES.filter((entry) => !isWritten(entry)).map(([id]) => id)).toEqual([
    'device-attribute-interfaces',
    'day',
  ]);
});

test('a text has the same placeholders in every language', () => {
  // Sorting lets a translation put its placeholders in another order: "{b} {a}" and "{a} {b}" both
  // give "{a},{b}". A placeholder used twice in one language and once in another still differs.
  const placeholdersOf = (text: string) => [...(text.match(/\{\w+\}/g) ?? [])].sort().join();
  const differing = ENTRIES.filter(([, texts]) => new Set(texts.map(placeholdersOf)).size > 1).map(([id]) => id);
  // In this text, only English and Korean name the address.
  expect(differing).toEqual(['panel-network-warning-tips']);
});

test('the dictionary of a language holds its own texts and those of the kit', () => {
  const { PAGE_MESSAGES_EN_US, PAGE_MESSAGES_ZH_CN, PAGE_MESSAGES_ZH_HANT, PAGE_MESSAGES_KO_KR } = dictionaries;
  // The results come in the order English, simplified Chinese, traditional Chinese, Korean.
  const read = (id: string) =>
    [PAGE_MESSAGES_EN_US, PAGE_MESSAGES_ZH_CN, PAGE_MESSAGES_ZH_HANT, PAGE_MESSAGES_KO_KR].map((texts) => texts[id]);
  expect(read('device-info-network-gateway')).toEqual(['Gateway', '网关', '閘道', '게이트웨이']);
  expect(read('mini-setting-tab-maintenance')).toEqual(['Maintenance', '维护', '維護', '유지 관리']);
  expect(read('button.copy')).toEqual(['Copy', '复制', '複製', '복사']);
  // The page's own text counts before that of the kit.
  expect(read('input-number-mix-text')).toEqual(['Mixed', 'Mixed', 'Mixed', '혼합']);
});
