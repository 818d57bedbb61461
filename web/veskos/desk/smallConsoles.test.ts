import { expect, onTestFinished, test } from 'vitest';
import { SimulatedDesk } from '../../../simulator/desk/SimulatedDesk';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { useDeviceDataStore } from '../api/stores/deviceData';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { ROUTES } from '../foundation/config/routes';
import { ConfigManage } from '../foundation/config/runtimeConfig';
import { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { CommandCategory } from '../foundation/enums/keyArea';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { PresetLoadType } from '../foundation/enums/presets';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { readDeviceBaseInfo } from '../foundation/stores/readDeviceSections';
import { activateScreen } from '../layers/actions/activateScreen';
import { selectLayers } from '../layers/actions/selectLayers';
import { useEditorStore } from '../layers/layerEditorStore';
import type { PresetForm } from '../scenes/save/presetCreateParams';
import { savePreset } from '../scenes/save/savePreset';
import { startPresets } from '../scenes/startPresets';
import { chooseScreens } from '../screens/model/chooseScreens';
import { WorkerMessageType } from '../worker/protocol';

const MINI = 'SIM29711A';

/** Starts with a small console that works the first switcher for this computer. There is no other desk. */
async function startSmall() {
  ConfigManage.getInstance().setPCUUID('here');
  onTestFinished(() => ConfigManage.getInstance().setPCUUID(''));
  const live = await startLiveDesk();
  const { service } = live;
  const small = new SimulatedDesk(service, MINI);
  const mini = () => service.state.devices[MINI] ?? expect.fail();
  const { ip, port } = mini().baseInfo;
  const answer = (name: string, body: object) =>
    service.answer({ name, query: new URLSearchParams(), headers: { ip, port: String(port) }, body });
  const bind = async () => {
    service.cause(MINI, 'bindSwitcher', { deviceSn: A });
    await answer('POST video-station/client-binding', { sn: MINI, uuid: 'here' });
    await expect.poll(() => small.readLitKeys('screens')).toEqual({ Main: 'on' });
  };
  return { ...live, small, mini, answer, bind };
}

test('a small console shows its switcher, and works it', async () => {
  const { service, toasts, small, bind } = await startSmall();
  small.connect();
  small.press('functions', 'TAKE');
  await expect.poll(() => toasts).toEqual([expect.stringContaining('not bound to any computer')]);
  await bind();
  expect(small.read().keys.screens.flatMap(({ label }) => label ?? [])).toEqual(['Main', 'Left wing', 'Confidence']);
  expect(service.state.desk.businessSnapshot).toEqual({});

  small.press('screens', 'Left wing');
  await expect.poll(() => useEditorStore.getState().screenEditSelectEdit.selectScreenslist).toEqual([MAIN, LEFT_WING]);
  small.press('screens', 'Main');
  await expect.poll(() => useEditorStore.getState().screenEditSelectEdit.selectScreenslist).toEqual([LEFT_WING]);
  await expect.poll(() => small.readLitKeys('screens')).toEqual({ 'Left wing': 'on' });

  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  await expect.poll(() => small.read().keys.layers.map(({ label }) => label)).toContain('Keynote');
  small.press('layers', 'Keynote');
  await expect.poll(() => useEditorStore.getState().selectedLayerIdData).toHaveLength(1);
  await expect.poll(() => small.readLitKeys('layers')).toEqual({ Keynote: 'on' });

  small.press('functions', 'SWAP');
  await expect.poll(() => useEditorStore.getState().enableSwap).toBe(0);
  await expect.poll(() => small.readLitKeys('functions')).toEqual({});
});

test('after a key that was dropped it shows again what is selected', async () => {
  const { service, small, bind } = await startSmall();
  await bind();
  service.cause(A, 'condition', { status: DeviceBusinessState.underUpgrade });
  await expect.poll(() => readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.underUpgrade);
  small.press('screens', 'Main');
  expect(small.readLitKeys('screens')).toEqual({});
  await expect.poll(() => small.readLitKeys('screens')).toEqual({ Main: 'on' });
});

test('a key that was pressed while the connection was lost shows afterwards again what the page has', async () => {
  const { small, bind, simulator } = await startSmall();
  await bind();
  await expect.poll(() => small.readLitKeys('functions')).toEqual({ SWAP: 'on' });
  simulator.sockets.disconnectAll();
  await expect.poll(() => serviceConnectionAtom.get().state).toBe('lost');
  small.press('functions', 'SWAP');
  expect(small.readLitKeys('functions')).toEqual({});
  await expect.poll(() => serviceConnectionAtom.get().state).toBe('connected');
  expect(useEditorStore.getState().enableSwap).toBe(1);
  await expect.poll(() => small.readLitKeys('functions')).toEqual({ SWAP: 'on' });
});

test('its T-bar and CUT switch the screens that it has selected, without the page', async () => {
  const { service, small, bind, readSent } = await startSmall();
  await bind();
  const readOnAir = () =>
    service.state.devices[A]?.layerList
      .filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PGM)
      .map(({ general }) => general.name)
      .sort();
  const before = readOnAir();
  small.moveTbar(100);
  await expect.poll(readOnAir).toContain('Keynote');
  await expect.poll(() => useEditorStore.getState().screenBlockList).toEqual([]);
  small.press('functions', 'CUT');
  await expect.poll(readOnAir).toEqual(before);
  expect([...readSent('POST vexhub/screen/cut'), ...readSent('POST vexhub/screen/tbar')]).toEqual([]);
});

test('its keys leave alone what the page has selected on another switcher', async () => {
  const { service, small, bind, readSent, toWorker, fromWorker } = await startSmall();
  await bind();
  const foreign = service.state.devices[B]?.layerList.find(
    ({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW,
  );
  const press = (...names: string[]) => {
    for (const name of names) small.press('functions', name);
  };
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  selectLayers([{ sn: B, id: foreign?.layerId ?? 0 }]);
  press('FULL', 'TOP', 'LOCK PANEL', 'LOCK PANEL');
  await expect.poll(() => fromWorker.filter(({ type }) => type === WorkerMessageType.LayerKey)).toHaveLength(2);

  const rightWing = `${B}-2`;
  await chooseScreens([rightWing]);
  await expect.poll(() => small.readLitKeys('screens')).toEqual({});
  press('FREEZE', 'MATCH PGM');
  await chooseScreens([rightWing, LEFT_WING]);
  await expect.poll(() => small.readLitKeys('screens')).toEqual({ 'Left wing': 'on' });
  press('FREEZE', 'MATCH PGM');
  await expect.poll(() => readSent('POST vexhub/screen/freeze')).toEqual([{ freeze: 1, screenGuidList: [LEFT_WING] }]);
  await expect.poll(() => readSent('POST vexhub/screen/cut')).toMatchObject([[{ screenGuid: LEFT_WING }]]);
  await expect.poll(() => useEditorStore.getState().screenBlockList).toEqual([]);
  expect([...readSent('PUT layers/window'), ...readSent('PUT layers/zorder')]).toEqual([]);
  expect(JSON.stringify(toWorker)).not.toContain(DataChangeCommandTag.lockPanelTag);
});

test('its MATCH PGM works while a device of another switcher is busy, also one that the page has entered', async () => {
  const { service, small, bind, readSent, toasts } = await startSmall();
  await bind();
  await chooseScreens([`${B}-2`, LEFT_WING]);
  await expect.poll(() => small.readLitKeys('screens')).toEqual({ 'Left wing': 'on' });
  useDeviceDataStore.setState({ selectDeviceKey: B });
  service.cause(B, 'condition', { status: DeviceBusinessState.isStandby });
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.isStandby);
  small.press('functions', 'MATCH PGM');
  await expect.poll(() => readSent('POST vexhub/screen/cut')).toMatchObject([[{ screenGuid: LEFT_WING }]]);
  expect(toasts).toEqual([]);
});

test('it saves presets by the choices that were made on the page last', async () => {
  onTestFinished(startPresets());
  const { mini, bind, service, small } = await startSmall();
  await bind();
  const form: PresetForm = {
    name: 'Encore',
    screens: [LEFT_WING],
    sourceRegion: RegionFlag.PGM,
    loadType: PresetLoadType.absolute,
    omittedLayers: [],
    effectValue: [],
    omittedParams: [],
  };
  service.faults.add({ kind: 'cutOff', endpoint: 'POST video-station/data-sync', times: 1 });
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'POST video-station/data-sync', times: 1 });
  expect(await savePreset(form, {})).toBeUndefined();
  // A preset of another switcher does not concern it.
  expect(await savePreset({ ...form, name: 'Foyer', screens: [`${B}-2`] }, {})).toBeUndefined();
  await expect
    .poll(() => mini().miniBinding?.savedPreset)
    .toMatchObject({ name: 'Encore', screens: [{ guid: LEFT_WING }] });

  currentRouteAtom.set(ROUTES.editor);
  small.press('functions', 'SAVE');
  await expect.poll(() => small.readLitKeys('functions')).toHaveProperty('SAVE');
  small.press('presets', 1);
  const readNames = () => service.state.devices[A]?.presetList.map(({ name }) => name);
  await expect.poll(readNames).toContainEqual(expect.stringMatching(/^Preset \d+$/));
  await expect.poll(() => small.readLitKeys('functions')).not.toHaveProperty('SAVE');
});

test.each([
  ['when they change', false],
  ['after a lost connection, when nobody has heard of a change', true],
])('the keys of its own habit are read again %s', async (_, isLost) => {
  const { simulator, mini, answer, bind, small } = await startSmall();
  await bind();
  if (isLost) {
    simulator.sockets.disconnectAll();
    await expect.poll(() => serviceConnectionAtom.get().state).toBe('lost');
  }
  const [config] = mini().desk?.configs ?? [];
  const habitId = mini().desk?.habits[0]?.id;
  await answer('POST vexhub/video-station/position/singleBinding', {
    configId: config?.configID,
    habitId,
    areaType: CommandCategory.screen,
    keyPosition: 5,
    originId: 'PRJ1',
    projectId: 'PRJ1',
    businessObjects: [{ id: MAIN, originId: 'PRJ1' }],
  });
  await answer('PUT vexhub/video-station/habit/active', { configId: config?.configID, habitId });
  await expect.poll(() => small.read().keys.screens[4]?.label).toBe('Main');
});

test('the keys of its own habit are read again when it has been away', async () => {
  const { service, mini, answer, bind, small } = await startSmall();
  await bind();
  service.faults.add({ kind: 'dropReports' });
  const [config] = mini().desk?.configs ?? [];
  const habitId = mini().desk?.habits[0]?.id;
  await answer('POST vexhub/video-station/position/singleBinding', {
    configId: config?.configID,
    habitId,
    areaType: CommandCategory.screen,
    keyPosition: 5,
    originId: 'PRJ1',
    projectId: 'PRJ1',
    businessObjects: [{ id: MAIN, originId: 'PRJ1' }],
  });
  for (const online of [DeviceOnlineState.offline, DeviceOnlineState.online]) {
    service.cause(MINI, 'condition', { online });
    const readOnline = () => useDeviceListStore.getState().allDeviceList.find(({ sn }) => sn === MINI)?.online;
    await expect.poll(readOnline).toBe(online);
  }
  await expect.poll(() => small.read().keys.screens[4]?.label).toBe('Main');
});
