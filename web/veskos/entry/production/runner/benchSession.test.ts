// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { toastStore } from '../../../../kit/toast/toast';
import { postFactoryResults } from '../../../api/endpoints/factorySystem';
import { cfg } from '../../../foundation/config/runtimeConfig';
import { uploadResults } from '../shell/factorySystem';
import { operatorAtom } from '../shell/operator';
import {
  beginSession,
  endSession,
  isTestItemPassed,
  listTests,
  listUntested,
  markTestItemTesting,
  noteTestProgram,
  setTestResult,
  useBenchSession,
} from './benchSession';
import { productionTest } from './productionTest';
import { startTest } from './testRunner';

vi.mock('../../../api/endpoints/factorySystem');

const ANNA = { employeeId: 'A17', location: 'south', line: '1', process: 'aging', station: '4' };
const BEN = { ...ANNA, employeeId: 'B22', station: '5' };
const [PASSED, FAILED] = [1, 2];

const make = (key: string) =>
  productionTest({ key, titleId: 'production-fan-name', stepIds: [], judge: 'test', run: async () => {} });
const readResults = () =>
  Object.fromEntries(useBenchSession.getState().results.map(({ testKey, testStatus }) => [testKey, testStatus]));
const readHandedIn = () => vi.mocked(postFactoryResults).mock.calls.map(([results]) => results);

beforeEach(() => {
  Object.assign(cfg, { factorySystemURL: 'http://factory' });
  vi.mocked(postFactoryResults).mockReset().mockResolvedValue({ outcome: 'accepted' });
  operatorAtom.set(ANNA);
  endSession();
});

test.for([
  [{ testStatus: 1 }, true],
  [{ linkStatus: true, testStatus: 3 }, true],
  [{ linkStatus: 1 }, true],
  [{ linkStatus: 0 }, false],
  // A failed test stays failed, however well it is connected.
  [{ linkStatus: true, testStatus: 2 }, false],
  [{ linkStatus: true, testStatus: 99 }, false],
])('%o counts as passed: %s', ([entry, isPassed]) => {
  expect(isTestItemPassed({ testKey: 'fan', ...(entry as object) })).toBe(isPassed);
});

test('a running test is marked at once, and one that the list lacks changes nothing', async () => {
  await beginSession('SN1');
  listTests('doctor', [{ key: 'fan' }, { key: 'usb' }]);
  await setTestResult({ testKey: 'usb', page: 'doctor', testStatus: PASSED });
  const saving = markTestItemTesting('fan', 'doctor');
  expect(readResults()).toEqual({ fan: 99, usb: PASSED });
  await saving;
  await markTestItemTesting('lcd', 'doctor');
  expect(readResults()).toEqual({ fan: 99, usb: PASSED });
});

test('two pages with the same test have a result each', async () => {
  await beginSession('SN1');
  for (const page of ['boardTest', 'autoTest']) listTests(page, [{ key: 'fan' }]);
  await startTest(make('fan'), 'SN1', 'boardTest');
  expect(useBenchSession.getState().results.map(({ page, testStatus }) => [page, testStatus])).toEqual([
    ['boardTest', PASSED],
    ['autoTest', undefined],
  ]);
});

test.for([
  ['the same operator', ANNA],
  ['another operator', BEN],
] as const)('a device that %s scans again has no results', async ([, operator]) => {
  await beginSession('SN1');
  await startTest(make('fan'), 'SN1');
  expect(readResults()).toEqual({ fan: PASSED });
  operatorAtom.set(operator);
  await beginSession('SN1');
  expect([readResults(), await uploadResults('SN1')]).toMatchObject([{}, { isDone: false }]);
  expect(readHandedIn()).toEqual([]);
});

test('a hand-in that failed is offered to its operator again, and a test after it begins anew', async () => {
  vi.mocked(postFactoryResults).mockResolvedValueOnce({ outcome: 'refused', reason: 'line stopped' });
  await beginSession('SN1');
  await startTest(make('fan'), 'SN1');
  expect(await uploadResults('SN1')).toMatchObject({ isDone: false, reason: 'line stopped' });
  operatorAtom.set(BEN);
  await beginSession('SN1');
  expect(readResults()).toEqual({});
  operatorAtom.set(ANNA);
  await beginSession('SN2');
  await beginSession('SN1');
  expect(readResults()).toEqual({ fan: PASSED });
  expect(await uploadResults('SN1')).toMatchObject({ isDone: true });
  // A second click hands in nothing more.
  await uploadResults('SN1');
  expect(readHandedIn()).toHaveLength(2);
  await startTest(make('usb'), 'SN1');
  expect(readResults()).toEqual({ fan: undefined, usb: PASSED });
});

test('results that the factory has taken do not come back, however late its answer was', async () => {
  let answer = (_answer: { outcome: 'accepted' }) => {};
  vi.mocked(postFactoryResults).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  await beginSession('SN1');
  await startTest(make('fan'), 'SN1');
  const upload = uploadResults('SN1');
  await expect.poll(readHandedIn).toHaveLength(1);
  await beginSession('SN2');
  await startTest(make('fan'), 'SN2');
  answer({ outcome: 'accepted' });
  await upload;
  expect([useBenchSession.getState().sn, useBenchSession.getState().isOver]).toEqual(['SN2', false]);
  await beginSession('SN1');
  expect(readResults()).toEqual({});
});

test('a device that still runs the test program is named when it is let go, and when the next one is scanned', async () => {
  for (const letGo of [endSession, () => beginSession('SN2')]) {
    toastStore.setState({ alarm: undefined });
    await beginSession('SN1');
    noteTestProgram('SN1', true);
    await beginSession('SN1');
    expect(toastStore.getState().alarm).toBeUndefined();
    await letGo();
    expect(toastStore.getState().alarm?.text).toContain('SN1');
  }
});

test('the factory hears whether tests are missing, of which one way of ageing is enough', async () => {
  await beginSession('SN1');
  listTests('autoTest', [{ key: 'fan' }, { key: 'usb' }]);
  listTests('aging', [
    { key: 'once', wayOf: 'ageing' },
    { key: 'loop', wayOf: 'ageing' },
  ]);
  await setTestResult({ testKey: 'fan', page: 'autoTest', testStatus: PASSED });
  expect(listUntested(useBenchSession.getState().results)).toMatchObject([{ testKey: 'usb' }]);
  await uploadResults('SN1');
  await beginSession('SN1');
  listTests('autoTest', [{ key: 'fan' }]);
  listTests('aging', [
    { key: 'once', wayOf: 'ageing' },
    { key: 'loop', wayOf: 'ageing' },
  ]);
  await setTestResult({ testKey: 'fan', page: 'autoTest', testStatus: FAILED });
  await setTestResult({ testKey: 'loop', page: 'aging', testStatus: PASSED });
  await uploadResults('SN1');
  expect(readHandedIn()).toMatchObject([
    { isWhole: false, operator: ANNA, testResults: [{ testKey: 'fan', isPassed: true }] },
    {
      isWhole: true,
      testResults: [
        { testKey: 'fan', isPassed: false },
        { testKey: 'loop', isPassed: true },
      ],
    },
  ]);
});
