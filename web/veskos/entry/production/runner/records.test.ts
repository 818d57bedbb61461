// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { DBManager } from '../../../foundation/storage/dbManager';
import {
  formatConsoleLogLines,
  logFor,
  ProductionLogType,
  ProductionMessageType,
  productionConsoleLogState,
  writeProductionLog,
} from './productionLog';
import {
  isTestItemPassed,
  markTestItemTesting,
  openTestResults,
  setTestResult,
  useTestResultStore,
} from './testResults';
import { countCableUses, loadTestStatistics } from './testStatistics';

test('a part that a log line lacks leaves its blank, and what else it carries stays', () => {
  expect(
    formatConsoleLogLines([
      { timeStr: '10:00:00', msg: 'ok', port: 3 },
      { timeStr: '10:00:00', logType: ProductionLogType.operation, msgType: ProductionMessageType.passed, msg: 'ok' },
    ]),
  ).toMatchObject([{ msg: '[10:00:00]   ok', port: 3 }, { msg: '[10:00:00] [运行日志] [PASS] ok' }]);
});

test('the panel keeps the last lines only', () => {
  logFor({ sn: 'SN1' });
  for (let line = 1; line <= 5002; line++) writeProductionLog(String(line));
  const shown = productionConsoleLogState.get();
  expect([shown.length, shown[0]?.msg, shown.at(-1)?.msg]).toEqual([5000, '3', '5002']);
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
  await openTestResults('SN2', ['fan', 'usb']);
  await setTestResult('SN2', { testKey: 'usb', testStatus: 1 });
  const saving = markTestItemTesting('SN2', 'fan');
  const expected = [
    { testKey: 'fan', testStatus: 99 },
    { testKey: 'usb', testStatus: 1 },
  ];
  expect(useTestResultStore.getState().results.SN2).toEqual(expected);
  await saving;
  await markTestItemTesting('SN2', 'lcd');
  expect(useTestResultStore.getState().results.SN2).toEqual(expected);
});

test('what the database could not read at first is not lost by the next result', async () => {
  const manager = DBManager.getInstance();
  const old = { testKey: 'fan', testStatus: 1 };
  await manager.setItem('production-results:SN3', { testResults: [old] });
  await manager.setItem('production-statistics', { total: 7, failed: 0, durationMs: 1, cableUses: 40 });

  vi.spyOn(manager, 'getItem').mockResolvedValueOnce(undefined).mockResolvedValueOnce(undefined);
  await Promise.all([openTestResults('SN3', ['usb']), loadTestStatistics()]);
  countCableUses(2);
  await setTestResult('SN3', { testKey: 'usb', testStatus: 2 });

  expect(await manager.getItem('production-results:SN3')).toEqual({
    testResults: [old, { testKey: 'usb', testStatus: 2 }],
  });
  expect(await manager.getItem('production-statistics')).toMatchObject({ total: 7, cableUses: 42 });
});
