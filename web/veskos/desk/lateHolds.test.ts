import { expect, onTestFinished, test, vi } from 'vitest';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass } from '../../../tests/support/virtual/virtualTime';
import { useEditorStore } from '../layers/layerEditorStore';
import { chooseScreens } from '../screens/model/chooseScreens';

vi.mock('../foundation/logging/logger');

async function startPage() {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  return page;
}

test.for([
  ['FREEZE', 'freeze'],
  ['PGM EDIT', 'pgmEdit'],
] as const)(
  'a doubled report that comes late lights %s no more, and the key does what it shows',
  async ([label, field]) => {
    const { desk, service, delayReports, withoutReportFaults } = await startPage();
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

/** Clicks on a screen of the list, before the page hears of the keys that were pressed while it was busy. */
function click(guid: string): void {
  vi.stubGlobal('event', { timeStamp: performance.now(), view: null });
  void chooseScreens([guid]);
  vi.stubGlobal('event', undefined);
}

test('a screen key that a later click has overtaken is dropped, and with it the BLACK for its screen', async () => {
  const { desk, toasts, drawFor, onSend } = await startPage();
  const sent: string[] = [];
  onSend((name) => /ftb$/.test(name) && sent.push(name));
  drawFor(500);
  desk.press('screens', 'Left wing');
  desk.press('functions', 'BLACK');
  await pass(100);
  click(`${B}-2`);
  await pass(2000);
  expect(toasts).toEqual(Array(2).fill(expect.stringContaining('Press it again')));
  expect([useEditorStore.getState().screenEditSelectEdit.selectScreenslist, sent]).toEqual([[`${B}-2`], []]);
});
