/*
 * Reduces the nested resource lists of screens, from device over resource entry and scene down to
 * card, to flat lists and totals. One function picks the cards of one scene for each device, the
 * other counts across screens and all their scenes. Absent lists count as empty in both.
 */
import type { ConnectorCapacity, RegionFlag } from '../../foundation/enums/deviceData';
import { colon } from '../../foundation/messages/colon';

interface CardPlaces {
  slotId: number;
  slotName: string;
  totalCount: number;
  usedCount: number;
  mainUsedCount?: number;
  capacityMode?: ConnectorCapacity;
}

/** The layer places of one screen on its devices. */
export interface ResourcesOfScreen {
  guid?: string;
  deviceList?: readonly {
    sn: string;
    deviceName: string;
    resourceList?: readonly { resources?: readonly { sceneType: RegionFlag; subcards: readonly CardPlaces[] }[] }[];
  }[];
}

/**
 * Gives the cards that carry the preview or the programme of a screen, for each device. The label sums up those of the
 * first device.
 */
export function getSceneSubcardResources(data: ResourcesOfScreen | undefined, sceneType: RegionFlag | undefined) {
  // Only undefined means that no scene is chosen, so a flag with the value 0 is still looked up.
  if (!data || sceneType === undefined) return undefined;
  // The sort works on the new array that `flatMap` and `filter` have made, so the lists in `data`
  // keep their order.
  const deviceRes = (data.deviceList ?? []).map(({ sn, deviceName, resourceList = [] }) => ({
    sn,
    deviceName,
    subCardsData: resourceList
      .flatMap(({ resources = [] }) => resources)
      .filter((scene) => scene.sceneType === sceneType)
      .flatMap(({ subcards }) => subcards)
      .sort((a, b) => a.slotId - b.slotId)
      .map(({ slotName: name, ...counts }) => ({ name, ...counts })),
  }));
  const first = deviceRes[0]?.subCardsData ?? [];
  return {
    deviceRes,
    label: first.map(({ name, usedCount, totalCount }) => `${name}${colon()}${usedCount}/${totalCount}`).join(', '),
  };
}

export function countScreenResources(screens: readonly (ResourcesOfScreen | undefined)[] = []) {
  const known = screens.filter((screen) => screen !== undefined);
  const devices = known.flatMap(({ deviceList = [] }) => deviceList);
  const scenes = devices.flatMap(({ resourceList = [] }) => resourceList).flatMap(({ resources = [] }) => resources);
  // A card that appears in two scenes adds two to `subcardCount`, and a device listed by two
  // screens counts twice.
  return {
    screenCount: known.length,
    guids: known.map(({ guid }) => guid),
    deviceCount: devices.length,
    subcardCount: scenes.reduce((count, { subcards }) => count + subcards.length, 0),
  };
}
