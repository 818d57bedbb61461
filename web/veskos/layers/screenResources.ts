import { isEqual, keepIfEqual } from '../../common/isEqual';
import { nameCardsWithSerial } from '../device/cards/cardNames';
import { deviceManager } from '../device/core/DeviceManager';
import { keepSame } from '../device/reports/listChanges';
import { readAgain } from '../device/reports/readReport';
import { eachAfterBatch } from '../foundation/stores/changeBatch';
import { DeviceStoreKey as Key } from '../foundation/stores/deviceStoreKey';
import { readDeviceScreenList, readDeviceXml } from '../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../foundation/types/device';
import type { ScreenResources } from '../foundation/types/layer';
import { stopAll } from '../foundation/utils/stopAll';
import { hasAssessPlugin } from './assess/assessDeviceLayers';
import { readSlotResource } from './assess/context/askPlugin';
import { readRegionUsage } from './assess/context/cardUsage';
import { readCardName } from './assess/context/deviceFacts';
import { startedPlugins } from './assess/plugin/ResourceAssessPlugin';
import type { NamedRegionResources, ScreenResourceGroup } from './editorTypes';
import { useEditorStore } from './layerEditorStore';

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
  const screenIdsBySn = new Map<string, readonly number[]>();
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
    const usage = await readSlotResource(sn);
    const counted = reported.map((share) => countByPlugin(usage, share));
    if (counts.get(sn) === count) write(sn, counted);
  }

  function write(sn: string, now: readonly Share[]): void {
    const old = sharesBySn.get(sn) ?? [];
    const shares = keepIfEqual(old, now);
    if (shares === old) return;
    sharesBySn.set(sn, shares);
    const all = [...sharesBySn.keys()].sort().flatMap((each) => sharesBySn.get(each) ?? []);
    useEditorStore.setState(({ screenResourceModel }) => ({
      screenResourceModel: groupScreenResourceLayers(screenResourceModel, all),
    }));
  }

  /** Reads the figures when a device has other screens than before. It does not report those of a new one. */
  function readWithScreens(sn: string): void {
    const ids = readDeviceScreenList(sn).map(({ screenId }) => screenId);
    const before = screenIdsBySn.get(sn);
    screenIdsBySn.set(sn, ids);
    if (before && !isEqual(ids, before)) readAgain(sn, Key.screenResources);
  }

  const updateLater = eachAfterBatch((sn: string) => void update(sn));
  return stopAll(
    deviceManager.watchSection(Key.screenList, eachAfterBatch(readWithScreens)),
    deviceManager.watchSection(Key.screenResources, updateLater),
    deviceManager.watchSection(Key.baseInfo, updateLater),
    deviceManager.watchSection(Key.layerList, recountSoon),
    startedPlugins.on('ready', recountSoon),
    () => {
      recounts.forEach(clearTimeout);
      counts.clear();
    },
  );
}

/** Puts what a plug-in has counted in place of the reported figures, as far as it has. */
function countByPlugin(usage: unknown, [guid, reported]: Share): Share {
  const { sn, resourceList } = reported;
  const countRegion = (region: NamedRegionResources) => readRegionUsage(usage, { sn, guid }, region);
  const screens = resourceList.map((screen) => ({ ...screen, resources: screen.resources.map(countRegion) }));
  return [guid, { ...reported, resourceList: screens }];
}

function toShares(sn: string, screens: readonly ScreenResources[], device: DeviceRecord | undefined): Share[] {
  if (screens.length === 0) return [];
  const slotNames = new Map(
    nameCardsWithSerial(device?.subcards ?? [], readDeviceXml(sn)).map(({ slotId, name }) => [slotId, name]),
  );
  return screens.map(({ screenGuid, screenId, resources: regions }) => {
    const resources = regions.map((region) => ({
      ...region,
      subcards: region.subcards.map((card) => ({
        ...card,
        slotName: slotNames.get(card.slotId) || readCardName(sn, card.slotId),
      })),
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
