import { expect, onTestFinished, test, vi } from 'vitest';
import { describedBy } from '../../../../../tests/support/describedDevice';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { shortenWaits } from '../../../../../tests/support/shortenWaits';
import { A, B, LEFT_WING, MAIN } from '../../../../../tests/support/showBench';
import { SubcardOnlineState, SubcardType } from '../../../foundation/enums/cards';
import { OnOff, ScreenType } from '../../../foundation/enums/screen';
import { readDeviceSubcardList } from '../../../foundation/stores/readDeviceSections';
import { startPresets } from '../../../scenes/startPresets';
import { useBenchSession } from '../runner/benchSession';
import { productionConsoleLogState } from '../runner/productionLog';
import { startTest, stopTest, useTestRun } from '../runner/testRunner';
import { AGEING_TESTS } from './ageingTests';
import { findCardFlaw } from './checkAgeingCards';

const [SET_UP, ONCE, LOOP] = AGEING_TESTS;
const readLog = () => productionConsoleLogState.get().map(({ msg }) => msg);
const countLines = (text: string) => readLog().filter((line) => line.includes(text)).length;

vi.stubGlobal('window', globalThis);

const SLOTS = describedBy({
  'device/slot.xml': `<Device><Slots>
    <InputCardSlots><Slot Index="0"/><Slot Index="1"/></InputCardSlots>
    <InputCardSlots><Slot Index="2"/><Slot Index="3"/></InputCardSlots>
    <OutputCardSlots><Slot Index="6"/><Slot Index="7"/><Slot Index="8"/></OutputCardSlots>
  </Slots></Device>`,
});

test.for([
  ['in order', [0, 1, 2], [6], undefined],
  ['two inputs', [0, 1], [6], 'production-log34'],
  ['no first input', [1, 2, 3], [6], 'production-log37'],
  ['a gap between inputs', [0, 1, 3], [6], 'production-log38'],
  ['no first output', [0, 1, 2], [7], 'production-log39'],
  ['a gap between outputs', [0, 1, 2], [6, 8], 'production-log40'],
] as const)('cards with %s', ([, inputs, outputs, flaw]) => {
  const online = SubcardOnlineState.online;
  const cards = [
    ...inputs.map((slotId) => ({ slotId, cardType: SubcardType.Input, online })),
    ...outputs.map((slotId) => ({ slotId, cardType: SubcardType.Output, online })),
  ];
  expect(findCardFlaw(cards, SLOTS)).toBe(flaw);
});

// A device is set up three times here, which takes long beside many other tests.
test('a device is set up alone, aged round by round, and fails when a source drops', { timeout: 120_000 }, async () => {
  const { service } = await startLiveConsole({ rereads: true });
  onTestFinished(startPresets());
  const listGuids = (sn: string) => service.state.devices[sn]?.screenList.map(({ guid }) => guid) ?? [];

  async function setCard(online: SubcardOnlineState): Promise<void> {
    service.cause(A, 'card', { slotId: 4, online });
    const readCard = () => readDeviceSubcardList(A).find(({ slotId }) => slotId === 4);
    await expect.poll(readCard).toMatchObject({ online });
  }

  await setCard(SubcardOnlineState.pullOut);
  const before = listGuids(A);
  expect(await startTest(SET_UP, A)).toBe('failed');
  expect(listGuids(A), 'nothing is cleared before the cards are right').toEqual(before);

  await setCard(SubcardOnlineState.online);
  const { subcardList = [] } = service.state.devices[A] ?? {};
  const replaceCards = (cards: typeof subcardList) =>
    service.happen(({ state }) => {
      const device = state.devices[A];
      if (device) device.subcardList = structuredClone(cards);
    });
  replaceCards(subcardList.filter(({ slotId }) => slotId !== 4));
  expect(await startTest(SET_UP, A)).toBe('failed');
  expect(listGuids(A), 'nor when a card has gone without a report').toEqual(before);
  replaceCards(subcardList);

  // A frozen screen keeps its timing, and the answer says so without a refusal.
  service.happen(({ getDevice }) => {
    for (const screen of getDevice(A).screenList) if (screen.type === ScreenType.MVR) screen.freeze = OnOff.on;
  });
  expect(await startTest(SET_UP, A), useTestRun.getState().reason).toBe('passed');
  expect(countLines('MVR screen configuration failed. Continuing anyway')).toBe(1);
  expect(listGuids(B)).toContain(MAIN);
  expect(listGuids(A)).not.toContain(LEFT_WING);
  const screens = service.state.devices[A]?.screenList.filter(({ type }) => type === ScreenType.normal);
  expect(screens?.every(({ mosaic }) => mosaic.outputs.length === 1)).toBe(true);

  shortenWaits(5000, 100);
  expect(await startTest(ONCE, A), useTestRun.getState().reason).toBe('passed');
  expect(countLines('Switch to preset')).toBe(3);
  expect(countLines('No source drop')).toBe(1);

  const loop = startTest(LOOP, A);
  await expect.poll(() => countLines('This test round ended')).toBeGreaterThan(1);
  service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
  await expect.poll(() => useBenchSession.getState().drops).toMatchObject([{ interfaceId: 1, count: 1 }]);
  const quietRounds = countLines('No source drop');
  await expect
    .poll(() => countLines('No source drop'), { message: 'a later round without drops', timeout: 60_000 })
    .toBeGreaterThan(quietRounds);
  stopTest();
  expect(await loop).toBe('failed');
  expect(useTestRun.getState().reason).toBe('IN 1-1 · Camera 1 (1)');
});
