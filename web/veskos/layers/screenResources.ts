import { keepIfEqual } from '../../common/isEqual';
import { nameCardsWithSerial } from '../device/cards/cardNames';
import { deviceManager } from '../device/core/DeviceManager';
import { keepSame } from '../device/reports/listChanges';
import { RegionFlag } from '../foundation/enums/deviceData';
import { eachAfterBatch } from '../foundation/stores/changeBatch';
import { DeviceStoreKey as Key } from '../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../foundation/types/device';
import type { ScreenResources } from '../foundation/types/layer';
import { stopAll } from '../foundation/utils/stopAll';
import { hasAssessPlugin } from './assess/assessDeviceLayers';
import { CAPACITY_MODE_INVALID } from './assess/context/screenResourceDisplay';
import { LayerAssessRuntime } from './assess/LayerAssessRuntime';
import { ResourceAssessPlugin } from './assess/plugin/ResourceAssessPlugin';
import type { NamedRegionResources, ScreenResourceGroup } from './editorTypes';
import { LayerEditorStore } from './layerEditorStore';

/**
 * One device's share of a screen: the layer places that the device has there, and how many are in use. The guid is that
 * of the screen.
 */
type Share = [guid: string, device: ScreenResourceGroup['deviceList'][number]];

/**
 * How long after a change of the layers the figures of a plug-in are counted anew, so that this is not done at each
 * step of a drag.
 */
const RECOUNT_MS = 100;

/**
 * Keeps `screenResourceModel` in step with the devices. The figures are those of a device's assessment plug-in, or else
 * those that the device reports. Gives the function that ends it.
 */
export function followScreenResources(): () => void {
  const sharesBySn = new Map<string, readonly Share[]>();
  const recounts = new Map<string, ReturnType<typeof setTimeout>>();
  /** The newest count of each device. The answer to an older one comes too late. */
  const counts = new Map<string, symbol>();

  function recountSoon(sn: string): void {
    if (recounts.has(sn) || !hasAssessPlugin(sn)) return;
    recounts.set(
      sn,
      setTimeout(() => {
        recounts.delete(sn);
        void update(sn);
      }, RECOUNT_MS),
    );
  }

  async function update(sn: string): Promise<void> {
    const count = Symbol(sn);
    counts.set(sn, count);
    const screens = deviceManager.getDeviceStoreByKey(sn, Key.screenResources) ?? [];
    const reported = toShares(sn, screens, deviceManager.getDeviceStoreByKey(sn, Key.baseInfo));
    if (!hasAssessPlugin(sn)) return write(sn, reported);
    const counted = await Promise.all(reported.map(countByPlugin));
    if (counts.get(sn) === count) write(sn, counted);
  }

  function write(sn: string, now: readonly Share[]): void {
    const old = sharesBySn.get(sn) ?? [];
    const shares = keepIfEqual(old, now);
    if (shares === old) return;
    sharesBySn.set(sn, shares);
    // A plug-in that starts later counts from then on.
    ResourceAssessPlugin.registerDeviceCallback(sn, () => recountSoon(sn));
    const all = [...sharesBySn.keys()].sort().flatMap((each) => sharesBySn.get(each) ?? []);
    LayerEditorStore.setState(({ screenResourceModel }) => ({
      screenResourceModel: groupScreenResourceLayers(screenResourceModel, all),
    }));
  }

  const updateLater = eachAfterBatch((sn: string) => void update(sn));
  return stopAll(
    deviceManager.watchSection(Key.screenResources, updateLater),
    deviceManager.watchSection(Key.baseInfo, updateLater),
    deviceManager.watchSection(Key.layerList, recountSoon),
    () => {
      recounts.forEach(clearTimeout);
      counts.clear();
      ResourceAssessPlugin.unregisterDeviceCallback([...sharesBySn.keys()]);
    },
  );
}

async function countByPlugin([guid, reported]: Share): Promise<Share> {
  const { sn, deviceName, resourceList } = reported;
  const { pgm, pvw } = await LayerAssessRuntime.getInstance().getScreenResourceDisplayData({
    ...{ sn, guid, deviceName },
    fallbackScreenResourceData: { guid, deviceList: [toScreenResourceInfo(reported)] },
  });
  const cardsOf = (data: typeof pgm) => data?.deviceRes.flatMap(({ subCardsData }) => subCardsData) ?? [];
  const counted = { [RegionFlag.PGM]: cardsOf(pgm), [RegionFlag.PVW]: cardsOf(pvw) };
  const countRegion = (region: NamedRegionResources): NamedRegionResources => {
    const subcards = region.sceneType in counted ? counted[region.sceneType as keyof typeof counted] : [];
    return subcards.length > 0 ? { ...region, subcards } : region;
  };
  const screens = resourceList.map((screen) => ({ ...screen, resources: screen.resources.map(countRegion) }));
  return [guid, { ...reported, resourceList: screens }];
}

/** Completes the figures of a device, as devices do not report all that a plug-in counts. */
const toScreenResourceInfo = ({ sn, deviceName, resourceList }: Share[1]) => ({
  ...{ sn, deviceName },
  resourceList: resourceList.map(({ screenId, resources }) => ({
    screenId,
    resources: resources.map(({ sceneType, subcards }) => ({
      sceneType,
      subcards: subcards.map((card) => ({ mainTotalCount: 0, capacityMode: CAPACITY_MODE_INVALID, ...card })),
    })),
  })),
});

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
