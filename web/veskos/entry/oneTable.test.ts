import { expect, test, vi } from 'vitest';
import { Seeded, startLivePresets } from '../../../tests/support/livePresets';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { findSwitcherObstacle } from '../../orlanmini/tabs/sources/switcher/obstacles';
import { useDeviceDataStore } from '../api/stores/deviceData';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { findObstacle, type Work } from '../device/capabilities/obstacles';
import { getDeviceCaptureFlags } from '../device/echo/captureFlags';
import { storeDeviceRecord } from '../device/project/findDevices';
import { findRowObstacle } from '../devices/maintain/equipment/maintainRows';
import { FuncCommandCode } from '../foundation/enums/commands';
import { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { LayerSourceType } from '../foundation/enums/source';
import { readDeviceBaseInfo } from '../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../foundation/types/device';
import { planDrop as planSourceDrop } from '../layers/drop/planDrop';
import { useEditorStore } from '../layers/layerEditorStore';
import { findLayerObstacle, findSceneObstacle } from '../layers/lookups/editLock';
import { findPreset } from '../scenes/list/presets';
import { findLoadObstacle } from '../scenes/load/loadObstacles';
import { findHoldObstacle, findSettingObstacle, findSwitchObstacle } from '../scenes/switching/switchObstacles';
import { findScreens } from '../scenes/switching/switchTargets';
import { listScreenChoices } from '../screens/lifecycle/memberChoices';
import { findDeleteObstacle } from '../screens/lifecycle/screenObstacles';
import { listShares } from '../screens/model/memberShares';
import { findEditObstacle } from '../screens/mosaic/findEditObstacle';
import { screenAudioSection } from '../screens/settings/screenAudio';
import { readScreen, useScreenStore } from '../screens/stores/screenStore';
import type { BizDataModel } from '../worker/businessModel';
import { passKeyGate } from '../worker/keyGate';

vi.mock('../foundation/logging/logger');

const { PVW } = RegionFlag;
const WALL = 'SIM25116A';
const STATES = Object.values(DeviceBusinessState).filter((state) => typeof state === 'number');

const screen = (guid: string) => readScreen(guid) ?? expect.unreachable();
const record = (sn: string) => readDeviceBaseInfo(sn) ?? expect.unreachable();
const row = (guid: string) =>
  useScreenStore.getState().screenList.find(({ id }) => id === guid) ?? expect.unreachable();
const film = () => findPreset(Seeded.film)?.sceneInfoList ?? expect.unreachable();
const layerOf = (sn: string) =>
  useEditorStore
    .getState()
    .layerList.find((layer) => layer.sn === sn && layer.layerIdObj.sceneType === PVW && layer.general.name) ??
  expect.unreachable();

/** Whether the gate of the desk refuses a key. */
function isKeyRefused(command: number): boolean {
  const model = {
    currentRoute: '/editor',
    deviceList: useDeviceListStore.getState().deviceList,
    getBlockState: (sn: string) => record(sn),
    getEditorModel: () => ({}),
    getMiniBindingConfigMap: () => new Map(),
    getOrlanminiDeviceList: () => [],
    getDevice: () => useDeviceDataStore.getState().deviceDataModel,
    postToPage: () => {},
  } as unknown as BizDataModel;
  return !passKeyGate(model, { tag: 0, key: { command } as never }, () => {});
}

/** What is offered, with the kind of work that it is, the devices that it changes, and what stands in its way. */
const OFFERS: readonly [string, Work, readonly string[], () => unknown][] = [
  ['CUT', 'switch', [A, B], () => findSwitchObstacle('cut', findScreens([MAIN]))],
  ['CUT on one device', 'switch', [A], () => findSwitchObstacle('cut', findScreens([LEFT_WING]))],
  ['TAKE', 'switch', [A, B], () => findSwitchObstacle('take', findScreens([MAIN]))],
  ['MATCH', 'switch', [A, B], () => findSwitchObstacle('match', findScreens([MAIN]))],
  ['SWAP', 'switch', [A, B], () => findSettingObstacle(findScreens([MAIN]))],
  ['a preset', 'switch', [A, B], () => findLoadObstacle(film(), PVW)],
  ['the CUT key', 'switch', [A, B, WALL], () => isKeyRefused(FuncCommandCode.cut)],
  ['the BLACK key', 'rescue', [A, B, WALL], () => isKeyRefused(FuncCommandCode.screenFTB)],
  ['BLACK', 'rescue', [A, B], () => findHoldObstacle(findScreens([MAIN]))],
  [
    'mute',
    'rescue',
    [A, B],
    () => {
      const { findObstacle: find, listMeant } = screenAudioSection.setting;
      return listMeant?.(listShares(screen(MAIN))).find(find);
    },
  ],
  ['a preview', 'edit', [A, B], () => findSceneObstacle({ guid: MAIN, sceneType: PVW })],
  ['a layer', 'edit', [A], () => findLayerObstacle(layerOf(A))],
  ['a layer of the other device', 'edit', [B], () => findLayerObstacle(layerOf(B))],
  [
    'a drop',
    'edit',
    [A],
    () => {
      const source = { sn: A, sourceId: 1, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 };
      return planSourceDrop(source, { guid: LEFT_WING, sceneType: PVW, point: { x: 9, y: 9 } }).refusal;
    },
  ],
  ['a source at a small desk', 'edit', [A], () => findSwitcherObstacle(record(A))],
  ['outputs', 'layout', [A, B], () => findEditObstacle(screen(MAIN))],
  ['a deletion', 'layout', [A, B], () => findDeleteObstacle(row(MAIN))],
  [
    'a group of screens',
    'layout',
    [A],
    () => listScreenChoices({ id: '' } as never).find(({ key }) => key === LEFT_WING)?.obstacle,
  ],
  ['an upgrade', 'upkeep', [A], () => findRowObstacle(record(A) as never)],
  ['a still', 'upkeep', [B], () => getDeviceCaptureFlags().get(B)?.captureDisabled],
];

test('whatever state a device is in, all that is offered follows the one table, and only for what it changes', async () => {
  await startLivePresets();
  const findWrong = (state: string) =>
    OFFERS.flatMap(([name, work, snList, find]) => {
      const isForbidden = findObstacle(work, snList.map(record)) !== undefined;
      return Boolean(find()) === isForbidden ? [] : `${state}: ${name} is ${isForbidden ? 'offered' : 'refused'}`;
    });
  expect(findWrong('all free')).toEqual([]);

  const wrong: string[] = [];
  for (const snList of [[A], [B], [WALL], [A, B]]) {
    const free = snList.map(record);
    // The device clicked last is never a reason.
    useDeviceDataStore.setState({ selectDeviceKey: snList[0], deviceDataModel: free[0] });
    const conditions: Partial<DeviceRecord>[] = [
      { online: DeviceOnlineState.offline },
      ...STATES.map((status) => ({ status })),
      ...STATES.map((status) => ({ status: DeviceBusinessState.isBusy, subStatus: [status] })),
    ];
    for (const condition of conditions) {
      for (const device of free) storeDeviceRecord({ ...device, ...condition });
      wrong.push(...findWrong(`${snList} ${JSON.stringify(condition)}`));
    }
    for (const device of free) storeDeviceRecord(device);
  }
  expect(wrong).toEqual([]);
});
