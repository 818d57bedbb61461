import { expect, onTestFinished, test, vi } from 'vitest';
import type { Fault } from '../../../../simulator/faults';
import { keyOf } from '../../../../tests/support/liveLayers';
import { Seeded, startLivePresets } from '../../../../tests/support/livePresets';
import { emitReport } from '../../../../tests/support/liveReports';
import { readShown, startLiveSwitching, untilAtRest } from '../../../../tests/support/liveSwitching';
import { namesOf, OPENING, PREPARED } from '../../../../tests/support/looks';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SwitchEffectType, TakeDirection, TakeReportStatus } from '../../foundation/enums/presets';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { createLayers } from '../../layers/actions/createLayers';
import { deleteLayers } from '../../layers/actions/deleteLayers';
import { sendLayerWindowChange } from '../../layers/actions/layerWindows';
import type { EditorLayer } from '../../layers/editorTypes';
import { layerHistoryAtom, undoLayerEdit } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findSceneObstacle } from '../../layers/lookups/editLock';
import { selectScreensForEdit } from '../../screens/model/screenSelection';
import { MAX_EFFECT_TIME_MS } from '../../worker/commands/settingKeys';
import { loadPresetFromList } from '../load/loadPresetFromList';
import { PresetLoad } from '../load/PresetLoad';
import { actionNotesAtom } from './actionNotes';
import { listSwitchRuns, PENDING_REPORT_TIMEOUT_MS, SwitchRun } from './SwitchRun';
import { cutScreens, matchProgramme, takeAfter, takeWithProjectEffect } from './switchScreens';
import { transitionsAtom } from './transitions';

const TAKE = 'POST vexhub/screen/take';

function findPrepared(name: string): EditorLayer {
  const isPrepared = ({ general, layerIdObj }: EditorLayer) =>
    general.name === name && layerIdObj.sceneType === RegionFlag.PVW;
  const layer = useEditorStore.getState().layerList.find(isPrepared);
  if (!layer) throw new Error(`The preview has no layer "${name}".`);
  return layer;
}
const CUT = 'POST vexhub/screen/cut';
const { PVW } = RegionFlag;

const setTime = (time: number) => useEditorStore.setState({ switchEffect: { type: SwitchEffectType.FADE, time } });
const nameOf = (sn: string) => readDeviceBaseInfo(sn)?.deviceName;

const untilHeld = () =>
  new Promise<void>((resolve) => {
    onTestFinished(useEditorStore.subscribe(({ screenBlockList }) => screenBlockList.length > 0 && resolve()));
  });

/** Notes each picture of "Main" that the canvas was given, and the programme that it found when the picture went. */
function recordPictures() {
  const story: unknown[] = [];
  const stop = transitionsAtom.subscribe(({ [MAIN]: picture }) =>
    story.push(picture ? [namesOf(picture.outgoing), namesOf(picture.incoming)] : readShown()),
  );
  return () => {
    stop();
    return story;
  };
}

test('a take fades the preview in, holds its screens until both devices are done, and is not taken twice', async () => {
  const { readOnAir, readSent, toasts } = await startLiveSwitching();
  const readStory = recordPictures();
  const take = takeWithProjectEffect();
  expect(useEditorStore.getState().screenBlockList).toMatchObject([
    { guid: MAIN, loadingType: ScreenLoadingType.take },
  ]);
  selectScreensForEdit([LEFT_WING, MAIN]);
  expect([await takeWithProjectEffect(), await cutScreens()]).toEqual([false, false]);

  expect(await take).toBe(true);
  expect(readSent(TAKE)).toEqual([[{ screenGuid: MAIN, switchEffect: { type: 1, time: 500 }, swapEnable: 1 }]]);
  expect(readStory()).toEqual([[OPENING, PREPARED], PREPARED]);
  expect([readOnAir(), readShown(PVW)]).toEqual([PREPARED, OPENING]);
  expect(toasts).toEqual(Array(2).fill('Sending to PGM… Please wait.'));
  await untilAtRest();
});

test('a take that was read in the middle lasts until the page has the new layers', async () => {
  await startLiveSwitching();
  setTime(300);
  const readStory = recordPictures();
  const take = takeWithProjectEffect();
  await expect.poll(() => transitionsAtom.get()[MAIN], { interval: 1 }).toBeDefined();
  expect(await deviceManager.reloadSections(A, [DeviceStoreKey.layerList])).toBe(true);
  expect(await take).toBe(true);
  expect(readStory()).toEqual([[OPENING, PREPARED], PREPARED]);
});

test('cuts may follow each other at once, and swap decides what the preview gets', async () => {
  const { readOnAir, toasts } = await startLiveSwitching();
  expect(await Promise.all([cutScreens(), cutScreens(), cutScreens()])).toEqual([true, true, true]);
  expect([readOnAir(), readShown(), readShown(PVW)]).toEqual([PREPARED, PREPARED, OPENING]);
  useEditorStore.setState({ enableSwap: OnOff.off });
  await cutScreens();
  expect([readShown(), readShown(PVW)]).toEqual([OPENING, OPENING]);
  expect(toasts).toEqual([]);
  await untilAtRest();
});

test('a cut waits for the one before it, and is not sent when that has failed', async () => {
  const { service, readOnAir, readSent, toasts } = await startLiveSwitching();
  service.faults.add({ kind: 'refusal', endpoint: CUT, code: 77, times: 1 });
  expect(await Promise.all([cutScreens(), cutScreens()])).toEqual([false, false]);
  expect([readOnAir(), readSent(CUT), toasts]).toMatchObject([OPENING, [{}], [expect.stringContaining('77')]]);
  const reason = expect.stringContaining('pressed before');
  expect(actionNotesAtom.get()).toContainEqual({ kind: 'failed', action: 'cut', object: 'Main', reason });
});

test('match copies the programme into the preview and leaves the air alone', async () => {
  const { readOnAir } = await startLiveSwitching();
  expect(await matchProgramme()).toBe(true);
  expect([readOnAir(), readShown(), readShown(PVW)]).toEqual([OPENING, OPENING, OPENING]);
});

test('what may not be switched is not sent, and the operator hears why', async () => {
  const { readSent, toasts } = await startLiveSwitching();
  const expectRefused = async (reason: string) => {
    expect([await cutScreens(), await takeWithProjectEffect()]).toEqual([false, false]);
    expect(toasts.splice(0)).toEqual([expect.stringContaining(reason), expect.stringContaining(reason)]);
  };
  selectScreensForEdit([]);
  await expectRefused('select a screen');
  selectScreensForEdit(['SIM25116A-1']);
  await expectRefused('has a PVW');
  selectScreensForEdit([MAIN]);
  const load = new PresetLoad({ serial: 1, region: RegionFlag.PGM, guids: [LEFT_WING], isRelative: false });
  load.hold([LEFT_WING]);
  await expectRefused('oading');
  load.finish(false);
  expect([...readSent(CUT), ...readSent(TAKE)]).toEqual([]);
});

test('what its devices refuse is told with the name of the one at fault', async () => {
  const { service, toasts } = await startLiveSwitching();
  for (const sn of [A, B]) service.cause(sn, 'condition', { status: DeviceBusinessState.underUpgrade });
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.underUpgrade);
  expect([await cutScreens(), toasts]).toEqual([false, [expect.stringContaining(`${nameOf(A)}: `)]]);
});

test('a wall is cut though nothing is known of a device that was away from the start', async () => {
  const { service } = await startLiveSwitching();
  service.cause(B, 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  deviceManager.changeDeviceSection(B, DeviceStoreKey.baseInfo, (device) => device && { ...device, mode: undefined });
  expect(await cutScreens()).toBe(true);
});

test('a device with long work in the background still takes edits and switches', async () => {
  const { service, readOnAir } = await startLiveSwitching();
  service.cause(B, 'condition', { status: DeviceBusinessState.isTimeConsuming });
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.isTimeConsuming);
  expect(findSceneObstacle({ guid: MAIN, sceneType: PVW })).toBeUndefined();
  expect(await cutScreens()).toBe(true);
  expect(readOnAir()).toEqual(PREPARED);
});

test('two seconds without an answer are explained beside the keys, until it comes', async () => {
  const { service } = await startLiveSwitching();
  service.faults.add({ kind: 'delay', endpoint: CUT, delayMs: 2500, times: 1 });
  const cut = cutScreens();
  const reason = expect.stringContaining(`No answer yet from ${nameOf(A)}`);
  await expect.poll(() => actionNotesAtom.get()).toEqual([{ kind: 'waiting', action: 'cut', object: 'Main', reason }]);
  expect(await cut).toBe(true);
  expect(actionNotesAtom.get()).toEqual([]);
});

test('a take that would come too late is dropped with a word', async () => {
  const { readSent, toasts } = await startLiveSwitching();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const take = takeAfter(() => new Promise(() => {}));
  vi.advanceTimersByTime(5000);
  vi.useRealTimers();
  expect(await take).toBe(false);
  await untilAtRest();
  expect([readSent(TAKE), toasts]).toEqual([[], [expect.stringContaining('answered late')]]);
});

test('an edit that is still on its way goes on air with the cut, and Undo says once that it is gone', async () => {
  const { service, toasts } = await startLiveSwitching();
  service.faults.add({ kind: 'delay', delayMs: 300, endpoint: 'PUT layers/window' });
  const layer = useEditorStore.getState().layerList.find(({ general }) => general.name === 'Presenter');
  const window = { x: 100, y: 100, width: 480, height: 270 };
  sendLayerWindowChange({ phase: 'stop', data: [{ sn: A, layerId: layer?.layerId ?? 0, window }] });

  expect(await cutScreens()).toBe(true);
  const onAir = service.state.devices[A]?.layerList.find(({ general }) => general.name === 'Presenter');
  expect(onAir).toMatchObject({ window, layerIdObj: { sceneType: RegionFlag.PGM } });
  expect([await undoLayerEdit(), layerHistoryAtom.get().canUndo]).toEqual([false, false]);
  expect(toasts).toEqual([expect.stringContaining('Nothing was undone')]);
});

test.each([
  ['a deletion', () => deleteLayers([keyOf(findPrepared('Speaker'))])],
  [
    'a new layer',
    () => {
      const { sn, layerIdObj, general, source, window } = findPrepared('Speaker');
      return createLayers(sn, [{ layerIdObj, general, source, window }]);
    },
  ],
])('Undo leaves the preview alone after a take that followed %s, though all else looks as before', async (...row) => {
  const [, edit] = row;
  const { service, toasts } = await startLiveSwitching();
  await matchProgramme();
  await untilAtRest();
  await edit();
  expect(layerHistoryAtom.get().canUndo).toBe(true);
  await takeWithProjectEffect();
  await untilAtRest();
  const readPrepared = () =>
    namesOf(
      [A, B].flatMap((sn) => service.state.devices[sn]?.layerList ?? []),
      RegionFlag.PVW,
    );
  expect(readPrepared()).toEqual(OPENING);
  expect([await undoLayerEdit(), layerHistoryAtom.get().canUndo, readPrepared()]).toEqual([false, false, OPENING]);
  expect(toasts).toEqual([expect.stringContaining('Nothing was undone')]);
});

test.for<[string, Fault, onAir: string[], told: string | undefined]>([
  ['a refusal', { kind: 'refusal', code: 77 }, OPENING, '77'],
  ['a broken connection', { kind: 'disconnect' }, OPENING, 'did not confirm'],
  ['half a reply', { kind: 'cutOff' }, PREPARED, undefined],
  ['a reply that never ends', { kind: 'stall' }, PREPARED, undefined],
  ['the loss of all reports', { kind: 'dropReports' }, PREPARED, 'did not confirm'],
  ['the loss of the new layers', { kind: 'dropReports', tag: Tag.layerListTag }, PREPARED, undefined],
])('after %s the page shows what is on air and is free again', async ([, fault, onAir, told]) => {
  const { service, readOnAir, toasts } = await startLiveSwitching();
  setTime(100);
  service.faults.add({ ...fault, endpoint: TAKE, times: 1 });
  const readStory = recordPictures();
  expect(await takeWithProjectEffect()).toBe(told === undefined);
  expect([readOnAir(), readShown()]).toEqual([onAir, onAir]);
  expect(readStory()).toHaveLength(onAir === PREPARED ? 2 : 0);
  expect(toasts).toEqual(told ? [expect.stringContaining(told)] : []);
  expect(await cutScreens()).toBe(true);
});

test('the one device of two that does not switch is named', async () => {
  const { service, readSent, toasts } = await startLiveSwitching();
  service.faults.add({ kind: 'refusal', code: 0, endpoint: CUT });
  const cut = cutScreens();
  await expect.poll(() => readSent(CUT), { interval: 1 }).toHaveLength(1);
  emitReport(A, Tag.vexhubLayerCutTag, [{ screenGuid: MAIN }], SOURCE_ID, listSwitchRuns()[0]?.seq);
  expect(await cut).toBe(false);
  expect(toasts).toEqual([expect.stringMatching(new RegExp(`^${nameOf(B)} did not confirm`))]);
});

test('a take that is never answered holds its screens no longer than the limit', async () => {
  const { service, readSent, toasts } = await startLiveSwitching();
  service.faults.add({ kind: 'drop', endpoint: TAKE });
  const timers = vi.spyOn(globalThis, 'setTimeout');
  const take = takeWithProjectEffect();
  const timeOut = timers.mock.calls.find(([, delayMs]) => delayMs === PENDING_REPORT_TIMEOUT_MS)?.[0];
  await expect.poll(() => readSent(TAKE)).toHaveLength(1);
  timeOut?.();
  expect(await take).toBe(false);
  expect(toasts).toEqual([expect.stringContaining('No answer from')]);
  await untilAtRest();
});

test('a take that its device begins late holds its screens until it has faded in', async () => {
  await startLiveSwitching();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const run = new SwitchRun(ScreenLoadingType.take).hold([MAIN]);
  run.follow([A]);
  vi.advanceTimersByTime(6000);
  run.noteStart(A);
  vi.advanceTimersByTime(MAX_EFFECT_TIME_MS);
  const wasHeld = !run.isOver;
  vi.advanceTimersByTime(PENDING_REPORT_TIMEOUT_MS);
  vi.useRealTimers();
  expect([wasHeld, run.isOver]).toEqual([true, true]);
});

test('a connection lost in mid-take is told, and the next one brings the true programme', async () => {
  const { simulator, toasts } = await startLiveSwitching();
  setTime(1500);
  const take = takeWithProjectEffect();
  await expect.poll(() => transitionsAtom.get()).toHaveProperty(MAIN);
  simulator.sockets.disconnectAll();
  expect(await take).toBe(false);
  expect(toasts).toContainEqual(expect.stringContaining('lost during the switch'));
  await expect.poll(readShown).toEqual(PREPARED);
  await untilAtRest();
});

test('after a lost connection a cut waits until the layers are read, but for no silent device', async () => {
  const { service, simulator, readSent } = await startLiveSwitching();
  const reconnect = async () => {
    simulator.sockets.disconnectAll();
    await expect.poll(() => serviceConnectionAtom.get().state).toBe('lost');
    await new Promise<void>((resolve) => {
      onTestFinished(serviceConnectionAtom.subscribe(({ state }) => state === 'connected' && resolve()));
    });
  };
  for (const fault of [{ kind: 'delay', delayMs: 1000 } as const, { kind: 'drop', sn: B } as const]) {
    service.faults.add({ ...fault, endpoint: 'GET layers/list-detail' });
    await reconnect();
    const [pressedAtMs, count] = [performance.now(), readSent(CUT).length];
    void cutScreens();
    await expect.poll(() => readSent(CUT)).toHaveLength(count + 1);
    const waitedMs = performance.now() - pressedAtMs;
    expect(waitedMs).toBeGreaterThan(500);
    expect(waitedMs).toBeLessThan(4000);
    service.faults.clear();
  }
});

test('reports of a take that come again after the next cut leave neither its look nor a busy device', async () => {
  const { simulator } = await startLiveSwitching();
  const broadcast = vi.spyOn(simulator.sockets, 'broadcast');
  setTime(100);
  await takeWithProjectEffect();
  const reports = broadcast.mock.calls.map(([report]) => report);
  await cutScreens();

  const isFree = (body: unknown) => (body as { status?: number }).status === DeviceBusinessState.businessFree;
  for (const report of reports.toReversed()) if (!isFree(report.body)) simulator.sockets.broadcast(report);
  await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.isTake);
  await expect.poll(readShown).toEqual(OPENING);
  await expect.poll(cutScreens).toBe(true);
});

test('the take of another console is drawn and holds the screen; its start, heard again, does neither', async () => {
  const { other, toasts } = await startLiveSwitching();
  const readStory = recordPictures();
  other(TAKE, { body: [{ screenGuid: MAIN }] });
  await untilHeld();
  await untilAtRest();
  expect(readStory().slice(-2)).toEqual([[OPENING, PREPARED], PREPARED]);

  emitReport(A, Tag.screenTakeTag, { sn: A, status: TakeReportStatus.Start, screenGuids: [MAIN] });
  expect([transitionsAtom.get(), useEditorStore.getState().screenBlockList, toasts]).toEqual([{}, [], []]);
});

test('the take of another console is drawn with the time that its operator has set since', async () => {
  const { other } = await startLiveSwitching();
  const switchEffect = { type: SwitchEffectType.FADE, time: 1500 };
  for (const sn of [A, B]) other('PUT screen/global/switch-effect', { sn, body: switchEffect });
  other(TAKE, { body: [{ screenGuid: MAIN, switchEffect }] });
  await expect.poll(() => transitionsAtom.get()[MAIN]?.timing).toMatchObject({ durationMs: 1500 });
  await untilAtRest();
});

test('the cut of another console holds its screen until the new layers are known, of which none is selected', async () => {
  const { service, other } = await startLiveSwitching();
  const { layerList, setSelectedLayerIdData } = useEditorStore.getState();
  const isPrepared = ({ general }: EditorLayer) => PREPARED.includes(general.name);
  setSelectedLayerIdData(layerList.filter(isPrepared).map(({ sn, layerId }) => ({ sn, id: layerId })));
  service.faults.add({ kind: 'dropReports', tag: Tag.layerListTag });
  other(CUT, { body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: true }] });
  await untilHeld();
  await untilAtRest();
  expect([readShown(), useEditorStore.getState().selectedLayerIdData]).toEqual([PREPARED, []]);
});

test('the look of another console is drawn while it loads into the programme; our own fades to what was drawn', async () => {
  const { service, other } = await startLivePresets();
  // A preset that was saved without an effect has zeros in its place, and fades as the load says.
  for (const sn of [A, B]) {
    deviceManager.changeDeviceSection(sn, DeviceStoreKey.layerInPreset, (details) =>
      details.map((detail) => ({ ...detail, switchEffect: { type: SwitchEffectType.CUT, time: 0 } })),
    );
  }
  const readStory = recordPictures();
  const durations = new Set<number>();
  onTestFinished(
    transitionsAtom.subscribe(({ [MAIN]: picture }) => {
      if (picture?.timing.kind === 'timed') durations.add(picture.timing.durationMs);
    }),
  );
  const auxiliary = { switchEffect: { type: SwitchEffectType.FADE, time: 500 } };
  const body = [A, B].map((sn) => {
    const presetId = service.state.devices[sn]?.presetList.find(({ serial }) => serial === Seeded.film)?.guid ?? '';
    return { sn, data: { presetId, serial: Seeded.film, targetRegion: RegionFlag.PGM as const, auxiliary } };
  });
  other('POST vexhub/preset/apply', { body });
  await untilHeld();
  await untilAtRest();
  const film = ['Film', 'Film'];
  expect(readStory().slice(-2)).toEqual([[OPENING, film], film]);
  expect([...durations]).toEqual([service.state.devices[A]?.switchEffectInfo.time]);

  const before = readShown();
  const readOwnStory = recordPictures();
  useEditorStore.setState({ loadToState: RegionFlag.PGM });
  expect(await loadPresetFromList(Seeded.panelTalk)).toBe(true);
  const after = readShown();
  expect(after).toContain('Host');
  expect(readOwnStory().slice(-2)).toEqual([[before, after], after]);
});
