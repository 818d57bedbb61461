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
import { countCableUses, loadTestStatistics } from './testStatistics';

// The four parts are joined by single spaces, so the two empty places leave three spaces between
// the time and `ok`.
test('a part that a log line lacks leaves its blank, and what else it carries stays', () => {
  expect(
    formatConsoleLogLines([
      { timeStr: '10:00:00', msg: 'ok', port: 3 },
      { timeStr: '10:00:00', logType: ProductionLogType.operation, msgType: ProductionMessageType.passed, msg: 'ok' },
    ]),
  ).toMatchObject([{ msg: '[10:00:00]   ok', port: 3 }, { msg: '[10:00:00] [运行日志] [PASS] ok' }]);
});

test('the panel keeps the last lines only', () => {
  // A new serial number empties the log, and while one is set the lines go to the store read
  // below.
  logFor({ sn: 'SN1' });
  // Each write keeps the newest 4999 lines and adds one, so the first two of 5002 drop out.
  for (let line = 1; line <= 5002; line++) writeProductionLog(String(line));
  const shown = productionConsoleLogState.get();
  expect([shown.length, shown[0]?.msg, shown.at(-1)?.msg]).toEqual([5000, '3', '5002']);
});

test('statistics that the database could not read at first are not lost by the next test', async () => {
  const manager = DBManager.getInstance();
  await manager.setItem('production-statistics', { total: 7, failed: 0, durationMs: 1, cableUses: 40 });
  // Only the next read comes back empty. Later ones reach the stored 40 uses again, and 40 + 2
  // gives 42.
  vi.spyOn(manager, 'getItem').mockResolvedValueOnce(undefined);
  await loadTestStatistics();
  countCableUses(2);
  // Polls because `countCableUses` is not awaited.
  await expect.poll(() => manager.getItem('production-statistics')).toMatchObject({ total: 7, cableUses: 42 });
});
