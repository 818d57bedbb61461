import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { readShare } from '../../../tests/support/readShare';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { send } from '../api/client/send';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import { getCachedDeviceToken, tokenEvents } from '../device/core/accessToken';
import { enterDevice } from '../device/project/deviceActions';
import { openProject } from '../device/project/projectActions';
import { startRereading } from '../device/reread/startRereading';
import { FuncCommandCode } from '../foundation/enums/commands';
import { ConsoleKeyCode } from '../foundation/enums/desk';
import { DeviceBusinessState } from '../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../foundation/enums/deviceData';
import { BizDataTag, DataChangeCommandTag } from '../foundation/enums/messages';
import { tagSequence } from '../foundation/ids/tagSequence';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { readDeviceInterfaceList, readDeviceLayerList } from '../foundation/stores/readDeviceSections';
import type { DataChangePayload, PanelFuncRecord } from '../foundation/types/businessSnapshot';
import { useEditorStore } from '../layers/layerEditorStore';
import { getFadeTimeMs } from '../scenes/switching/holdScreens';
import { selectScreensForEdit } from '../screens/model/screenSelection';
import { DATA_CHANGE_INTERVAL_MS } from '../sync/sending/SnapshotSender';
import { PageMessageKind, WorkerMessageType } from '../worker/protocol';

const MINI = 'SIM29711A';
const readScreen = (guid: string) => useEditorStore.getState().screenListModel.find((screen) => screen.guid === guid);

async function startLitDesk() {
  const live = await startLiveDesk();
  const { desk, service } = live;
  desk.connect();
  await expect.poll(() => desk.readLitKeys('screens')).toHaveProperty('Main');
  const readLabels = (area: 'screens' | 'layers' | 'sources' | 'presets') =>
    desk.read().keys[area].flatMap(({ label }) => label || []);
  return {
    ...live,
    readLabels,
    press: (label: string) => desk.press('functions', label),
    readLights: () => Object.keys(desk.readLitKeys('functions')),
    readSnapshot: () => service.state.desk.businessSnapshot,
    readLog: () => JSON.stringify(live.fromWorker),
  };
}

test('a desk that says it is ready gets the whole show, with the keys kept by the service', async () => {
  const { readLabels, readLights, service, toWorker } = await startLitDesk();
  expect(readLabels('screens')).toEqual(expect.arrayContaining(['Main', 'Left wing', 'Right wing', 'Confidence']));
  for (const area of ['layers', 'sources', 'presets'] as const) expect(readLabels(area), area).not.toEqual([]);
  expect(readLights()).toEqual(['SWAP']);
  await expect.poll(() => service.state.desk.keyPositions.map(({ businessId }) => businessId)).toContain(MAIN);

  const steps = ['is-virtual-console-ready', 'funcListTag', 'active-habit-config', 'rePutDataChangeTag'];
  expect(JSON.stringify(toWorker).match(new RegExp(steps.join('|'), 'g'))).toEqual(steps);
});

test('page and keys number their requests by one count, whatever is reported', async () => {
  const { press, fromWorker } = await startLitDesk();
  const ofPage = Array.from({ length: 100 }, () => tagSequence.next()).at(-1) ?? 0;
  press('FREEZE');
  const readNumber = () =>
    Math.max(
      ...fromWorker.map((message) => (message.type === WorkerMessageType.RequestNumbered ? message.payload : 0)),
    );
  await expect.poll(readNumber).toBeGreaterThan(ofPage);
  await expect.poll(() => tagSequence.newest()).toBeGreaterThanOrEqual(readNumber());
});

test('freeze, black and programme edit reach both devices, the page and the lights, with one snapshot each', async () => {
  const { press, readLights, readLog, desk, service } = await startLitDesk();
  const steps = [
    ['FREEZE', ['SWAP', 'FREEZE'], { freeze: 1 }],
    ['BLACK', ['SWAP', 'BLACK'], { freeze: 0, ftb: { enable: 1 } }],
    ['BLACK', ['SWAP'], { ftb: { enable: 0 } }],
    ['PGM EDIT', ['PGM EDIT', 'SWAP'], { pgmEdit: 1 }],
  ] as const;
  const before = desk.read().snapshotCount;
  for (const [key, lights, state] of steps) {
    press(key);
    await expect.poll(readLights).toEqual(lights);
    expect([A, B].map((sn) => service.state.devices[sn]?.screenList[0])).toMatchObject([state, state]);
    expect(readShare(readScreen(MAIN))).toMatchObject(state);
  }
  expect(desk.read().snapshotCount - before).toBe(steps.length);
  // The key fades in the time of the page's own button.
  expect(readLog().match(/ftb start .*?\btime\W+(\d+)/)?.[1]).toBe(
    String(getFadeTimeMs(readScreen(MAIN) ?? expect.unreachable())),
  );
});

test('a screen that a key has frozen is shown so, also when no device reports it', async () => {
  const { service, press, readLights } = await startLitDesk();
  onTestFinished(startRereading());
  service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/freeze', times: 1 });
  press('FREEZE');
  await expect.poll(() => readShare(readScreen(MAIN))?.freeze).toBe(1);
  await expect.poll(readLights).toContain('FREEZE');
});

test('after match programme the page and the keys have the layers of the programme in the preview', async () => {
  const { press, readSnapshot } = await startLitDesk();
  const readOnPage = (region: RegionFlag) =>
    [A, B]
      .flatMap(readDeviceLayerList)
      .filter(({ layerIdObj: { screenGuid, sceneType } }) => screenGuid === MAIN && sceneType === region)
      .flatMap(({ layerIdObj, general }) => (layerIdObj.type === LayerTypeBit.normal ? general.name : []))
      .sort();
  const readOnKeys = () =>
    readSnapshot()
      .layers?.flatMap(({ type, name, attachScreenUid }) =>
        type === LayerTypeBit.normal && attachScreenUid === MAIN ? name : [],
      )
      .sort();
  const onAir = readOnPage(RegionFlag.PGM);
  expect(readOnKeys()).not.toEqual(onAir);
  press('MATCH PGM');
  await expect.poll(readOnKeys).toEqual(onAir);
  expect([RegionFlag.PVW, RegionFlag.PGM].map(readOnPage)).toEqual([onAir, onAir]);
});

test('effect time, swap and load target change on the page and on the desk, and belong to their project', async () => {
  const { press, readLights, readSnapshot, desk, service } = await startLitDesk();
  for (const key of ['TIME +', 'TIME +', 'TIME +', 'TIME -', 'SWAP', 'LOAD TO PGM']) press(key);
  await expect.poll(readLights).toEqual(['LOAD TO PGM']);
  const chosen = { switchEffect: { type: 1, time: 700 }, enableSwap: 0 };
  expect(useEditorStore.getState()).toMatchObject({ ...chosen, loadToState: RegionFlag.PGM });
  expect(JSON.stringify(readSnapshot().additionInfos)).toContain('700');

  const readDeviceEffects = () => [A, B].map((sn) => service.state.devices[sn]?.switchEffectInfo.time);
  await expect.poll(readDeviceEffects).toEqual([700, 700]);

  const [first = '', second = ''] = useProjectDeviceStore.getState().projectList.map(({ identify }) => identify);
  openProject(second);
  expect(useEditorStore.getState()).toMatchObject({ switchEffect: { time: 500 }, enableSwap: 1 });
  await expect.poll(() => desk.read().darkness).toBe('emptySnapshot');
  openProject(first);
  expect(useEditorStore.getState()).toMatchObject({ ...chosen, loadToState: RegionFlag.PVW });
  await expect.poll(() => desk.readLitKeys('screens')).toHaveProperty('Main');
  expect(readDeviceEffects()).toEqual([700, 700]);
});

test('the source keys go round the devices of the screen and the tabs of the device', async () => {
  const { press, readSnapshot, readLabels } = await startLitDesk();
  const readDevices = () => [...new Set(readSnapshot().inputs?.map(({ deviceSn }) => deviceSn))];
  for (const sn of [B, A]) {
    press('DEVICE');
    await expect.poll(readDevices).toEqual([sn]);
  }
  press('SOURCE TYPE');
  await expect.poll(() => readLabels('sources')).toContain('Left wing-PGM');
});

test('a key acts on the selection of a moment ago, which travels alone', async () => {
  const { service, toWorker, desk } = await startLiveDesk();
  await expect.poll(() => JSON.stringify(toWorker)).toContain(`"selectScreenslist":["${MAIN}"]`);
  toWorker.length = 0;
  selectScreensForEdit([]);
  selectScreensForEdit([LEFT_WING]);
  await Promise.resolve();
  expect(toWorker).toHaveLength(1);
  expect(JSON.stringify(toWorker)).not.toContain('screenListModel');

  desk.press('functions', 'FREEZE');
  await expect.poll(() => service.state.devices[A]?.screenList.map(({ freeze }) => freeze)).toEqual([0, 1, 0, 0]);
  expect(desk.read().darkness).toBe('noSnapshot');
});

test('a lost signal and a moved layer copy no list to the worker', async () => {
  const { service, toWorker } = await startLiveDesk();
  const [input, layer] = [readDeviceInterfaceList(B)[0], readDeviceLayerList(B)[0]];
  if (!input || !layer) expect.unreachable();
  toWorker.length = 0;
  service.cause(B, 'signal', { interfaceId: input.interfaceId, signal: 'none' });
  await send('PUT layers/window', [{ layerId: layer.layerId, window: { ...layer.window, x: 77 } }], { sn: B });
  await expect.poll(() => readDeviceLayerList(B)[0]?.window.x).toBe(77);
  expect(readDeviceInterfaceList(B)[0]?.state).not.toBe(input.state);
  // The worker only hears which number the request has.
  expect(toWorker.filter(({ type }) => type !== WorkerMessageType.RequestNumbered)).toEqual([]);
});

test('keys on a settings page or with blocked devices alone are refused, and do not act afterwards', async () => {
  const { press, readLights, readLog, desk, service } = await startLitDesk();
  await enterDevice(A);
  currentRouteAtom.set('/device-setting');
  await expect.poll(() => desk.read().darkness).toBe('emptySnapshot');
  press('PGM EDIT');
  await expect.poll(readLog).toContain('页面屏蔽');
  currentRouteAtom.set('/editor');

  const setStatus = (status: DeviceBusinessState) => {
    for (const { sn } of useDeviceListStore.getState().deviceList) service.cause(sn, 'condition', { status });
  };
  setStatus(DeviceBusinessState.underUpgrade);
  press('SWAP');
  await expect.poll(readLog).toContain('设备阻塞');
  setStatus(DeviceBusinessState.businessFree);
  press('FREEZE');
  await expect.poll(readLights).toEqual(['SWAP', 'FREEZE']);
});

test('what changed while the connection was lost is on the keys afterwards', async () => {
  const { simulator, service, readLights } = await startLitDesk();
  service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/freeze' });
  await send('POST vexhub/screen/freeze', { freeze: 1, screenGuidList: [MAIN] });
  simulator.sockets.disconnectAll();
  await expect.poll(readLights).toEqual(['SWAP', 'FREEZE']);
});

test('a command worker that has died starts anew with the whole show, and the operator is told', async () => {
  const { press, readLights, killThread, toasts, desk } = await startLitDesk();
  press('LOAD TO PGM');
  await expect.poll(readLights).toEqual(['LOAD TO PGM', 'SWAP']);
  const before = desk.read().snapshotCount;
  killThread();
  expect(toasts).toEqual([expect.stringContaining('stopped working')]);

  await expect.poll(() => desk.read().snapshotCount).toBeGreaterThan(before);
  expect(desk.readLitKeys('screens')).toHaveProperty('Main');
  press('FREEZE');
  await expect.poll(readLights).toEqual(['LOAD TO PGM', 'SWAP', 'FREEZE']);
});

test('the desk keeps its own keys while a small console is entered, whose features the worker knows', async () => {
  const { desk, service, toWorker } = await startLiveDesk();
  await enterDevice(MINI);
  desk.connect();
  await expect.poll(() => service.state.desk.keyPositions).not.toEqual([]);
  expect(service.state.devices[MINI]?.desk?.keyPositions).toEqual([]);
  const SupportModules = { Enum: [1, 3, 4, 5].map((Value) => ({ Value })) };
  expect(toWorker).toContainEqual({
    type: WorkerMessageType.BIZ_DATA_MSG,
    payload: {
      tag: BizDataTag.miniFeatureXmlMapTag,
      data: { [MINI]: { PageSave: { Support: 1 }, SaveSceneSync: { Support: 1 }, SupportModules } },
    },
  });
});

test('a token that is refused in the worker is dropped, and the device is asked for a new one', async () => {
  const { desk, service } = await startLiveDesk();
  await enterDevice(A);
  const held: boolean[] = [];
  const stop = tokenEvents.on('change', (sn) => held.push(getCachedDeviceToken(sn) !== undefined));
  service.faults.add({ kind: 'refusal', code: 401, message: 'invalid token', endpoint: 'POST vexhub/screen/ftb' });
  desk.press('functions', 'BLACK');
  await expect.poll(() => held).toEqual([false, true]);
  stop();
});

test('a notice of the worker is shown in the language of the page', async () => {
  const { postToPage, toasts } = await startLiveDesk();
  const extra = { type: 'message', data: 'device-is-busy' };
  postToPage({ type: PageMessageKind.preset, payload: { tag: FuncCommandCode.playPreset, data: { extra } } });
  await expect.poll(() => toasts).toEqual(['The device is busy. Please retry later.']);
});

test.each([
  [{ kind: 'refusal', code: 77, message: 'no' }, /^Black \(Main\): .*no \(77\)/],
  [{ kind: 'disconnect' }, /no answer/i],
] as const)('the operator is told of a key that has not worked: %o', async (fault, text) => {
  const { desk, service, toasts } = await startLiveDesk();
  service.faults.add({ ...fault, endpoint: 'POST vexhub/screen/ftb' });
  desk.press('functions', 'BLACK');
  await expect.poll(() => toasts).toEqual([expect.stringMatching(text)]);
});

test('the lock keys tell the desk what its lock key is to show', async () => {
  const { postToPage, toWorker } = await startLitDesk();
  for (const tag of [FuncCommandCode.lockPanel, FuncCommandCode.unlockPanel]) {
    postToPage({ type: PageMessageKind.func, payload: { tag, data: {} } });
  }
  const readLocks = () =>
    toWorker.flatMap((message) =>
      message.type === WorkerMessageType.DATA_CHANGE_MSG &&
      message.payload.command === DataChangeCommandTag.lockPanelTag
        ? [message.payload.payload]
        : [],
    );
  await expect.poll(readLocks).toEqual([{ enable: 1 }, { enable: 0 }]);
});

test('the lock key stays lit while another project is opened', async () => {
  const { press, service, readLabels } = await startLitDesk();
  const readLock = () =>
    (service.state.desk.businessSnapshot as DataChangePayload).funcs.find(
      ({ funcId }) => funcId === ConsoleKeyCode.lockpanel,
    )?.state;
  expect(readLock()).toBe(0);
  press('LOCK PANEL');
  await expect.poll(readLock).toBe(1);
  openProject('PRJ3');
  await expect.poll(() => readLabels('screens')).not.toContain('Main');
  openProject('PRJ1');
  await expect.poll(() => readLabels('screens')).toContain('Main');
  await setTimeout(3 * DATA_CHANGE_INTERVAL_MS);
  expect(readLock()).toBe(1);
});

test('the lock key stays lit when the command worker starts anew', async () => {
  const { press, service, killThread, desk } = await startLitDesk();
  const readLock = () =>
    (service.state.desk.businessSnapshot as DataChangePayload).funcs.find(
      ({ funcId }) => funcId === ConsoleKeyCode.lockpanel,
    )?.state;
  press('LOCK PANEL');
  await expect.poll(readLock).toBe(1);
  const before = desk.read().snapshotCount;
  killThread();
  await expect.poll(() => desk.read().snapshotCount).toBeGreaterThan(before);
  await setTimeout(3 * DATA_CHANGE_INTERVAL_MS);
  expect(readLock()).toBe(1);
});

test.each([
  ['stays lit over a lost connection', false],
  ['goes out when the service has restarted', true],
])('the lock key %s', async (_, hasRestarted) => {
  const { press, service, simulator, toWorker } = await startLitDesk();
  const readLocks = () =>
    toWorker.flatMap((message) =>
      message.type === WorkerMessageType.DATA_CHANGE_MSG && message.payload.command === DataChangeCommandTag.funcListTag
        ? (message.payload.payload as PanelFuncRecord[]).filter(({ funcId }) => funcId === ConsoleKeyCode.lockpanel)
        : [],
    );
  press('LOCK PANEL');
  await expect.poll(() => service.state.desk.panel?.isLocked).toBe(true);
  await setTimeout(3 * DATA_CHANGE_INTERVAL_MS);
  const { length } = readLocks();
  simulator.sockets.disconnectAll();
  if (hasRestarted) {
    service.happen(({ state: { desk } }) => {
      if (desk.panel) desk.panel.isLocked = false;
    });
  }
  await expect.poll(() => readLocks().length).toBeGreaterThan(length);
  expect(readLocks().at(-1)?.state).toBe(hasRestarted ? 0 : 1);
});
