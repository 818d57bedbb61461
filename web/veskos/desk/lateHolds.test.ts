import { expect, onTestFinished, test, vi } from 'vitest';
import type { Fault } from '../../../simulator/faults';
import { Seeded } from '../../../tests/support/livePresets';
import { OPENING, PREPARED, readLookOnAir } from '../../../tests/support/looks';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../tests/support/virtual/virtualTime';
import { isEqual } from '../../common/isEqual';
import { enterDevice } from '../device/project/deviceActions';
import type { HoldShare } from '../device/screenRules/commonState';
import { findScreenByGuid } from '../device/screenRules/screenLookup';
import { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { ReplyCode } from '../foundation/enums/replyCodes';
import { useEditorStore } from '../layers/layerEditorStore';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { createPresetForm } from '../scenes/save/presetForm';
import { savePreset } from '../scenes/save/savePreset';
import { actionNotesAtom } from '../scenes/switching/actionNotes';
import { pressBlack, pressFreeze } from '../scenes/switching/holdScreens';
import { moveTBar } from '../scenes/switching/moveTBar';
import { cutScreens, matchProgramme } from '../scenes/switching/switchScreens';
import { chooseScreens } from '../screens/model/chooseScreens';

vi.mock('../foundation/logging/logger');

async function startPage() {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  return page;
}

type Page = Awaited<ReturnType<typeof startPage>>;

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

test.for([
  ['BLACK', ({ ftb }: HoldShare) => ftb.enable],
  ['FREEZE', ({ freeze }: HoldShare) => freeze],
  ['PGM EDIT', ({ pgmEdit }: HoldShare) => pgmEdit],
] as const)(
  '%s works on the devices that are there while another one restarts, and then on all',
  async ([label, read]) => {
    const { desk, service, device, toasts } = await startPage();
    const readStates = () =>
      [A, B].map((sn) => read(findScreenByGuid(MAIN, device(sn).screenList) ?? expect.unreachable()));
    async function press() {
      desk.press('functions', label);
      await pass(3000);
      return readStates();
    }
    void enterDevice(A);
    await pass(1000);
    expect(await press()).toEqual([1, 1]);
    service.cause(A, 'condition', { online: DeviceOnlineState.offline, status: DeviceBusinessState.invalidState });
    await pass(10_000);
    expect(await press()).toEqual([1, 0]);
    service.cause(A, 'condition', { online: DeviceOnlineState.online, status: DeviceBusinessState.businessFree });
    await pass(10_000);
    expect([await press(), toasts]).toEqual([[0, 0], []]);
  },
);

const BY_HAND = [
  [
    'at the desk',
    (page: Page) => page.desk.press('functions', 'BLACK'),
    (page: Page) => page.desk.press('functions', 'FREEZE'),
  ],
  ['on the page', () => void pressBlack(), () => void pressFreeze()],
] as const;

/** Starts the page, and takes a device of the screen away. */
async function startWithoutB() {
  const page = await startPage();
  page.service.cause(B, 'condition', { online: DeviceOnlineState.offline, isStrict: true });
  await pass(3000);
  const readMain = (sn: string) => findScreenByGuid(MAIN, page.device(sn).screenList) ?? expect.unreachable();
  return { page, readMain };
}

test.for(BY_HAND)('BLACK %s reaches a device that is back, though nobody has told of that', async ([, black]) => {
  const { page, readMain } = await startWithoutB();
  page.service.happen(
    ({ getDevice }) => void Object.assign(getDevice(B).baseInfo, { online: DeviceOnlineState.online }),
  );
  black(page);
  await pass(1000);
  expect([readMain(A).ftb.enable, readMain(B).ftb.enable, page.toasts]).toEqual([1, 1, []]);
});

test.for(BY_HAND)('BLACK %s that is refused late does not end a newer FREEZE', async ([, black, freeze]) => {
  const { page, readMain } = await startWithoutB();
  page.service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/screen/ftb', delayMs: 1000, times: 1 });
  black(page);
  await pass(100);
  freeze(page);
  await pass(500);
  expect(readMain(A)).toMatchObject({ freeze: 1, ftb: { enable: 0 } });
  await pass(3000);
  expect(readMain(A)).toMatchObject({ freeze: 1, ftb: { enable: 0 } });
  expect(page.toasts).toEqual([]);
});

const SWITCHES: readonly [string, (page: Page) => unknown][] = [
  ['CUT', (page) => page.desk.press('functions', 'CUT')],
  ['a click on CUT', () => cutScreens()],
  ['the T-bar', () => moveTBar({ from: 0, to: 100 })],
  [
    'a load to air',
    () => {
      useEditorStore.setState({ loadToState: RegionFlag.PGM });
      void loadPresetFromList(Seeded.film);
    },
  ],
];

test.for(BY_HAND.flatMap(([where, black]) => SWITCHES.map(([by, act]) => [by, where, { black, act }] as const)))(
  '%s puts nothing new on air before BLACK %s has covered it, nor without an answer',
  async ([, , { black, act }]) => {
    const page = await startPage();
    const readMain = () => [
      findScreenByGuid(MAIN, page.device(A).screenList)?.ftb.enable,
      isEqual(readLookOnAir(page.service), OPENING),
    ];
    const switchAfterBlack = async (fault: Fault) => {
      page.service.faults.add({ ...fault, endpoint: 'POST vexhub/screen/ftb', times: 1 });
      black(page);
      await pass(200);
      act(page);
      await pass(300);
      const before = readMain();
      await pass(16_000);
      return [before, readMain()];
    };
    const open = [0, true];
    expect(await switchAfterBlack({ kind: 'drop' })).toEqual([open, open]);
    expect(await switchAfterBlack({ kind: 'delay', delayMs: 600 })).toEqual([open, [1, false]]);
  },
);

test.for(BY_HAND)('CUT puts nothing new on air while a device has not followed BLACK %s', async ([, black]) => {
  const page = await startPage();
  page.meetNext('shared', { kind: 'halfDone', sn: B });
  for (const expected of [
    [false, OPENING],
    [true, PREPARED],
  ]) {
    black(page);
    await pass(40);
    expect([await runOut(cutScreens()), readLookOnAir(page.service)]).toEqual(expected);
  }
});

test.for(BY_HAND)(
  'CUT waits neither for the lost answer to BLACK %s, once that shows, nor to its end',
  async ([, black]) => {
    const page = await startPage();
    const looks = [];
    for (const state of [1, 0]) {
      page.service.faults.add({ kind: 'stall', endpoint: 'POST vexhub/screen/ftb', times: 1 });
      black(page);
      await pass(300);
      void cutScreens();
      await pass(300);
      looks.push([
        findScreenByGuid(MAIN, page.device(A).screenList)?.ftb.enable === state,
        readLookOnAir(page.service),
      ]);
    }
    expect(looks).toEqual([
      [true, PREPARED],
      [true, OPENING],
    ]);
  },
);

test('a CUT that waits for a load does not go on air after a BLACK that was refused meanwhile', async () => {
  const { service, toasts } = await startPage();
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/apply', delayMs: 1000, times: 1 });
  service.faults.add({ kind: 'refusal', endpoint: 'POST vexhub/screen/ftb', code: ReplyCode.failure, times: 1 });
  void loadPresetFromList(Seeded.film);
  await pass(100);
  void pressBlack();
  expect(await runOut(cutScreens())).toBe(false);
  // The reason stands in a message, which a second one would push off. That no cut was made stands beside the keys.
  expect([readLookOnAir(service), toasts.length]).toEqual([OPENING, 1]);
  expect(actionNotesAtom.get()).toContainEqual(expect.objectContaining({ kind: 'failed', action: 'cut' }));
});

test.for(BY_HAND)('what puts nothing on air does not wait for BLACK %s', async ([, black]) => {
  const page = await startPage();
  page.service.faults.add({ kind: 'drop', endpoint: 'POST vexhub/screen/ftb', times: 1 });
  black(page);
  await pass(100);
  const acts = [
    () => savePreset({ ...createPresetForm(undefined), name: 'New' }, {}),
    () => matchProgramme(),
    () => loadPresetFromList(Seeded.film),
  ];
  const [beganAtMs, done] = [performance.now(), []] as [number, unknown[]];
  for (const act of acts) done.push(await runOut<unknown>(act()));
  expect([done, performance.now() - beganAtMs < 4000]).toEqual([[undefined, true, true], true]);
  await pass(16_000);
});

/** Follows a click on a screen of the list that was made at this moment. */
function click(guid: string, clickedAtMs = performance.now()): void {
  vi.stubGlobal('event', { timeStamp: clickedAtMs, view: null });
  void chooseScreens([guid]);
  vi.stubGlobal('event', undefined);
}

/** Starts the page, with the screens that are black from then on. */
async function startBlack() {
  const page = await startPage();
  const sent: string[] = [];
  page.onSend((name, body) => /ftb$/.test(name) && sent.push(...JSON.parse(body).screenGuidList));
  return { ...page, sent };
}

test.each([
  ['before the click, as that is dropped', 50, [], 2],
  ['after the click, on what that has chosen', 150, [`${B}-2`], 1],
])('a screen key is dropped that a later click has overtaken, and BLACK works %s', async (...row) => {
  const [, blackAtMs, blacked, wordCount] = row;
  const { desk, toasts, drawFor, sent } = await startBlack();
  drawFor(500);
  desk.press('screens', 'Left wing');
  setTimeout(() => desk.press('functions', 'BLACK'), blackAtMs);
  await pass(100);
  click(`${B}-2`);
  await pass(3000);
  expect(toasts).toEqual(Array(wordCount).fill(expect.stringContaining('other screens have been selected')));
  expect([useEditorStore.getState().screenEditSelectEdit.selectScreenslist, sent]).toEqual([[`${B}-2`], blacked]);
});

test.each([
  ['the screens that are lit', LEFT_WING],
  ['what the click before it has chosen', `${B}-2`],
])('BLACK works on %s, though a busy page takes up a later click first', async (_, blacked) => {
  const { desk, toasts, drawFor, sent } = await startBlack();
  click(LEFT_WING);
  await pass(3000);
  drawFor(500);
  const nowMs = performance.now();
  if (blacked !== LEFT_WING) setTimeout(click, 499, blacked, nowMs + 10);
  setTimeout(click, 499, MAIN, nowMs + 100);
  await pass(50);
  desk.press('functions', 'BLACK');
  await pass(2000);
  expect([sent, toasts]).toEqual([[blacked], []]);
});

const BLACKED = 'does not end what another console has blacked';
const RELEASED = 'does not black again what another console has released';
test.each<[string, 0 | 1, string]>([
  [BLACKED, 1, ''],
  [BLACKED, 1, 'PGM EDIT'],
  [RELEASED, 0, ''],
  [RELEASED, 0, 'PGM EDIT'],
])('BLACK %s before the desk shows that (%i, after "%s")', async (_, enable, keyBefore) => {
  const { desk, service, other, device } = await startPage();
  const before = enable ? 0 : 1;
  const setBlack = (state: 0 | 1) =>
    other('POST vexhub/screen/ftb', { body: { screenGuidList: [MAIN], ftb: { enable: state, time: 0 } } });
  setBlack(before);
  await pass(3000);
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/video-station/data-change', delayMs: 1500 });
  setBlack(enable);
  await pass(1000);
  if (keyBefore) desk.press('functions', keyBefore);
  await pass(100);
  const readBlack = () => device(A).screenList.find(({ guid }) => guid === MAIN)?.ftb.enable;
  const press = async () => {
    desk.press('functions', 'BLACK');
    await pass(2000);
    return readBlack();
  };
  expect([await press(), await press()]).toEqual([enable, before]);
});

test('PGM EDIT does not begin again what a small console has ended before the desk shows that', async () => {
  const { desk, smallDesk, device } = await startPage();
  const readEdit = () => device(A).screenList.find(({ guid }) => guid === MAIN)?.pgmEdit;
  desk.press('functions', 'PGM EDIT');
  await pass(3000);
  const before = readEdit();
  smallDesk.press('functions', 'PGM EDIT');
  await pass(100);
  desk.press('functions', 'PGM EDIT');
  await pass(2000);
  expect([before, readEdit()]).toEqual([1, 0]);
});

test('BLACK that waits for a busy page does not end what another console has blacked meanwhile', async () => {
  const { desk, drawFor, other, device } = await startPage();
  drawFor(700);
  desk.press('screens', 'Left wing');
  desk.press('functions', 'BLACK');
  await pass(30);
  const screenGuidList = [MAIN, LEFT_WING];
  other('POST vexhub/screen/ftb', { body: { screenGuidList, ftb: { enable: 1, time: 0 } } });
  await pass(3000);
  const readBlack = (guid: string) => device(A).screenList.find((screen) => screen.guid === guid)?.ftb.enable;
  expect(screenGuidList.map(readBlack)).toEqual([1, 1]);
});

test.each([
  ['a click that a busy page has not followed yet', 500, `${B}-2`],
  ['the screens that are lit, while a page is busy for long', 5000, LEFT_WING],
])('BLACK works on %s', async (_, busyMs, blacked) => {
  const { desk, drawFor, sent } = await startBlack();
  click(LEFT_WING);
  await pass(3000);
  drawFor(busyMs);
  setTimeout(click, busyMs - 1, `${B}-2`, performance.now());
  await pass(100);
  // No key waits for the one before it.
  desk.press('functions', 'FREEZE');
  await pass(300);
  desk.press('functions', 'BLACK');
  await pass(2000);
  expect(sent).toEqual([blacked]);
});

test('MATCH PGM of a small console works on the screen that its key has chosen just before, also on a busy page', async () => {
  const { smallDesk, drawFor, onSend } = await startPage();
  const sent: { screenGuid: string }[] = [];
  onSend((name, body) => /cut$/.test(name) && sent.push(...JSON.parse(body)));
  click(`${B}-2`);
  await pass(3000);
  drawFor(100);
  smallDesk.press('screens', 'Left wing');
  await pass(20);
  smallDesk.press('functions', 'MATCH PGM');
  await pass(3000);
  expect(sent).toMatchObject([{ screenGuid: LEFT_WING }]);
});
