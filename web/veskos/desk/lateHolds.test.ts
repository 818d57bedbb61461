import { expect, onTestFinished, test, vi } from 'vitest';
import { A, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass } from '../../../tests/support/virtual/virtualTime';

vi.mock('../foundation/logging/logger');

test.for([
  ['FREEZE', 'freeze'],
  ['PGM EDIT', 'pgmEdit'],
] as const)(
  'a doubled report that comes late lights %s no more, and the key does what it shows',
  async ([label, field]) => {
    const { desk, service, delayReports, withoutReportFaults, stop } = await startVirtualPage();
    onTestFinished(stop);
    const readLight = () => desk.readLitKeys('functions')[label] ?? 'off';
    const readState = () => service.state.devices[A]?.screenList.find(({ guid }) => guid === MAIN)?.[field];
    async function press(afterMs: number): Promise<void> {
      withoutReportFaults(() => desk.press('functions', label));
      await pass(afterMs);
    }
    if (readState()) await press(3000);
    delayReports([0, 2000], [0, 2000]);
    await press(1000);
    expect([readState(), readLight()]).toEqual([1, 'on']);
    await press(3000);
    expect([readState(), readLight()]).toEqual([0, 'off']);
    await press(1000);
    expect([readState(), readLight()]).toEqual([1, 'on']);
  },
);
