import { isEqual } from '../../../common/isEqual';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useDeviceMaintainStore } from '../../api/stores/deviceMaintain';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { keepSame } from '../../device/reports/listChanges';
import { type ListedDevice, settleListSelection } from '../../device/screenRules/screenList';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { hasOutputDeviceModeMismatch } from '../../device/screenRules/screenRecords';
import { DeviceOccupant } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import type { DeviceRecord } from '../../foundation/types/device';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { stopAll } from '../../foundation/utils/stopAll';
import { type ScreenFields, useScreenStore } from '../stores/screenStore';
import { deriveScreenLists, deriveScreensOfDevice, type ScreenLists, type ScreenSources } from './deriveScreenLists';

type Shares = readonly DeviceScreenInfo[];

/** The project's devices and their shares, as the lists were last made of them. @owner stores */
let devices: readonly ListedDevice[] = [];
let sharesBySn = new Map<string, Shares>(); // @owner stores
let heldBack = 0;

/** Keeps the screen store's lists in step with what they are made of. Gives the function that ends it. */
export function followScreens(): () => void {
  refreshAllScreens();
  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.screenList, onShares),
    deviceManager.watchSection(DeviceStoreKey.deviceOccupyStatus, refreshDevice),
    deviceManager.watchSection(DeviceStoreKey.xml, refreshDevice),
    watchFields(useDeviceListStore, ['deviceList'], onDeviceList),
    watchFields(useDeviceMaintainStore, ['upgradeProgress', 'inspectSn', 'inspectProgress'], onProgress),
    watchFields(useLedScreenStore, ['ledScreenList'], refreshAllScreens),
    watchFields(useScreenStore, ['reportedSuperScreens', 'emptyScreens', 'mosaicDrafts'], refreshAllScreens),
    watchFields(useScreenStore, ['selectedId', 'selectedDevice'], () => publish({})),
  );
}

/** Makes several changes, after which the lists are derived once. So nobody sees them half changed. */
export function changeScreensAtOnce(change: () => void): void {
  heldBack++;
  try {
    change();
  } finally {
    heldBack--;
    refreshAllScreens();
  }
}

function onShares(sn: string, shares: Shares = []): void {
  const old = sharesBySn.get(sn);
  if (!old) return;
  sharesBySn.set(sn, shares);
  if (isEqual(old.map(placeOf), shares.map(placeOf))) refreshDevice(sn);
  else refreshAllScreens();
}

/** The fields that decide where a screen stands in the lists. */
const placeOf = ({ guid, type, screenIdObj, createTime, snList }: DeviceScreenInfo) => [
  guid,
  screenIdObj?.type ?? type,
  createTime,
  snList,
];

function onDeviceList(): void {
  const { deviceList } = useDeviceListStore.getState();
  const [changed, ...more] = deviceList.filter((data, at) => data !== devices[at]?.data);
  const isOneInPlace =
    deviceList.length === devices.length && more.length === 0 && changed !== undefined && sharesBySn.has(changed.sn);
  if (isOneInPlace) refreshDevice(changed.sn);
  else refreshAllScreens();
}

function onProgress(): void {
  for (const { sn, progress } of devices) if (progress !== readProgress(sn)) refreshDevice(sn);
}

function toListedDevice(data: DeviceRecord): ListedDevice {
  const { sn } = data;
  const occupant = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.deviceOccupyStatus)?.status;
  const isHeld = occupant === DeviceOccupant.XServer;
  return { sn, data, description: readDeviceXml(sn), isHeld, progress: readProgress(sn) };
}

function readProgress(sn: string): number {
  const { upgradeProgress, inspectSn, inspectProgress } = useDeviceMaintainStore.getState();
  return upgradeProgress[sn]?.rate || (inspectSn === sn ? inspectProgress : 0);
}

function refreshAllScreens(): void {
  if (heldBack > 0) return;
  devices = useDeviceListStore.getState().deviceList.map(toListedDevice);
  sharesBySn = new Map(devices.map(({ sn }) => [sn, readDeviceScreenList(sn)]));
  publish(deriveScreenLists(readSources()));
}

function refreshDevice(sn: string): void {
  const data = useDeviceListStore.getState().deviceList.find((device) => device.sn === sn);
  if (heldBack > 0 || !data) return;
  devices = devices.map((device) => (device.sn === sn ? toListedDevice(data) : device));
  publish(deriveScreensOfDevice(sn, readSources()));
}

const readSources = (): ScreenSources => ({
  state: useScreenStore.getState(),
  devices,
  ledScreenList: useLedScreenStore.getState().ledScreenList,
});

function publish(lists: Partial<ScreenLists>): void {
  const state = useScreenStore.getState();
  writeChangedFields(useScreenStore, {
    ...lists,
    ...describeSelectedScreen(state, lists.allScreen ?? state.allScreen),
  });
}

function describeSelectedScreen(state: ScreenFields, screens: readonly ScreenRecord[]): Partial<ScreenFields> {
  const { selectedId, selectedDevice } = settleListSelection(screens, state);
  const currentScreen = findScreenByGuid(selectedId, screens);
  const sn = selectedDevice[0] ?? currentScreen?.snList[0];
  const outputList = currentScreen?.mosaic.outputs ?? [];
  return {
    selectedId,
    selectedDevice: keepSame(state.selectedDevice, selectedDevice),
    currentScreen,
    versionMatch: hasOutputDeviceModeMismatch({ sn, outputList }, devices),
  };
}
