import { keepIfEqual } from '../../common/isEqual';
import { nameCardsWithSerial } from '../device/cards/cardNames';
import { deviceManager } from '../device/core/DeviceManager';
import { keepSame } from '../device/reports/listChanges';
import { eachAfterBatch } from '../foundation/stores/changeBatch';
import { DeviceStoreKey as Key } from '../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../foundation/types/device';
import type { ScreenResources } from '../foundation/types/layer';
import { stopAll } from '../foundation/utils/stopAll';
import type { ScreenResourceGroup } from './editorTypes';
import { LayerEditorStore } from './layerEditorStore';

/**
 * One device's share of a screen: the layer places that the device has there, and how many are in use. The guid is that
 * of the screen.
 */
type Share = [guid: string, device: ScreenResourceGroup['deviceList'][number]];

/** Keeps `screenResourceModel` in step with the devices. Gives the function that ends it. */
export function followScreenResources(): () => void {
  const sharesBySn = new Map<string, readonly Share[]>();

  function update(sn: string): void {
    const old = sharesBySn.get(sn) ?? [];
    const screens = deviceManager.getDeviceStoreByKey(sn, Key.screenResources) ?? [];
    const shares = keepIfEqual(old, toShares(sn, screens, deviceManager.getDeviceStoreByKey(sn, Key.baseInfo)));
    if (shares === old) return;
    sharesBySn.set(sn, shares);
    const all = [...sharesBySn.keys()].sort().flatMap((each) => sharesBySn.get(each) ?? []);
    LayerEditorStore.setState(({ screenResourceModel }) => ({
      screenResourceModel: groupScreenResourceLayers(screenResourceModel, all),
    }));
  }

  const updateLater = eachAfterBatch(update);
  return stopAll(
    deviceManager.watchSection(Key.screenResources, updateLater),
    deviceManager.watchSection(Key.baseInfo, updateLater),
  );
}

function toShares(sn: string, screens: readonly ScreenResources[], device: DeviceRecord | undefined): Share[] {
  if (screens.length === 0) return [];
  const slotNames = new Map(nameCardsWithSerial(device?.subcards ?? []).map(({ slotId, name }) => [slotId, name]));
  return screens.map(({ screenGuid, screenId, resources: regions }) => {
    const resources = regions.map((region) => ({
      ...region,
      subcards: region.subcards.map((card) => ({ ...card, slotName: slotNames.get(card.slotId) ?? '' })),
    }));
    return [screenGuid, { sn, deviceName: device?.deviceName || '--', resourceList: [{ screenId, resources }] }];
  });
}

/** Groups the shares by their screens. If a device has two entries for one screen, the first counts. */
function groupScreenResourceLayers(
  old: readonly ScreenResourceGroup[],
  shares: readonly Share[],
): ScreenResourceGroup[] {
  const groups = new Map<string, ScreenResourceGroup['deviceList']>();
  for (const [guid, device] of shares) {
    const devices = groups.get(guid) ?? [];
    if (!devices.some(({ sn }) => sn === device.sn)) groups.set(guid, [...devices, device]);
  }
  const known = new Map(old.map((group) => [group.guid, group]));
  return [...groups].map(([guid, deviceList]) => {
    const group = known.get(guid);
    return group && keepSame(group.deviceList, deviceList) === group.deviceList ? group : { guid, deviceList };
  });
}
