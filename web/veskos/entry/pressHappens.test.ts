// Five moments of a live show in which a press must neither be lost nor do something else.
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { Seeded } from '../../../tests/support/livePresets';
import { namesOf, OPENING, PREPARED, readLookOnAir } from '../../../tests/support/looks';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../tests/support/virtual/virtualTime';
import { noteMissedReports } from '../device/reread/missedReports';
import { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { SwitchEffectType, TakeDirection } from '../foundation/enums/presets';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { OnOff } from '../foundation/enums/screen';
import { changeInBatch } from '../foundation/stores/changeBatch';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import { commitLayerWindows, sendLayerWindowChange } from '../layers/actions/layerWindows';
import { undoLayerEdit } from '../layers/history/layerHistory';
import { useEditorStore } from '../layers/layerEditorStore';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { createPresetForm } from '../scenes/save/presetForm';
import { savePreset } from '../scenes/save/savePreset';
import { actionNotesAtom } from '../scenes/switching/actionNotes';
import { pressBlack, pressFreeze } from '../scenes/switching/holdScreens';
import { leftBehindAtom } from '../scenes/switching/leftBehind';
import { moveTBar } from '../scenes/switching/moveTBar';
import { pressPgmEdit } from '../scenes/switching/pgmEdit';
import { cutScreens, matchProgramme, takeWithProjectEffect } from '../scenes/switching/switchScreens';
import { chooseScreens } from '../screens/model/chooseScreens';
import { readChoice } from '../screens/model/screenSelection';

vi.mock('../foundation/logging/logger');

beforeAll(async () => (await startVirtualPage()).stop());

async function start() {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  const share = (sn: string) => page.device(sn).screenList.find(({ guid }) => guid === MAIN) ?? expect.unreachable();
  const otherCuts = (swapEnable = OnOff.on) =>
    page.other('POST vexhub/screen/cut', {
      body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable }],
    });
  const otherTakes = (swapEnable: OnOff, time = 500, screenGuid = MAIN) =>
    page.other('POST vexhub/screen/take', {
      body: [{ screenGuid, switchEffect: { type: SwitchEffectType.FADE, time }, swapEnable }],
    });
  function otherMoves(swapEnable: OnOff): void {
    for (const percent of [50, 100])
      page.other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent, swapEnable }] });
  }
  const otherLoads = (targetRegion: RegionFlag.PVW | RegionFlag.PGM) =>
    page.other('POST vexhub/preset/apply', {
      body: [A, B].flatMap((sn) => {
        const preset = page.device(sn).presetList.find(({ serial }) => serial === Seeded.film);
        return preset ? { sn, data: { presetId: preset.guid, targetRegion } } : [];
      }),
    });
  return { ...page, share, otherCuts, otherTakes, otherMoves, otherLoads };
}

test.each<[string, () => unknown, RegionFlag?]>([
  ['CUT', () => cutScreens()],
  ['TAKE', () => takeWithProjectEffect()],
  ['MATCH', () => matchProgramme()],
  ['a preset for the PVW', () => loadPresetFromList(Seeded.film)],
  ['a preset for the PGM', () => loadPresetFromList(Seeded.film), RegionFlag.PGM],
  ['the first step of the T-bar', () => moveTBar({ from: 0, to: 2 })],
])(
  '%s leaves before the page shows anything of it, however slowly the devices answer',
  async (_, press, loadToState = RegionFlag.PVW) => {
    const { service, onSend } = await start();
    useEditorStore.setState({ loadToState });
    service.faults.add({ kind: 'delay', endpoint: 'GET layers/list-detail', delayMs: 1000 });
    const sent: string[] = [];
    onSend((name) => /^POST.*(screen.(cut|take|tbar)|preset.apply)$/.test(name) && sent.push(name));
    const heard: string[] = [];
    onTestFinished(useEditorStore.subscribe(() => heard.push(...(sent.length > 0 ? [] : ['too early']))));
    changeInBatch(press);
    // No timer has run by then.
    for (let count = 0; count < 100; count++) await Promise.resolve();
    expect([sent.length, heard]).toEqual([1, []]);
  },
);

test.each([
  ['functions', 'CUT'],
  ['functions', 'TAKE'],
  ['functions', 'MATCH PGM'],
  ['presets', 'Film'],
] as const)('the request of a desk key also leaves before the page shows anything of it: %s, %s', async (area, key) => {
  const { desk, onSend } = await start();
  const sent: string[] = [];
  onSend((name) => /^POST.*(screen.(cut|take)|preset.apply)$/.test(name) && sent.push(name));
  const heard: string[] = [];
  onTestFinished(useEditorStore.subscribe(() => heard.push(...(sent.length > 0 ? [] : ['too early']))));
  desk.press(area, key);
  await pass(300);
  expect([sent.length, heard]).toEqual([1, []]);
});

test.each([
  ['CUT', () => cutScreens()],
  ['TAKE', () => takeWithProjectEffect()],
])(
  '%s reaches devices that are busy with the preset of another console, and a second press is the same',
  async (...row) => {
    const [, press] = row;
    const { otherLoads, device, toasts } = await start();
    otherLoads(RegionFlag.PVW);
    await pass(10);
    const pressed = Promise.all([press(), pass(50).then(press)]);
    expect(await runOut(pressed)).toEqual([true, true]);
    expect([namesOf(device(A).layerList, RegionFlag.PGM), toasts]).toEqual([expect.arrayContaining(['Film']), []]);
  },
);

test.each(
  [150, 500, 1200].flatMap((ms) => [
    ['CUT', ms, () => cutScreens()] as const,
    ['TAKE', ms, () => takeWithProjectEffect()] as const,
    ['a preset', ms, () => loadPresetFromList(Seeded.film)] as const,
  ]),
)('%s reaches a device that is busy with the preset of another console for %i ms', async (_, ms, press) => {
  const { service, toasts } = await start();
  service.cause(A, 'condition', { status: DeviceBusinessState.isScenePresets, isStrict: true });
  const pressed = press();
  await pass(ms);
  service.cause(A, 'condition', { status: DeviceBusinessState.businessFree });
  expect([await runOut(pressed), toasts]).toEqual([true, []]);
});

test('after a CUT that had to wait for a busy device, the next preset and its CUT also happen', async () => {
  const { service, otherTakes, toasts } = await start();
  for (const sn of [A, B]) service.cause(sn, 'condition', { isStrict: true });
  otherTakes(OnOff.on, 1000, LEFT_WING);
  await pass(100);
  const presses: Promise<boolean>[] = [];
  for (const press of [cutScreens, () => loadPresetFromList(Seeded.panelTalk), cutScreens]) {
    presses.push(press());
    await pass(550);
  }
  expect([await runOut(Promise.all(presses)), toasts]).toEqual([[true, true, true], []]);
  expect(readLookOnAir(service)).toContain('Host');
});

test.each([150, 600])('MATCH %i ms after another console has begun to fade the screen', async (ms) => {
  const { otherTakes, toasts } = await start();
  otherTakes(OnOff.on, 1000);
  await pass(ms);
  expect([await runOut(matchProgramme()), toasts]).toEqual([true, []]);
});

test.each([
  ['CUT', () => cutScreens()],
  ['a preset', () => loadPresetFromList(Seeded.panelTalk)],
])('%s that waits for a busy device names it, and what it does', async (_, press) => {
  const { service, otherTakes } = await start();
  for (const sn of [A, B]) service.cause(sn, 'condition', { isStrict: true });
  otherTakes(OnOff.on, 4000, LEFT_WING);
  await pass(100);
  void press();
  await pass(2500);
  expect(actionNotesAtom.get()).toMatchObject([{ reason: expect.stringMatching(/^Stage left: Sending to PGM/) }]);
});

test('CUT does not follow the CUT that another console gives a busy device on the same cue', async () => {
  const { service, otherCuts, device, toasts } = await start();
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'POST vexhub/screen/cut', times: 2 });
  const pressed = cutScreens();
  await pass(50);
  otherCuts(OnOff.on);
  expect(await runOut(pressed)).toBe(false);
  expect(namesOf(device(A).layerList, RegionFlag.PGM)).toContain('Keynote');
  expect(toasts).toEqual([expect.stringContaining('has just switched')]);
});

test('CUT waits for no layers of a device that is being upgraded', async () => {
  const { service, onSend } = await start();
  service.cause(B, 'condition', { status: DeviceBusinessState.underUpgrade });
  await pass(100);
  noteMissedReports(B, [DeviceStoreKey.layerList]);
  const sent: string[] = [];
  onSend((name) => sent.push(name));
  void cutScreens();
  for (let count = 0; count < 100; count++) await Promise.resolve();
  expect(sent).toEqual(['POST vexhub/screen/cut']);
});

test('SAVE of a new preset asks each of its devices once, and waits for no slow one', async () => {
  const { service, onSend } = await start();
  service.faults.add({ kind: 'delay', endpoint: 'GET preset', sn: B, delayMs: 3000 });
  const sent: string[] = [];
  onSend((name) => sent.push(name));
  void savePreset({ ...createPresetForm(undefined), name: 'New' }, {});
  await pass(310);
  expect(sent.slice(0, 3)).toEqual(['GET preset', 'GET preset', 'POST vexhub/preset/create']);
});

test.each([0, 150, 350])(
  'two people press BLACK, the second %i ms after the first: the screen stays black',
  async (ms) => {
    const { other, share } = await start();
    other('POST vexhub/screen/ftb', { body: { ftb: { enable: OnOff.on, time: 0 }, screenGuidList: [MAIN] } });
    await pass(ms);
    void pressBlack();
    await pass(3000);
    expect([A, B].map((sn) => share(sn).ftb.enable)).toEqual([OnOff.on, OnOff.on]);
  },
);

// Until the report of the first is there, which takes some 25 ms, nobody can know of it.
test.each([40, 150, 350])('two people press CUT, the second %i ms after the first: the new look stays', async (ms) => {
  const { otherCuts, service, toasts } = await start();
  otherCuts();
  await pass(ms);
  void cutScreens();
  await pass(3000);
  expect([readLookOnAir(service), toasts.length]).toEqual([PREPARED, 1]);
});

test('a colleague cuts with SWAP during a move of the T-bar: his look stays, and the T-bar rests', async () => {
  const { otherCuts, service, share, toasts } = await start();
  for (let to = 2; to <= 100; to += 2) {
    moveTBar({ from: to - 2, to });
    await pass(30);
    if (to === 50) otherCuts();
  }
  await pass(3000);
  expect(readLookOnAir(service)).toEqual(PREPARED);
  expect([A, B].map((sn) => share(sn).tbar.percent)).toEqual([0, 0]);
  expect(toasts).toEqual([expect.stringContaining('T-Bar move has ended')]);
});

test.each([150, 700])('three quick moves of a layer, then CUT, with answers in %i ms', async (delayMs) => {
  const { service, device, toasts } = await start();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs });
  const { sn, layerId, window } =
    useEditorStore.getState().layerList.find(({ general }) => general.name === 'Keynote') ?? expect.unreachable();
  for (const x of [100, 200, 300]) {
    sendLayerWindowChange({ phase: 'stop', data: [{ sn, layerId, window: { ...window, x } }] });
    await pass(20);
  }
  const readPlaces = () =>
    device(A).layerList.map(({ general, layerIdObj, window: { x } }) => [general.name, layerIdObj.sceneType, x]);
  const before = readPlaces();
  const cut = cutScreens();
  await pass(300 + 3 * delayMs);
  const atCut = readPlaces();
  await pass(5000);
  expect(await cut).toBe(true);
  expect(readPlaces()).toEqual(atCut);
  const onAir = readPlaces().find(([name, region]) => name === 'Keynote' && region === RegionFlag.PGM);
  expect([onAir, toasts], JSON.stringify(before)).toEqual([
    delayMs === 150 ? ['Keynote', RegionFlag.PGM, 300] : expect.anything(),
    delayMs === 150 ? [] : [expect.stringContaining('has not answered the last changes')],
  ]);
});

test('a layer comes to where it was dropped, though its device takes 8 s for a step on the way', async () => {
  const { service, device, toasts } = await start();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 8000, times: 1 });
  const findKeynote = () =>
    device(A).layerList.find(({ general }) => general.name === 'Keynote') ?? expect.unreachable();
  const { layerId, window } = findKeynote();
  for (const [x, phase] of [
    [200, 'move'],
    [300, 'stop'],
  ] as const) {
    sendLayerWindowChange({ phase, data: [{ sn: A, layerId, window: { ...window, x } }] });
    await pass(100);
  }
  await pass(12_000);
  expect([findKeynote().window.x, toasts]).toEqual([300, []]);
});

test('a device that comes back after missing a CUT is named until presets have replaced both of its looks', async () => {
  const { service } = await start();
  const readLeft = () => leftBehindAtom.get().map(({ sn, regions }) => [sn, regions.length]);
  service.cause(B, 'condition', { online: 0 });
  await pass(1000);
  expect([await runOut(cutScreens()), readLeft()]).toEqual([true, [[B, 2]]]);
  service.cause(B, 'condition', { online: 1 });
  await pass(20_000);
  const left: unknown[] = [];
  for (const serial of [Seeded.film, Seeded.keynote]) {
    expect(await runOut(loadPresetFromList(serial))).toBe(true);
    left.push(readLeft());
    expect(await runOut(cutScreens())).toBe(true);
  }
  expect(left).toEqual([[[B, 1]], []]);
});

test('a device that has missed a CUT is named no longer once another console has loaded both of its looks', async () => {
  const { service, otherLoads } = await start();
  service.cause(B, 'condition', { online: 0 });
  await pass(1000);
  await runOut(cutScreens());
  service.cause(B, 'condition', { online: 1 });
  await pass(20_000);
  const left: unknown[] = [];
  for (const region of [RegionFlag.PVW, RegionFlag.PGM] as const) {
    otherLoads(region);
    await pass(3000);
    left.push(leftBehindAtom.get().map(({ sn, regions }) => [sn, regions]));
  }
  expect(left).toEqual([[[B, [RegionFlag.PGM]]], []]);
});

test('a device that has just come back and follows a TAKE is not named, however slowly the page reads it', async () => {
  const { service, toasts } = await start();
  service.cause(B, 'condition', { online: DeviceOnlineState.offline });
  await pass(5000);
  service.faults.add({ kind: 'delay', sn: B, delayMs: 1000 });
  service.cause(B, 'condition', { online: DeviceOnlineState.online });
  await pass(300);
  const notes: string[] = [];
  onTestFinished(actionNotesAtom.subscribe(() => notes.push(...actionNotesAtom.get().map(({ kind }) => kind))));
  expect(await runOut(takeWithProjectEffect())).toBe(true);
  expect([new Set(notes), toasts, leftBehindAtom.get()]).toEqual([new Set(['working']), [], []]);
});

test('a CUT that all devices have reported is confirmed, though one cannot tell its resources', async () => {
  const { service, device, toasts } = await start();
  service.faults.add({ kind: 'drop', endpoint: 'PUT screen/resource-layer' });
  // The page has to read the layers itself.
  service.faults.add({ kind: 'dropReports', tag: DeviceReportTag.layerListTag });
  expect(await runOut(cutScreens())).toBe(true);
  expect([toasts, leftBehindAtom.get()]).toEqual([[], []]);
  expect(namesOf(device(A).layerList, RegionFlag.PGM)).toContain('Keynote');
});

test('a device that is there and does not follow a CUT is named too', async () => {
  const { meetNext } = await start();
  meetNext('shared', { kind: 'halfDone', sn: B });
  expect(await runOut(cutScreens())).toBe(false);
  expect(leftBehindAtom.get()).toMatchObject([{ guid: MAIN, sn: B }]);
  expect(await runOut(cutScreens())).toBe(true);
  expect(leftBehindAtom.get()).toMatchObject([{ guid: MAIN, sn: B }]);
});

test('a preset and CUT work on the rest of a wall while one of its devices is away, which is named', async () => {
  const { service, device, toasts } = await start();
  service.cause(B, 'condition', { online: 0 });
  await pass(1000);
  expect(await runOut(Promise.all([loadPresetFromList(Seeded.film), cutScreens()]))).toEqual([true, true]);
  expect(namesOf(device(A).layerList, RegionFlag.PGM)).toContain('Film');
  expect(toasts).toEqual([expect.stringContaining('Stage right')]);
});

test('a T-bar comes to its end on the rest of a wall of which a device goes away in mid-move, also for its return', async () => {
  const { service, device, share, toasts } = await start();
  for (let to = 2; to <= 100; to += 2) {
    moveTBar({ from: to - 2, to });
    await pass(30);
    if (to === 50) service.cause(B, 'condition', { online: 0 });
  }
  await pass(3000);
  const readOnAir = () => namesOf(device(A).layerList);
  expect(readOnAir()).toEqual(['Keynote', 'Presenter']);
  // It comes back with the T-bar where it was.
  service.cause(B, 'condition', { online: 1 });
  await pass(5000);
  expect([share(B).tbar.percent, useEditorStore.getState().tbarPercent]).toEqual([50, 0]);
  expect(await runOut(cutScreens())).toBe(true);
  expect([readOnAir().includes('Keynote'), toasts]).toEqual([false, []]);
});

test('the T-bar of another console that only a returning device still has mid-way bars nothing', async () => {
  const { service, otherMoves, other } = await start();
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 40, swapEnable: OnOff.on }] });
  await pass(3000);
  expect(useEditorStore.getState().tbarPercent).toBe(40);
  service.cause(B, 'condition', { online: 0 });
  otherMoves(OnOff.on);
  await pass(3000);
  service.cause(B, 'condition', { online: 1 });
  await pass(5000);
  expect([useEditorStore.getState().tbarPercent, await runOut(pressBlack())]).toEqual([0, true]);
});

test('a T-bar that a device was left with as it went away bars nothing on the other screens', async () => {
  const { service } = await start();
  await runOut(chooseScreens([MAIN, LEFT_WING, `${B}-2`]));
  moveTBar({ from: 0, to: 40 });
  await pass(500);
  service.cause(B, 'condition', { online: 0 });
  moveTBar({ from: 40, to: 100 });
  await pass(5000);
  expect([useEditorStore.getState().tbarPercent, await runOut(cutScreens())]).toEqual([0, true]);
  // The wing has no other device from which it could differ, and the wall has.
  expect(leftBehindAtom.get().map(({ guid }) => guid)).toEqual([MAIN]);
});

test('a preset that CUT has taken to the air is no failed load, though its device is busy and its layers are read again', async () => {
  const { service, toasts } = await start();
  service.cause(A, 'condition', { status: DeviceBusinessState.isInTheCompressedLog });
  await pass(500);
  service.faults.add({ kind: 'delay', delayMs: 60 });
  const loading = loadPresetFromList(Seeded.film);
  await pass(1100);
  const cutting = cutScreens();
  await pass(300);
  noteMissedReports(A, [DeviceStoreKey.layerList]);
  await runOut(Promise.all([loading, cutting]));
  expect([toasts, leftBehindAtom.get()]).toEqual([[], []]);
});

test.each([
  ['BLACK', pressBlack],
  ['FREEZE', pressFreeze],
])(
  '%s for several screens, one of which is on a device that is away, keeps no CUT from the others',
  async (_, press) => {
    const { service, device } = await start();
    await runOut(chooseScreens([MAIN, LEFT_WING, `${B}-2`]));
    service.cause(B, 'condition', { online: 0 });
    await pass(500);
    void press();
    await pass(1000);
    expect(await runOut(cutScreens())).toBe(true);
    expect(namesOf(device(A).layerList)).toEqual(['Keynote', 'Presenter']);
  },
);

test('a preset for the PGM follows one for the PVW that loads for 2.5 s', async () => {
  const { service, toasts } = await start();
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/apply', delayMs: 2500, times: 1 });
  const first = loadPresetFromList(Seeded.keynote);
  await pass(300);
  useEditorStore.setState({ loadToState: RegionFlag.PGM });
  expect([await runOut(Promise.all([first, loadPresetFromList(Seeded.film)])), toasts]).toEqual([[true, true], []]);
  expect(readLookOnAir(service).join()).toContain('Film');
});

test('a preset that loads for 2.5 s, then CUT pressed twice: the preset is on air once', async () => {
  const { service, onArrival, toasts } = await start();
  const sent: string[] = [];
  onArrival((name) => void (/(screen.cut|preset.apply)$/.test(name) && sent.push(name)));
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/apply', delayMs: 2500, times: 1 });
  void loadPresetFromList(Seeded.film);
  await pass(300);
  void cutScreens();
  await pass(300);
  void cutScreens();
  await pass(6000);
  expect([sent, toasts]).toEqual([['POST vexhub/preset/apply', 'POST vexhub/screen/cut'], []]);
  expect(readLookOnAir(service).join()).toContain('Film');
  expect(readLookOnAir(service)).not.toEqual(OPENING);
});

test.each<[string, () => Promise<unknown>]>([
  ['CUT', () => cutScreens()],
  ['a preset', () => loadPresetFromList(Seeded.film)],
  ['BLACK', () => pressBlack()],
  ['PGM EDIT', () => pressPgmEdit(MAIN)],
])('%s leaves as soon as another console has brought its T-bar back', async (_, press) => {
  const { other, toasts } = await start();
  const moveOther = (percent: number) => other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent }] });
  moveOther(40);
  await pass(2000);
  expect(await runOut(press())).toBe(false);
  toasts.length = 0;
  moveOther(0);
  expect([await runOut(press()), toasts]).toEqual([true, []]);
});

test.each(['FREEZE', 'BLACK', 'PGM EDIT'])('%s at the desk does the same', async (key) => {
  const { other, desk, share, toasts } = await start();
  const moveOther = (percent: number) => other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent }] });
  const readHolds = () => [A, B].map((sn) => share(sn).freeze + share(sn).ftb.enable + share(sn).pgmEdit);
  moveOther(40);
  await pass(2000);
  desk.press('functions', key);
  await pass(1000);
  expect([readHolds(), toasts]).toEqual([[0, 0], [expect.stringContaining('T-Bar')]]);
  toasts.length = 0;
  moveOther(0);
  desk.press('functions', key);
  await pass(1000);
  expect([readHolds(), toasts]).toEqual([[1, 1], []]);
});

test.each<[string, (page: Awaited<ReturnType<typeof start>>) => unknown, isReplaced?: boolean]>([
  ['CUT without SWAP', () => cutScreens()],
  ['TAKE without SWAP', () => takeWithProjectEffect()],
  ["a colleague's CUT without SWAP", ({ otherCuts }) => void otherCuts(OnOff.off)],
  ["a colleague's TAKE without SWAP", ({ otherTakes }) => otherTakes(OnOff.off)],
  ["a colleague's T-bar without SWAP", ({ otherMoves }) => otherMoves(OnOff.off)],
  ["a colleague's preset for the PGM", ({ otherLoads }) => otherLoads(RegionFlag.PGM)],
  ["a colleague's CUT with SWAP", ({ otherCuts }) => void otherCuts(), true],
  ["a colleague's TAKE with SWAP", ({ otherTakes }) => otherTakes(OnOff.on), true],
  ["a colleague's T-bar with SWAP", ({ otherMoves }) => otherMoves(OnOff.on), true],
  ["a colleague's preset for the PVW", ({ otherLoads }) => otherLoads(RegionFlag.PVW), true],
])(
  'after %s, Undo takes back what was edited in the preview only if that is still there',
  async (_, press, isReplaced) => {
    const page = await start();
    const { device, toasts } = page;
    useEditorStore.setState({ enableSwap: OnOff.off });
    const readPrepared = () =>
      device(A).layerList.filter(
        ({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW,
      );
    const [{ layerId, window } = expect.unreachable()] = readPrepared();
    const moved = { ...window, x: window.x + 100 };
    expect(await runOut(commitLayerWindows([{ sn: A, layerId, window: moved }]))).toBe(true);
    press(page);
    await pass(4000);
    const left = readPrepared();
    if (isReplaced) {
      expect([await runOut(undoLayerEdit()), readPrepared()]).toEqual([false, left]);
      expect(toasts).toEqual([expect.stringContaining('Nothing was undone')]);
      expect([await runOut(undoLayerEdit()), readPrepared(), toasts.length]).toEqual([true, left, 1]);
      return;
    }
    expect(left[0]?.window).toEqual(moved);
    expect([await runOut(undoLayerEdit()), readPrepared()[0]?.window, toasts]).toEqual([true, window, []]);
  },
);

test('the layer keys of the desk show the new preview soon after CUT, so that the next key finds its layer', async () => {
  const { desk, device } = await start();
  const listLabels = () => desk.read().keys.layers.flatMap(({ label }) => label ?? []);
  expect(listLabels()).toContain('Keynote');
  expect(await runOut(cutScreens())).toBe(true);
  await pass(200);
  const prepared = namesOf(device(A).layerList, RegionFlag.PVW);
  expect(listLabels()).toEqual(expect.arrayContaining(prepared));
  expect(listLabels()).not.toContain('Keynote');
});

test('a frozen screen is released at the desk while the T-bar is mid-way', async () => {
  const { other, desk, share } = await start();
  other('POST vexhub/screen/freeze', { body: { freeze: OnOff.on, screenGuidList: [MAIN] } });
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 40 }] });
  await pass(2000);
  desk.press('functions', 'FREEZE');
  await pass(1000);
  expect(share(A).freeze).toBe(OnOff.off);
});

test('PGM EDIT at the desk works on another screen than the one that the T-bar has mid-way', async () => {
  const { desk, share, device, toasts } = await start();
  moveTBar({ from: 0, to: 40 });
  const readEdited = () => device(A).screenList.flatMap(({ guid, pgmEdit }) => (pgmEdit === OnOff.on ? guid : []));
  await pass(500);
  for (const name of ['Left wing', 'Main']) desk.press('screens', name);
  desk.press('functions', 'PGM EDIT');
  await pass(1000);
  expect([readEdited(), share(A).tbar.percent, toasts]).toEqual([[LEFT_WING], 40, []]);

  desk.press('functions', 'PGM EDIT');
  await pass(1000);
  desk.press('screens', 'Main');
  desk.press('functions', 'PGM EDIT');
  await pass(1000);
  expect([readEdited(), toasts]).toEqual([[], [expect.stringContaining('T-Bar')]]);
});

test("another console's T-bar keeps nobody on its screens", async () => {
  const { other, toasts } = await start();
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 40 }] });
  await pass(2000);
  void chooseScreens([LEFT_WING]);
  expect([readChoice(), await runOut(cutScreens()), toasts]).toEqual([[LEFT_WING], true, []]);
});
