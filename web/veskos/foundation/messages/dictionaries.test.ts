import { expect, test } from 'vitest';
import { EN_MESSAGES, TABLES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from './dictionaries';

const ENTRIES = TABLES.flatMap((table) => Object.entries(table));
const IDS = ENTRIES.map(([id]) => id);

const ENGLISH_ONLY = [
  'common-nav-handle-screen',
  'device-splicer',
  'device-switch',
  'device-upgrade-static-vision',
  'led-cabinet-prestore-image',
  'screen-adjust',
];
const NOT_SIMPLIFIED = ['device-upgrade-hardware-overall-rejected', 'device-upgrade-hardware-subcard-rejected'];

// The ids of the texts in the production test, which only the factory's own staff reads.
const production = (names: string) => names.split(/\s+/).map((name) => `production-${name}`);
const SIMPLIFIED_ONLY = production(`btn-reset upload-mes mes-uploading mes-upload-success mes-upload-fail
  mom-info-empty mom-uploading mom-upload-failed test-item-cxpLinkDetection test-tips-cxpLinkSuccess
  test-tips-cxpLinkFailed test-cxp-waitConfirm test-log-startTestCxpLink test-log-testCxpLinkDone
  test-log-waitCxpConfirm agingAutoTest-starting power-test-statusRunning`);
const EMPTY_IN_TRADITIONAL = [
  'common-multi-terminal-sync',
  ...production(`test-log-getDeviceModeFailed test-log-autoTestDone login-factory-east login-factory-south
    login-line-one login-line-two login-process-aging login-process-burnin test-comm-sideMain statistics-testBeat
    statistics-cableUsage power-test-logCountStart power-test-logCountDone power-test-logTimeTickDone
    power-test-logCheckSelfCheckFailed`),
];

test('every id stands once', () => {
  expect(IDS.length).toBe(new Set(IDS).size);
});

test.for([
  ['English', EN_MESSAGES, [], SIMPLIFIED_ONLY],
  ['simplified Chinese', ZH_CN_MESSAGES, [...ENGLISH_ONLY, ...NOT_SIMPLIFIED], []],
  ['traditional Chinese', ZH_TW_MESSAGES, ENGLISH_ONLY, [...SIMPLIFIED_ONLY, ...EMPTY_IN_TRADITIONAL]],
] as const)('%s has only the gaps that are meant', ([, dictionary, absent, empty]) => {
  expect(new Set(IDS.filter((id) => !(id in dictionary)))).toEqual(new Set(absent));
  expect(new Set(IDS.filter((id) => dictionary[id] === ''))).toEqual(new Set(empty));
});

test('a text has the same placeholders in every language', () => {
  const placeholdersOf = (text: string | null) => [...new Set(text?.match(/\{\w+\}/g))].sort().join();
  expect(ENTRIES.filter(([, texts]) => new Set(texts.filter(Boolean).map(placeholdersOf)).size > 1)).toEqual([]);
});
