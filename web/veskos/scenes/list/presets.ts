import { isEqual } from '../../../common/isEqual';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { flattenData } from '../../device/lists/flattenData';
import { isOrphan } from '../../device/presets/orphanShares';
import {
  type AggregatedPreset,
  aggregatePresets,
  listUniquePresetsBySerial,
  type SceneInfo,
} from '../../device/presets/presetList';
import { replaceAll } from '../../device/reports/listChanges';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';

/** The presets of the open project. It follows the devices' sections, and an unchanged preset keeps its identity. */
export const presetsAtom = createAtom<readonly AggregatedPreset[]>('presets', []); // @owner stores

/** The devices from which the presets were last listed. @owner stores */
let devices: readonly { sn: string; ip: string }[] = [];

export const findPreset = (serial: number | undefined) => presetsAtom.get().find((one) => one.serial === serial);

type Shares = Pick<AggregatedPreset, 'sceneInfoList'>;

/** Whether both are the same preset. Another one may have got the serial of a deleted one. */
export const isSamePreset = (one: Shares | undefined, other: Shares | undefined): boolean =>
  one?.sceneInfoList.some(({ guid }) => other?.sceneInfoList.some((share) => share.guid === guid)) ?? false;

export const getPresetListCache = (sn: string) => deviceManager.getDeviceStoreByKey(sn, Key.presetList) ?? [];

export const getLayerInPresetCache = (sn: string) => deviceManager.getDeviceStoreByKey(sn, Key.layerInPreset) ?? [];

export const findShare = (sn: string, serial: number) => getPresetListCache(sn).find((one) => one.serial === serial);

/** Keeps the list of presets in step with the devices. Gives the function that ends it. */
export function followPresets(): () => void {
  refreshPresets();
  const followDevices = () => {
    if (!isEqual(devices, listDevices())) refreshPresets();
  };
  return stopAll(
    () => presetsAtom.set([]),
    watchFields(useDeviceListStore, ['deviceList'], followDevices),
    deviceManager.watchSection(Key.presetList, refreshPresets),
    deviceManager.watchSection(Key.layerInPreset, refreshPresets),
  );
}

const listDevices = () => useDeviceListStore.getState().deviceList.map(({ sn, ip }) => ({ sn, ip }));

function refreshPresets(): void {
  devices = listDevices();
  const groups = devices.map(({ sn }) => ({ sn, data: listShares(sn) }));
  const names = new Map(listUniquePresetsBySerial(groups, devices).map(({ serial, name }) => [serial, name]));
  const presets = aggregatePresets(flattenData(groups));
  const named = presets.map((preset) => ({ ...preset, name: names.get(preset.serial) ?? preset.name }));
  presetsAtom.set(replaceAll(presetsAtom.get(), 'serial', named));
}

function listShares(sn: string): SceneInfo[] {
  const details = new Map(getLayerInPresetCache(sn).map((detail) => [detail.guid, detail]));
  const shares = getPresetListCache(sn).filter((share) => !isOrphan(sn, share));
  return shares.map((share) => ({ ...share, sn, detail: details.get(share.guid) }));
}
