import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { drag, keyOf, select, shown } from '../../../../tests/support/liveLayers';
import { readShown, startLiveSwitching, untilAtRest } from '../../../../tests/support/liveSwitching';
import { readShare } from '../../../../tests/support/readShare';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { readAgain } from '../../device/reports/readReport';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { DeviceBusinessState, ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType, PictureType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { activateScreen } from '../../layers/actions/activateScreen';
import { deleteLayers } from '../../layers/actions/deleteLayers';
import { readLayersBack } from '../../layers/actions/editRequests';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { layerHistoryAtom, undoLayerEdit } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { layerLayouts } from '../../layers/layouts/layoutLibrary';
import { resourceNoticesAtom } from '../../layers/resourceNotices';
import { setScreenPgmEdit } from '../../scenes/switching/pgmEdit';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { toMosaicChange } from '../../screens/mosaic/runScreenMosaicTask';
import { readScreen } from '../../screens/stores/screenStore';
import { DATA_CHANGE_INTERVAL_MS } from '../../sync/sending/SnapshotSender';
import { HOLD_MS, TAP_MS } from '../../sync/sending/StateRequests';
import { WorkerMessageType } from '../../worker/protocol';
import { type CanvasEditorHost, canvasHostAtom } from '../../workspace/canvas/canvasHost';
import { SourceDrag } from '../../workspace/sources/SourceDrag';
import { deleteQuestionAtom } from '../../workspace/switching/askToDelete';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

vi.mock('../../foundation/logging/logger');

const MINI = 'SIM29711A';

const input = (id: number, deviceSN = A) => ({ id, deviceSN, type: LayerSourceType.input });

/** Starts with the preview of "Main" active, whose layers the desk shows. */
async function startKeys() {
  const page = await startLiveSwitching();
  const { service, desk, device } = page;
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  desk.connect();
  const readKeys = () => desk.read().keys.layers;
  await expect.poll(() => readKeys().map(({ label }) => label)).toContain('Keynote');

  const press = (command: Code, payload: Record<string, unknown> = {}, index = 1) =>
    service.cause(A, 'deskCommand', { command, index, payload });
  const named = (name: string) => {
    const { sn, id } = keyOf(shown(name));
    return { id, deviceSN: sn };
  };
  return {
    ...page,
    press,
    named,
    readKeys,
    pressOn: (name: string, command = Code.layerSelect) => press(command, named(name)),
    held: (name: string) => [A, B].flatMap((sn) => device(sn).layerList).find(({ general }) => general.name === name),
  };
}

/** Finds the background in the preview of "Main" on a device. */
const findBackground = ({ layerList }: ReturnType<Keys['device']>) =>
  layerList.find(
    ({ layerIdObj: { screenGuid, sceneType, type } }) =>
      screenGuid === MAIN && sceneType === RegionFlag.PVW && type === LayerTypeBit.bkg,
  ) ?? expect.unreachable();

type Keys = Awaited<ReturnType<typeof startKeys>>;

const selected = () => useEditorStore.getState().selectedLayerData.map(({ general }) => general.name);

test('the keys select, fill, copy, order, switch and delete layers, in the order of their presses', async () => {
  const { press, pressOn, held, device, toasts } = await startKeys();
  const count = () => device(A).layerList.length;
  const before = count();
  pressOn('Presenter');
  press(Code.inputSwitch, input(2));
  press(Code.layerFullOutput);
  press(Code.layerBottom);
  press(Code.layerMirror);
  pressOn('Keynote', Code.layerDelete);
  await expect.poll(() => held('Keynote')).toBeUndefined();
  const presenter = held('Presenter');
  expect(presenter).toMatchObject({
    source: { general: { sourceId: 2 } },
    window: { x: 0, y: 0, width: 1920, height: 1080 },
  });
  expect(count()).toBe(before);
  const copy = device(A).layerList.find(({ general }) => general.flipType === 1);
  // The other half of the screen belongs to another device, which would not show the copy.
  expect(copy?.window).toEqual({ x: 0, y: 0, width: 1920, height: 1080 });
  expect(copy?.zorder).toBeGreaterThan(presenter?.zorder ?? 0);
  await expect.poll(selected).toEqual(['Presenter']);

  pressOn('Presenter', Code.layerEnable);
  await expect.poll(() => held('Presenter')?.enable).toBe(OnOff.off);
  expect(toasts).toEqual([]);
});

test('the log says what a key has asked for, and what became of it', async () => {
  const { service, pressOn, named } = await startKeys();
  const key = named('Keynote');
  const readLog = () => vi.mocked(logger.info).mock.calls.map(String).join('\n');
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'DELETE layers', times: 1 });
  pressOn('Keynote', Code.layerDelete);
  await expect.poll(readLog).toContain('删除图层响应结果：false,耗时');
  pressOn('Keynote', Code.layerDelete);
  await expect.poll(readLog).toContain('删除图层响应结果：true,耗时');
  const command = { command: Code.layerDelete, payload: key };
  expect(
    readLog()
      .match(/(?<=删除图层指令执行).*/g)
      ?.map((text) => JSON.parse(text)),
  ).toMatchObject([command, command]);
});

test('a layer that a key takes up and fills during a slow drag goes on air with the TAKE that follows at once', async () => {
  const { service, desk, press, pressOn, device, toasts } = await startKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 800, times: 1 });
  drag(['Keynote'], 700);
  pressOn('Keynote');
  press(Code.inputSwitch, input(4));
  desk.press('functions', 'TAKE');
  await expect.poll(() => readShown()).toContain('Keynote');
  const onAir = device(A).layerList.find(
    ({ general, layerIdObj }) => general.name === 'Keynote' && layerIdObj.sceneType === RegionFlag.PGM,
  );
  expect(onAir).toMatchObject({ window: { x: 700 }, source: { general: { sourceId: 4 } } });
  expect(toasts).toEqual([]);
});

test('a key that finds its layer on top already keeps no TAKE from the air', async () => {
  const { service, desk, press, toasts } = await startKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/zorder', delayMs: 500, times: 1 });
  select('Keynote');
  press(Code.layerTop);
  press(Code.layerTop);
  desk.press('functions', 'TAKE');
  await expect.poll(() => readShown()).toContain('Keynote');
  expect(toasts).toEqual([]);
});

test('the desk lights the layer that a click selects right after the key of another one', async () => {
  const { desk, pressOn } = await startKeys();
  select('Keynote');
  await expect.poll(() => desk.readLitKeys('layers')).toEqual({ Keynote: 'on' });
  const stop = useEditorStore.subscribe(() => {
    stop();
    queueMicrotask(() => select('Keynote'));
  });
  pressOn('Presenter');
  await setTimeout(3 * DATA_CHANGE_INTERVAL_MS);
  await expect.poll(() => [selected(), desk.readLitKeys('layers')]).toEqual([['Keynote'], { Keynote: 'on' }]);
});

test('a new layer lies on its key from the first moment, and one that moves to another device keeps its key', async () => {
  const { service, press, pressOn, readKeys, device, killThread } = await startKeys();
  const findKey = (name: string) => readKeys().find(({ label }) => label === name)?.position;
  const known = new Set(device(A).layerList.map(({ layerId }) => layerId));
  // The reply comes long after the report.
  service.faults.add({ kind: 'stall', endpoint: 'POST vexhub/video-station/position/clearBinding', times: 1 });
  press(Code.layerCreate, {}, 9);
  const findNew = () => device(A).layerList.find(({ layerId }) => !known.has(layerId));
  await expect.poll(findNew).toBeDefined();
  const name = findNew()?.general.name ?? '';
  await expect.poll(() => findKey(name)).toBe(9);

  await expect.poll(() => useEditorStore.getState().layerList.some(({ general }) => general.name === name)).toBe(true);
  pressOn(name);
  press(Code.inputSwitch, input(1, B));
  await expect.poll(() => device(B).layerList.map(({ general }) => general.name)).toContain(name);
  await expect.poll(findNew).toBeUndefined();
  await expect.poll(selected).toEqual([name]);
  await expect.poll(() => findKey(name)).toBe(9);
  const { layerId, window } = device(B).layerList.find(({ general }) => general.name === name) ?? expect.unreachable();
  // The outputs of that device begin where those of the first one end.
  expect(window.x).toBeGreaterThanOrEqual(1920);
  const listKept = () =>
    service.state.desk.keyPositions.flatMap(({ positions, businessId }) =>
      String(businessId) === String(layerId) ? positions : [],
    );
  await expect.poll(listKept).toContain(9);
  killThread();
  await expect.poll(() => findKey(name)).toBe(9);
});

test.for<[string, (page: Keys, name: string, layerId: number) => void]>([
  [
    'the answer to the deletion is lost',
    ({ service, pressOn }, name) => {
      service.faults.add({ kind: 'cutOff', endpoint: 'DELETE layers', times: 1 });
      pressOn(name, Code.layerDelete);
    },
  ],
  [
    'only a reading tells of the deletion',
    ({ service }, _, layerId) => {
      service.happen(({ state: { devices } }) => {
        const held = devices[A] ?? expect.unreachable();
        held.layerList = held.layerList.filter((layer) => layer.layerId !== layerId);
      });
      readAgain(A, DeviceStoreKey.layerList);
    },
  ],
])('a deleted layer gives up its key for good, also when %s', async ([, lose]) => {
  const page = await startKeys();
  const { service, press, device } = page;
  const known = new Set(device(A).layerList.map(({ layerId }) => layerId));
  const listBound = (id: number) =>
    service.state.desk.keyPositions.filter((one) => String(one.businessId) === String(id));
  press(Code.layerCreate, {}, 9);
  const findNew = () => device(A).layerList.find(({ layerId }) => !known.has(layerId));
  await expect.poll(findNew).toBeDefined();
  const { layerId, general } = findNew() ?? expect.unreachable();
  await expect.poll(() => listBound(layerId)).toHaveLength(1);
  await expect.poll(() => useEditorStore.getState().layerList.some((one) => one.layerId === layerId)).toBe(true);
  lose(page, general.name, layerId);
  await expect.poll(findNew).toBeUndefined();
  await expect.poll(() => listBound(layerId)).toEqual([]);
});

test('an undo takes back an edit by key, and a layer with the id of a deleted one is safe from older edits', async () => {
  const { service, pressOn, held, press, device, readSent } = await startKeys();
  drag(['Keynote'], 500);
  await expect.poll(() => layerHistoryAtom.get().canUndo).toBe(true);
  const old = keyOf(shown('Keynote'));
  service.faults.add({ kind: 'delay', endpoint: 'DELETE layers', delayMs: 200, times: 1 });
  pressOn('Keynote', Code.layerDelete);
  press(Code.layerCreate, {}, 9);
  await expect.poll(() => readSent('DELETE layers')).toHaveLength(1);
  expect(await deleteLayers([old])).toBe(false);
  expect(held('Keynote')).toBeUndefined();
  expect(device(A).layerList.map(({ layerId }) => layerId)).toContain(old.id);
  for (const count of [1, 2]) expect(await undoLayerEdit(), `${count}`).toBe(true);
  await expect.poll(() => held('Keynote')?.window.x).toBe(500);
  expect(layerHistoryAtom.get()).toEqual({ canUndo: true, canRedo: true });
});

test.for<[string, (page: Keys) => void, toast: string]>([
  [
    'a refusal',
    ({ service, pressOn }) => {
      service.faults.add({ kind: 'refusal', endpoint: 'DELETE layers', code: 8257, times: 1 });
      pressOn('Keynote', Code.layerDelete);
    },
    'Delete layer (Keynote): ',
  ],
  [
    'a broken connection',
    ({ service, pressOn }) => {
      service.faults.add({ kind: 'disconnect', endpoint: 'DELETE layers', times: 1 });
      pressOn('Keynote', Code.layerDelete);
    },
    'Delete layer (Keynote): ',
  ],
  ['a layer that is gone', ({ press }) => press(Code.layerDelete, { id: 1, deviceSN: A }), 'no longer exists'],
  [
    'a source that is keyed out',
    ({ service, press, pressOn }) => {
      for (const endpoint of ['PUT system/auxiliary/assess/layers-source', 'PUT layers/source'] as const) {
        service.faults.add({ kind: 'refusal', endpoint, code: ReplyCode.sourceAgainstCutFill, times: 1 });
      }
      pressOn('Keynote');
      press(Code.inputSwitch, input(4));
    },
    'Cut & Fill',
  ],
  [
    'a lock',
    ({ send, pressOn }) => {
      send(A, 'PUT layers/lock', [{ layerId: shown('Keynote').layerId, isLock: OnOff.on }]);
      pressOn('Keynote', Code.layerDelete);
    },
    'lock',
  ],
  [
    'an order that two layers cannot both have',
    ({ press }) => {
      select('Keynote', 'Presenter');
      press(Code.layerTop);
    },
    'only one layer',
  ],
  [
    'a device that has not answered an earlier edit',
    ({ service, pressOn }) => {
      service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 3000, times: 1 });
      drag(['Presenter'], 100);
      pressOn('Keynote', Code.layerDelete);
    },
    'Press it again',
  ],
])('%s stops a key for good, and the operator is told', async ([, act, text]) => {
  const page = await startKeys();
  act(page);
  await expect.poll(() => page.toasts).toContainEqual(expect.stringContaining(text));
  page.pressOn('Presenter');
  await expect.poll(selected).toEqual(['Presenter']);
  await expect.poll(() => layerEditsSettled()).toBe(true);
  expect(page.held('Keynote')).toBeDefined();
});

test('a key whose first change is answered late is carried out whole, and not said to be ignored', async () => {
  const { service, press, pressOn, held, toasts } = await startKeys();
  pressOn('Presenter');
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 2300, times: 1 });
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/aspect-ratio', delayMs: 2300, times: 1 });
  press(Code.layerFullscreen);
  await expect.poll(() => held('Presenter')?.window, { timeout: 8000 }).toMatchObject({ x: 0, width: 3840 });
  await expect.poll(() => layerEditsSettled()).toBe(true);
  expect(toasts).toEqual([]);
});

test('a device with long work in the background keeps the mouse from no layer, and the keys neither', async () => {
  const { service, press, pressOn, held, toasts } = await startKeys();
  service.cause(A, 'condition', { status: DeviceBusinessState.isTimeConsuming });
  await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.isTimeConsuming);
  pressOn('Presenter');
  press(Code.inputSwitch, input(2));
  await expect.poll(() => held('Presenter')?.source.general.sourceId).toBe(2);
  expect(toasts).toEqual([]);
});

test('a programme that is not being edited refuses the keys in words, and a lock of all screens silently', async () => {
  const { pressOn, held, toasts, press, desk, device } = await startKeys();
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PGM });
  pressOn('Audience', Code.layerDelete);
  pressOn('Audience');
  await expect.poll(selected).toEqual(['Audience']);
  press(Code.layerCopy);
  const isOnAir = formatMessage({ id: 'layer-edit-on-air' });
  await expect.poll(() => toasts).toEqual([isOnAir, isOnAir]);
  useEditorStore.getState().setScreenSenseLock(true);
  pressOn('Keynote', Code.layerDelete);
  pressOn('Keynote');
  // The freeze of a later key shows that the others have come by.
  desk.press('functions', 'FREEZE');
  await expect.poll(() => device(A).screenList.find(({ guid }) => guid === MAIN)?.freeze).toBe(OnOff.on);
  useEditorStore.getState().setScreenSenseLock(false);
  pressOn('Presenter');
  await expect.poll(selected).toEqual(['Presenter']);
  expect([held('Audience'), held('Keynote')].map(Boolean)).toEqual([true, true]);
  expect(toasts).toHaveLength(2);
});

test('a layer without resources is told on its region, and what was drawn ahead goes back', async () => {
  const { service, pressOn, press, held } = await startKeys();
  pressOn('Presenter');
  const { window } = shown('Presenter');
  service.faults.add({ kind: 'verdict', endpoint: 'PUT system/auxiliary/assess/layers-window', state: 1, times: 1 });
  press(Code.layerFullscreen);
  await expect
    .poll(resourceNoticesAtom.get)
    .toMatchObject([{ guid: MAIN, screenScene: RegionFlag.PVW, msg: expect.stringContaining('resources') }]);
  await expect.poll(() => shown('Presenter').window).toEqual(window);
  expect(held('Presenter')?.window).toEqual(window);
});

test('a layer whose new device refuses it comes back as it was, on its key', async () => {
  const { service, pressOn, press, held, toasts, readKeys, device } = await startKeys();
  const known = new Set(device(A).layerList.map(({ layerId }) => layerId));
  press(Code.layerCreate, {}, 9);
  const findNew = () => device(A).layerList.find(({ layerId }) => !known.has(layerId));
  await expect.poll(findNew).toBeDefined();
  const name = findNew()?.general.name ?? '';
  const findKey = () => readKeys().find(({ label }) => label === name)?.position;
  await expect.poll(findKey).toBe(9);
  await expect.poll(() => useEditorStore.getState().layerList.some(({ general }) => general.name === name)).toBe(true);
  pressOn(name);
  const before = structuredClone(held(name));
  service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/create', sn: B, code: 8257, times: 1 });
  press(Code.inputSwitch, input(1, B));
  await expect.poll(() => toasts).toContainEqual(expect.stringContaining(name));
  await expect.poll(() => held(name)).toMatchObject({ window: before?.window, source: before?.source });
  await expect.poll(selected).toEqual([name]);
  await expect.poll(findKey).toBe(9);
});

test('a layer that its old device does not let go of is not there twice', async () => {
  const { service, pressOn, press, toasts, device, readSent } = await startKeys();
  const listNames = (sn: string) => device(sn).layerList.map(({ general }) => general.name);
  const before = [A, B].map(listNames);
  pressOn('Keynote');
  service.faults.add({ kind: 'refusal', endpoint: 'DELETE layers', sn: A, code: 8257, times: 1 });
  press(Code.inputSwitch, input(1, B));
  await expect.poll(() => readSent('DELETE layers').length).toBe(2);
  await layerEditsSettled();
  expect([A, B].map(listNames)).toEqual(before);
  expect([selected(), toasts]).toEqual([['Keynote'], [expect.stringContaining('Keynote')]]);
});

test('of several keys that wait, each changes the layer that was selected at its press', async () => {
  const { service, press, pressOn, held, toasts } = await startKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 500, times: 1 });
  drag(['Keynote'], 700);
  pressOn('Keynote');
  press(Code.inputSwitch, input(4));
  await expect.poll(selected).toEqual(['Keynote']);
  // The key may still be on its way to a busy page.
  vi.stubGlobal('event', { timeStamp: performance.now() + 1000, view: null });
  select('Presenter');
  vi.unstubAllGlobals();
  const before = held('Presenter')?.source.general.sourceId;
  await expect.poll(() => held('Keynote')?.source.general.sourceId).toBe(4);
  expect([held('Presenter')?.source.general.sourceId, selected(), toasts]).toEqual([before, ['Presenter'], []]);
});

test('a layer that a key makes again on another device takes no selection that was made meanwhile', async () => {
  const { service, pressOn, press, readSent, readKeys, device } = await startKeys();
  pressOn('Keynote');
  await expect.poll(selected).toEqual(['Keynote']);
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/create', sn: B, delayMs: 500, times: 1 });
  press(Code.inputSwitch, input(1, B));
  await expect.poll(() => readSent('PUT layers/create')).toHaveLength(1);
  select('Presenter');
  await expect.poll(() => device(B).layerList.map(({ general }) => general.name)).toContain('Keynote');
  await layerEditsSettled();
  expect(selected()).toEqual(['Presenter']);
  const listLit = () => readKeys().flatMap(({ label, light }) => (light === 'on' ? label : []));
  await expect
    .poll(() => [readKeys().some(({ label }) => label === 'Keynote'), listLit()])
    .toEqual([true, ['Presenter']]);
});

test('a key means the layers that were selected at its press, though a later click is taken up first', async () => {
  const { press, held, toasts } = await startKeys();
  select('Keynote');
  const before = held('Presenter')?.source.general.sourceId;
  press(Code.inputSwitch, input(4));
  vi.stubGlobal('event', { timeStamp: performance.now() + 1000, view: null });
  select('Presenter');
  vi.unstubAllGlobals();
  await expect.poll(() => held('Keynote')?.source.general.sourceId).toBe(4);
  expect([held('Presenter')?.source.general.sourceId, selected(), toasts]).toEqual([before, ['Presenter'], []]);
});

test('a layer key counts for the keys behind it alone, when a later click is taken up first', async () => {
  const { press, pressOn, held, toasts } = await startKeys();
  select('Presenter');
  const before = held('Presenter')?.window;
  pressOn('Keynote');
  press(Code.layerFullscreen);
  vi.stubGlobal('event', { timeStamp: performance.now() + 1000, view: null });
  select('Slides left');
  vi.unstubAllGlobals();
  await expect.poll(() => held('Keynote')?.window).toMatchObject({ x: 0, y: 0 });
  expect([held('Presenter')?.window, selected(), toasts]).toEqual([before, ['Slides left'], []]);
});

test('a click between a source key and the next key parts the two, though the page takes it up first', async () => {
  const { postToPage, device, toasts } = await startKeys();
  const find = (name: string, sn: string) => device(sn).layerList.find(({ general }) => general.name === name);
  select('Keynote');
  vi.stubGlobal('event', { timeStamp: performance.now(), view: null });
  select('Presenter');
  vi.unstubAllGlobals();
  const press = (command: Code, pressedAtMs: number, payload = {}) =>
    postToPage({ type: WorkerMessageType.LayerKey, payload: { key: { command, payload }, pressedAtMs } });
  press(Code.inputSwitch, Date.now() - 1000, input(1, B));
  press(Code.layerFullOutput, Date.now() + 1000);
  await expect.poll(() => find('Presenter', A)?.window).toMatchObject({ x: 0, y: 0 });
  await expect.poll(() => find('Keynote', B)).toBeDefined();
  await expect.poll(() => find('Keynote', A)).toBeUndefined();
  expect([selected(), toasts]).toEqual([['Presenter'], []]);
});

test.for([
  ['is still being made', false],
  ['is there by then', true],
] as const)(
  'a key from before a click means the layer that a source key makes, also when that %s',
  async ([, isMade]) => {
    const { service, postToPage, device, readSent, toasts } = await startKeys();
    const findNew = () => device(B).layerList.find(({ general }) => general.name === 'Keynote');
    const press = (command: Code, pressedAtMs: number, payload = {}) =>
      postToPage({ type: WorkerMessageType.LayerKey, payload: { key: { command, payload }, pressedAtMs } });
    service.faults.add({ kind: 'delay', endpoint: 'PUT layers/create', sn: B, delayMs: 300, times: 1 });
    select('Keynote');
    press(Code.inputSwitch, Date.now(), input(1, B));
    await expect.poll(() => readSent('PUT layers/create')).toHaveLength(1);
    const beforeClickMs = Date.now();
    vi.stubGlobal('event', { timeStamp: performance.now() + 1, view: null });
    select('Presenter');
    vi.unstubAllGlobals();
    if (isMade) {
      await expect.poll(findNew).toBeDefined();
      await layerEditsSettled();
    }
    press(Code.layerFullscreen, beforeClickMs);
    await expect.poll(() => findNew()?.window).toMatchObject({ x: 0, y: 0, width: 3840 });
    expect([selected(), toasts]).toEqual([['Presenter'], []]);
  },
);

test('a layer key means the layer that the desk showed, though a cut has given its id to another one', async () => {
  const { service, desk, press, named, device, toasts, readKeys } = await startKeys();
  const keynote = named('Keynote');
  const countLayers = () => device(A).layerList.length;
  const before = countLayers();
  const endpoint = 'PUT vexhub/video-station/data-change';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 1500, times: 1 });
  desk.press('functions', 'CUT');
  await expect.poll(() => readShown()).toContain('Keynote');
  await untilAtRest();
  const expectDropped = (count: number) =>
    expect.poll(() => toasts).toEqual(Array(count).fill(expect.stringContaining('Press it again')));
  // The second key clears the region of its layer.
  for (const command of [Code.layerDelete, Code.layerDeleteMulti]) press(command, keynote);
  await expectDropped(2);

  await expect.poll(() => readKeys().map(({ label }) => label)).toContain('Slides left');
  await setTimeout(TAP_MS);
  // This key was held, so it may have gone down before the desk got the new layers.
  press(Code.layerEnable, keynote);
  await expectDropped(3);
  expect(countLayers()).toBe(before);
  await setTimeout(HOLD_MS);
  press(Code.layerDelete, named('Slides left'));
  await expect.poll(countLayers).toBe(before - 1);
});

test('keys that follow two source keys at once work on the layer that the second one makes', async () => {
  const { service, pressOn, press, device, toasts } = await startKeys();
  const find = (sn: string) => device(sn).layerList.find(({ general }) => general.name === 'Keynote');
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/create', sn: B, delayMs: 200, times: 1 });
  pressOn('Keynote');
  for (const source of [input(1, B), input(2, A)]) press(Code.inputSwitch, source);
  press(Code.layerFullscreen);
  await expect.poll(() => find(A)?.source.general.sourceId).toBe(2);
  await expect.poll(() => find(A)?.window.width).toBe(3840);
  await expect.poll(selected).toEqual(['Keynote']);
  expect([find(B), toasts]).toEqual([undefined, []]);
});

test('a key behind a source key works on the layer that this makes, though a busy page takes up both late', async () => {
  const { postToPage, device, toasts } = await startKeys();
  select('Keynote');
  const pressedAtMs = Date.now() - 3000;
  const press = (command: Code, payload = {}) =>
    postToPage({ type: WorkerMessageType.LayerKey, payload: { key: { command, payload }, pressedAtMs } });
  press(Code.inputSwitch, input(1, B));
  press(Code.layerFullscreen);
  const findNew = () => device(B).layerList.find(({ general }) => general.name === 'Keynote');
  await expect.poll(() => findNew()?.window.width).toBe(3840);
  expect(toasts).toEqual([]);
});

test('a source key that waits for its turn means the tab on which it was pressed', async () => {
  const { service, press, pressOn, held, toasts } = await startKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 500, times: 1 });
  drag(['Keynote'], 700);
  pressOn('Presenter');
  press(Code.inputSwitch, input(2));
  await setTimeout(100);
  useConsoleConfigStore.setState({ signalType: LayerSourceTabLabel.LogoPicture });
  await expect.poll(() => held('Presenter')?.source.general).toMatchObject({ sourceId: 2 });
  expect(toasts).toEqual([]);
});

test('a key that waits for its turn means the region and the layers that were chosen at its press', async () => {
  const { service, press, pressOn, held, device, toasts } = await startKeys();
  await setScreenPgmEdit(MAIN, true);
  const listNames = (sceneType: RegionFlag) =>
    device(A).layerList.flatMap(({ layerIdObj, general }) =>
      layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === sceneType && layerIdObj.type !== LayerTypeBit.bkg
        ? general.name
        : [],
    );
  const onAir = listNames(RegionFlag.PGM);
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 500, times: 1 });
  drag(['Keynote'], 700);
  vi.mocked(logger.info).mockClear();
  press(Code.layerDeleteMulti);
  await expect.poll(() => vi.mocked(logger.info).mock.calls.map(String).join('\n')).toContain('clear start');
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PGM });
  await expect.poll(() => listNames(RegionFlag.PVW)).toEqual([]);
  expect(listNames(RegionFlag.PGM)).toEqual(onAir);

  // The region to which a key has turned is meant by the keys after it.
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  pressOn('Audience');
  press(Code.inputSwitch, input(2));
  await expect.poll(() => held('Audience')?.source.general.sourceId).toBe(2);
  expect(toasts).toEqual([]);
});

test('the key of a layer clears no region that the desk did not show yet', async () => {
  const { press, named, device, toasts } = await startKeys();
  const before = [A, B].map((sn) => device(sn).layerList.length);
  activateScreen({ guid: LEFT_WING, sceneType: RegionFlag.PVW });
  press(Code.layerDeleteMulti, named('Keynote'));
  await expect.poll(() => toasts).toEqual([expect.stringContaining('Press it again')]);
  expect([A, B].map((sn) => device(sn).layerList.length)).toEqual(before);
});

test('a logo key replaces the logo of the region, and one key clears all but the background', async () => {
  const { press, pressOn, device, toasts, readSent, send } = await startKeys();
  const logos = device(A).pictureList.filter(({ pictureObj }) => pictureObj.type === PictureType.LOGO);
  const [first = expect.unreachable(), second = first] = logos;
  const ofRegion = () =>
    device(A).layerList.filter(
      ({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW,
    );
  const readLogos = () =>
    ofRegion()
      .filter(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.logo)
      .map(({ source }) => source.general.sourceId);
  pressOn('Presenter');
  for (const { pictureId } of [first, second]) {
    press(Code.inputSwitch, { id: pictureId, deviceSN: A, type: LayerSourceType.Logo });
  }
  await expect.poll(readLogos).toEqual([second.pictureId]);
  await layerEditsSettled();
  const logo = ofRegion().find(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.logo);
  expect(logo?.general.name).toBe(second.general.name);
  const countDeletions = () => readSent('DELETE layers').length;
  const before = countDeletions();
  pressOn('Keynote');
  // The logo has been selected since it was made. So another layer is selected first, and the next selection of the
  // logo comes from the key.
  await expect.poll(selected).toEqual(['Keynote']);
  press(Code.inputSwitch, { id: second.pictureId, deviceSN: A, type: LayerSourceType.Logo });
  await expect.poll(selected).toEqual([logo?.general.name]);
  expect(countDeletions()).toBe(before);
  press(Code.layerMirror);
  await expect.poll(() => toasts.splice(0)).toEqual(['Not available for this kind of layer.']);
  press(Code.inputSwitch, input(1));
  await expect.poll(() => toasts.splice(0)).toEqual(['This source cannot be shown here.']);
  expect(readLogos()).toEqual([second.pictureId]);
  const lock = (isLock: OnOff) => send(A, 'PUT layers/lock', [{ layerId: logo?.layerId ?? 0, isLock }]);
  lock(OnOff.on);
  await expect.poll(() => shown(logo?.general.name ?? '').isLock).toBe(OnOff.on);
  press(Code.inputSwitch, { id: first.pictureId, deviceSN: A, type: LayerSourceType.Logo });
  await expect.poll(() => toasts.splice(0)).toEqual([expect.stringContaining('lock')]);
  expect(readLogos()).toEqual([second.pictureId]);
  lock(OnOff.off);
  await expect.poll(() => shown(logo?.general.name ?? '').isLock).toBe(OnOff.off);

  const background = ofRegion().find(({ layerIdObj }) => layerIdObj.type === LayerTypeBit.bkg);
  const readBackground = () => ofRegion().find(({ layerId }) => layerId === background?.layerId);
  press(Code.layerEnable, { id: background?.layerId, deviceSN: A });
  await expect.poll(readBackground).toMatchObject({ enable: OnOff.on });
  await expect.poll(readBackground).toMatchObject({ source: { general: { sourceType: LayerSourceType.BKG } } });
  press(Code.layerDeleteMulti);
  await expect.poll(() => ofRegion().map(({ layerIdObj }) => layerIdObj.type)).toEqual([LayerTypeBit.bkg]);
  expect([readBackground()?.enable, toasts]).toEqual([OnOff.off, []]);
});

test('a background whose picture has gone gets the newest one when its key switches it on', async () => {
  const { service, press, device, toasts } = await startKeys();
  const held = () => findBackground(device(A));
  const { BKG: sourceType } = LayerSourceType;
  service.happen(
    ({ getDevice }) => void Object.assign(findBackground(getDevice(A)).source.general, { sourceId: 99, sourceType }),
  );
  await readLayersBack(A);
  press(Code.layerEnable, { id: held().layerId, deviceSN: A });
  await expect.poll(held).toMatchObject({ enable: OnOff.on, source: { general: { sourceId: 2, sourceType } } });
  expect(toasts).toEqual([]);
});

test('a key that switches a layer off leaves the selection, though the background is on', async () => {
  const { press, pressOn, held, device } = await startKeys();
  press(Code.layerEnable, { id: findBackground(device(A)).layerId, deviceSN: A });
  await expect.poll(() => selected()).toEqual([findBackground(device(A)).general.name]);
  pressOn('Presenter');
  pressOn('Keynote', Code.layerEnable);
  await expect.poll(() => held('Keynote')?.enable).toBe(OnOff.off);
  await layerEditsSettled();
  press(Code.layerFullOutput);
  await expect.poll(() => held('Presenter')?.window.width).toBe(1920);
});

test('a background can be switched off, but not on, by its key while its screen has no outputs', async () => {
  const { press, other, device, toasts } = await startKeys();
  const held = () => findBackground(device(A));
  const turn = () => press(Code.layerEnable, { id: held().layerId, deviceSN: A });
  turn();
  await expect.poll(() => held().enable).toBe(OnOff.on);
  await layerEditsSettled();
  other('PUT vexhub/screen/mosaic', { body: [toMosaicChange({ guid: MAIN, outputList: [] })] });
  await expect.poll(() => readScreen(MAIN)?.mosaic.outputs).toEqual([]);
  const pressAgain = () => {
    turn();
    return held().enable;
  };
  // The first press may come before the desk has heard of the change.
  await expect.poll(pressAgain, { interval: 500 }).toBe(OnOff.off);
  await layerEditsSettled();
  toasts.length = 0;
  turn();
  await expect.poll(() => toasts).not.toEqual([]);
  expect(held().enable).toBe(OnOff.off);
});

test('a background picture goes to the background on its own device, and that on the other one stays', async () => {
  const { press, service, device, readSent, toasts } = await startKeys();
  useConsoleConfigStore.setState({ signalType: LayerSourceTabLabel.Bkg });
  const background = (sn: string) => findBackground(device(sn));
  const [before, { layerId }] = structuredClone([background(A), background(B)] as const);
  const picture = device(B).pictureList.find(({ pictureObj }) => pictureObj.type === PictureType.BKG);
  const readSourceKeys = () => service.state.desk.businessSnapshot.inputs?.map(({ type }) => type);
  await expect.poll(readSourceKeys).toContain(LayerSourceType.bkgPicture);

  press(Code.layerSelect, { id: before.layerId, deviceSN: A });
  press(Code.inputSwitch, { id: picture?.pictureId, deviceSN: B, type: LayerSourceType.bkgPicture });
  await expect.poll(() => useEditorStore.getState().selectedLayerData).toMatchObject([{ sn: B, layerId }]);
  expect(background(B)).toMatchObject({ enable: OnOff.on, source: { general: { sourceId: picture?.pictureId } } });
  expect([background(A), readSent('DELETE layers'), toasts]).toEqual([before, [], []]);

  // The selected background is shown too, if it was off.
  press(Code.layerSelect, { id: before.layerId, deviceSN: A });
  press(Code.inputSwitch, { id: picture?.pictureId, deviceSN: A, type: LayerSourceType.bkgPicture });
  await expect.poll(() => background(A).source.general.sourceId).toBe(picture?.pictureId);
  await expect.poll(() => background(A).enable).toBe(OnOff.on);

  press(Code.inputSwitch, input(1));
  await expect.poll(() => toasts).toEqual(['This source cannot be shown here.']);
});

test('keys make a layer on an LED wall whose programme is being edited, and clear only what it shows', async () => {
  const { press, other, device, service, toasts } = await startKeys();
  const findWall = () => useEditorStore.getState().screenListModel.find(({ type }) => type === ScreenType.LED);
  const { guid, sn } = findWall() ?? expect.unreachable();
  const count = device(sn).layerList.length;
  activateScreen({ guid, sceneType: RegionFlag.PGM });
  other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: guid, pgmEdit: OnOff.on }] });
  await expect.poll(() => readShare(findWall())?.pgmEdit).toBe(OnOff.on);
  press(Code.layerCreate, {}, 9);
  await expect.poll(() => device(sn).layerList).toHaveLength(count + 1);
  const hidden = device(sn).layerList.at(-1)?.layerId;
  press(Code.layerCreate, {}, 10);
  const readPage = () => useEditorStore.getState().layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === guid);
  const readWall = () => device(sn).layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === guid);
  await expect.poll(() => device(sn).layerList).toHaveLength(count + 2);
  await expect.poll(() => readPage().length).toBe(readWall().length);
  // The wall shows only the layers of the way in which it is driven now.
  service.happen(({ state }) => {
    const layer = state.devices[sn]?.layerList.find(({ layerId }) => layerId === hidden);
    Object.assign(layer ?? {}, { screenMode: ScreenControlMode.INDEPENDENT_CTRL });
  });
  await readLayersBack(sn);
  press(Code.layerDeleteMulti);
  // A wall has no preview, so its layers are on air.
  await expect.poll(() => deleteQuestionAtom.get()).toBeDefined();
  deleteQuestionAtom.get()?.remove();
  await expect.poll(() => device(sn).layerList.length).toBeLessThan(count + 2);
  expect(readWall().map(({ layerId }) => layerId)).toContain(hidden);
  expect([toasts, resourceNoticesAtom.get()]).toEqual([[], []]);
});

test('new layers of a key lie beside each other, without a gap for a refused one, and on a full card there are none', async () => {
  const { service, press, device } = await startKeys();
  const corners = () =>
    device(A)
      .layerList.filter(({ keyPosition }) => keyPosition)
      .map(({ window: { x, y } }) => [x, y]);
  service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/create', code: 8257, times: 1 });
  for (const index of [10, 11, 12, 13]) press(Code.layerCreate, {}, index);
  await expect.poll(corners).toEqual([0, 10, 20].map((at) => [at, at]));
  for (let index = 14; index < 40; index++) press(Code.layerCreate, {}, index);
  await expect
    .poll(resourceNoticesAtom.get)
    .toMatchObject([{ guid: MAIN, overResourceOutputs: expect.arrayContaining([expect.objectContaining({ sn: A })]) }]);
  // The keys that still wait would else be told of in a later test.
  await expect.poll(layerEditsSettled, { timeout: 10_000 }).toBe(true);
});

test('while a source is held over a cell of a layout, a key puts its new layer into that cell', async () => {
  const { press, device } = await startKeys();
  await layerLayouts.load(A);
  changeScreenShares(A, (share) => ({ ...share, template: { ...share.template, id: 4, type: 0 } }));
  const target = { guid: MAIN, sceneType: RegionFlag.PVW, point: { x: 1000, y: 900 }, scale: { x: 1, y: 1 } };
  canvasHostAtom.set({ findDropTarget: () => target, focus() {} } as Partial<CanvasEditorHost> as CanvasEditorHost);
  onTestFinished(() => canvasHostAtom.set(undefined));
  const source = { sn: A, sourceId: 4, sourceType: LayerSourceType.input, sourceTab: LayerSourceTabLabel.Input };
  const held = new SourceDrag({ ...source, name: 'Camera 3', width: 1920, height: 1080 });
  held.move({ x: 1, y: 1 });
  const windows = () => device(A).layerList.flatMap(({ keyPosition, window }) => (keyPosition ? window : []));
  press(Code.layerCreate, {}, 10);
  await expect.poll(windows).toEqual([{ x: 640, y: 720, width: 640, height: 360 }]);
  held.move({ x: 2, y: 2 });
  held.end();
  press(Code.layerCreate, {}, 11);
  await expect.poll(windows).toMatchObject([{}, { width: 960, height: 540 }]);
});

test('a key makes a layer on a device whose resources are not known yet, though those of another are', async () => {
  const { service, press, device } = await startKeys();
  const count = device(B).layerList.length;
  service.faults.add({ kind: 'refusal', endpoint: 'PUT screen/resource-layer', sn: B, code: 8257 });
  deviceManager.updateDeviceStoreByKey(B, DeviceStoreKey.screenResources, []);
  const listKnown = () =>
    findScreenByGuid(MAIN, useEditorStore.getState().screenResourceModel)?.deviceList.map(({ sn }) => sn);
  await expect.poll(listKnown).toEqual([A]);
  useConsoleConfigStore.setState({ selectPanelDeviceSn: B });
  await expect.poll(() => service.state.desk.businessSnapshot.inputs?.[0]?.deviceSn).toBe(B);
  expect(listKnown()).toEqual([A]);
  press(Code.layerCreate, {}, 9);
  await expect.poll(() => device(B).layerList).toHaveLength(count + 1);
});

test('of layers on two devices, a source key fills the one that can show it', async () => {
  const { press, held, readSent } = await startKeys();
  for (const [sn, name, other] of [
    [A, 'Keynote', 'Panel'],
    [B, 'Panel', 'Keynote'],
  ] as const) {
    const before = held(other)?.source;
    select('Keynote', 'Panel');
    press(Code.inputSwitch, input(4, sn));
    await expect.poll(() => held(name)?.source.general).toMatchObject({ sourceId: 4 });
    expect(held(other)?.source).toEqual(before);
  }
  expect(readSent('DELETE layers')).toEqual([]);
});

/** Binds a small console to the first switcher. Gives the function that presses one of its keys. */
function bindSmall({ service }: Keys) {
  OrlanMiniControlModel.getState().setMiniBindingConfig(MINI, {
    switcherBinding: { deviceSn: A },
    pcBinding: { bindingStatus: true },
  });
  return (command: Code, payload: Record<string, unknown> = {}, index = 1) =>
    service.cause(MINI, 'deskCommand', { command, index, payload: { deviceSN: A, ...payload } });
}

test('a source key after one for a new layer fills that, at once or later, and the old layer keeps its own', async () => {
  const { service, press, pressOn, held, device, toasts } = await startKeys();
  const listNew = () => device(A).layerList.flatMap(({ keyPosition, source }) => (keyPosition ? source.general : []));
  pressOn('Keynote');
  const before = held('Keynote')?.source.general.sourceId;
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/create', delayMs: 300, times: 1 });
  press(Code.layerCreate, {}, 10);
  press(Code.inputSwitch, input(4));
  await expect.poll(listNew).toMatchObject([{ sourceId: 4 }]);
  press(Code.layerCreate, {}, 11);
  await expect.poll(listNew).toHaveLength(2);
  await layerEditsSettled();
  press(Code.inputSwitch, input(2));
  await expect.poll(listNew).toMatchObject([{ sourceId: 4 }, { sourceId: 2 }]);
  expect([held('Keynote')?.source.general.sourceId, toasts]).toEqual([before, []]);

  // The source of a layer that could not be made goes nowhere else.
  service.faults.add({ kind: 'refusal', endpoint: 'PUT layers/create', code: 8257, times: 1 });
  press(Code.layerCreate, {}, 12);
  press(Code.inputSwitch, input(5));
  await expect.poll(() => toasts).toHaveLength(2);
  expect(listNew()).toMatchObject([{ sourceId: 4 }, { sourceId: 2 }]);
});

test('a small console selects a layer on the page, and its switcher knows that already', async () => {
  const page = await startKeys();
  const { readSent } = page;
  const pressSmall = bindSmall(page);
  const before = readSent('PUT layers/select').length;
  for (const name of ['Presenter', 'Keynote']) {
    pressSmall(Code.layerSelect, { id: shown(name).layerId });
    await expect.poll(selected).toEqual([name]);
  }
  expect(readSent('PUT layers/select')).toHaveLength(before);
});

test('the source keys of a small console do not depend on the tab that the page shows', async () => {
  const page = await startKeys();
  const { service, device, held, toasts } = page;
  const pressSmall = bindSmall(page);
  useConsoleConfigStore.setState({ signalType: LayerSourceTabLabel.LogoPicture });
  await expect.poll(() => service.state.desk.businessSnapshot.inputs?.[0]?.type).toBe(LayerSourceType.Logo);
  pressSmall(Code.layerSelect, { id: shown('Presenter').layerId });
  pressSmall(Code.inputSwitch, input(2));
  await expect.poll(() => held('Presenter')?.source.general).toMatchObject({ sourceId: 2 });
  expect(device(A).layerList.map(({ layerIdObj }) => layerIdObj.type)).not.toContain(LayerTypeBit.logo);
  expect(toasts).toEqual([]);
});

test('a small console makes and clears layers on its own switcher alone, and takes no key of the large desk', async () => {
  const page = await startKeys();
  const { service, device, readKeys, press } = page;
  const pressSmall = bindSmall(page);
  const listKeys = () => readKeys().flatMap(({ label, position }) => (label ? `${position} ${label}` : []));
  const count = (sn: string) => device(sn).layerList.length;
  const [ownCount, otherCount, keys] = [count(A), count(B), listKeys()];
  useConsoleConfigStore.setState({ selectPanelDeviceSn: B });
  await expect.poll(() => service.state.desk.businessSnapshot.inputs?.[0]?.deviceSn).toBe(B);
  pressSmall(Code.layerCreate);
  await expect.poll(() => count(A)).toBe(ownCount + 1);
  await expect.poll(listKeys).toHaveLength(keys.length + 1);
  expect(listKeys()).toEqual(expect.arrayContaining(keys));
  // The first layer on another device begins at the corner again, though its output has the same number.
  press(Code.layerCreate, {}, 9);
  await expect.poll(() => count(B)).toBe(otherCount + 1);
  expect(device(B).layerList.at(-1)?.window).toMatchObject({ x: 1920, y: 0 });

  pressSmall(Code.layerDeleteMulti);
  await expect.poll(() => count(A)).toBeLessThan(ownCount);
  await layerEditsSettled();
  expect(count(B)).toBe(otherCount + 1);
});

test('a key that is pressed before there is a screen to work on waits for it, but not long', async () => {
  const { pressOn, press, device } = await startKeys();
  const count = device(A).layerList.length;
  useEditorStore.getState().setActivatedScreen(undefined);
  press(Code.layerCreate, {}, 9);
  press(Code.layerCreate, {}, 9);
  pressOn('Keynote');
  await setTimeout(300);
  expect(device(A).layerList).toHaveLength(count);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  await expect.poll(() => device(A).layerList).toHaveLength(count + 1);
  await expect.poll(selected).toEqual(['Keynote']);
});

test('a key that has no screen to work on says so, at once or after it has waited for one', async () => {
  const { press, postToPage, device, toasts } = await startKeys();
  const count = device(A).layerList.length;
  useEditorStore.getState().setActivatedScreen(undefined);
  press(Code.layerFullscreen);
  await expect.poll(() => toasts).toHaveLength(1);
  const key = { command: Code.layerCreate, index: 9 };
  postToPage({ type: WorkerMessageType.LayerKey, payload: { key, pressedAtMs: Date.now() - 4500 } });
  await expect.poll(() => toasts).toEqual(Array(2).fill('Please select a screen first.'));
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  await setTimeout(100);
  expect(device(A).layerList).toHaveLength(count);
});

test('a key for a new layer waits until the inputs of its device are read', async () => {
  const { press, device } = await startKeys();
  const count = device(A).layerList.length;
  const inputs = readDeviceInterfaceList(A);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.interfaceList, []);
  press(Code.layerCreate, {}, 9);
  await setTimeout(300);
  expect(device(A).layerList).toHaveLength(count);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.interfaceList, [...inputs]);
  await expect.poll(() => device(A).layerList).toHaveLength(count + 1);
});
