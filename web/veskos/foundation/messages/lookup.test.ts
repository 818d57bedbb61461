/*
 * Checks how a page text is found and filled, and how a language is chosen. Direct lookups and
 * placeholder filling are tested apart, then together through the language stored in the database,
 * for which the import above all others puts an in-memory IndexedDB in place. The choice of a
 * language is tested with plain functions as its sources.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { fillPlaceholders } from '../../../common/fillPlaceholders';
import { DBManager } from '../storage/dbManager';
import { chooseLanguage } from './chooseLanguage';
import { EN_MESSAGES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from './dictionaries';
import { LocaleId } from './localeId';
import { formatMessageAsync, getLocalizedText, STORED_LANGUAGE_KEY } from './lookup';

const PAGE = { id: 'common-keyboard-page' } as const;

test.for([
  ['en-US', EN_MESSAGES],
  ['ko-KR', EN_MESSAGES],
  ['zh-CN', ZH_CN_MESSAGES],
  ['zh-TW', ZH_TW_MESSAGES],
  ['zh-HK', ZH_TW_MESSAGES],
] as const)('%s reads its dictionary, with the placeholders left in', ([locale, dictionary]) => {
  expect(getLocalizedText(locale, PAGE)).toBe(dictionary[PAGE.id]);
});

test('no other language steps in for an unknown one or for a gap', () => {
  // The dictionaries are in a Map, so a name that plain objects inherit finds nothing.
  expect(getLocalizedText('constructor', PAGE)).toBe('');
  expect(getLocalizedText('zh-CN', { id: 'screen-adjust' })).toBe('');
});

// Filling is a single pass: the '{b}' that comes in with the value of a stays as it is, and '$&'
// is plain text. A placeholder without a value of its own stays too, even if objects inherit its
// name.
test.for([
  ['{a} and {a}', { a: 0 }, '0 and 0'],
  ['{a} {b}', { a: 'x', c: 'y' }, 'x {b}'],
  ['{a} {b}', { a: '{b} $& $1', b: 'y' }, '{b} $& $1 y'],
  ['{toString}', {}, '{toString}'],
] as const)('%s filled with %j', ([text, values, filled]) => {
  expect(fillPlaceholders(text, values)).toBe(filled);
});

test('the stored language counts, and simplified Chinese where none is stored', async () => {
  const format = async (stored: unknown) => {
    await DBManager.getInstance().setItem(STORED_LANGUAGE_KEY, stored);
    return formatMessageAsync(PAGE, { pageInde: 3 });
  };
  // The two calls run one after the other because they write the same key. 'klingon' is no
  // LocaleId, so it falls back to zh-CN.
  expect([await format('en-US'), await format('klingon')]).toEqual(['PAGE 3', '第 3 页']);
});

// With only English and traditional Chinese on offer, 'zh-CN' is passed over and the later
// 'zh_TW.UTF-8' matches. If no source fits, the first offered language is the result.
test.for([
  [['zh-TW', 'en-GB'], 'zh-TW'],
  [['zh-Hant', 'en-GB'], 'zh-TW'],
  [['en', 'zh-CN'], 'en-US'],
  [[null, '', undefined, 'zh-HK'], 'zh-TW'],
  [['zh-CN', 'zh_TW.UTF-8', 'en'], 'zh-TW'],
  [[null, 'zh'], 'en-US'],
  [[null, 'de-DE'], 'en-US'],
] as const)('the sources %j, offered English and traditional Chinese: %s', async ([sources, language]) => {
  const offered = [LocaleId.enUS, LocaleId.zhTW];
  expect(
    await chooseLanguage(
      sources.map((tag) => () => tag),
      offered,
    ),
  ).toBe(language);
});

test('a source that fails is passed over, and none is asked in vain', async () => {
  const fails = () => Promise.reject(new Error());
  const never = vi.fn();
  expect(await chooseLanguage([fails, () => 'zh', never], [LocaleId.zhCN])).toBe('zh-CN');
  expect(never).not.toHaveBeenCalled();
  expect(await chooseLanguage([() => 'en'], [LocaleId.zhCN])).toBe('zh-CN');
});
