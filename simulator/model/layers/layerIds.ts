import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';

const SCREEN_STEP = 0x10000;
const PVW_BIT = 0x8000;

/**
 * Where the numbers of cut layers begin. OSD layers and backgrounds are numbered apart too, which leaves no gaps among
 * the operator's layers.
 */
export const CUT_NUMBER_OFFSET = 0x4000;
export const OSD_NUMBER = 0x7ffe;
export const BACKGROUND_NUMBER = 0x7fff;

/** The id of a layer. The number counts from 0 in the screen and region, and is the `id` of `layerIdObj`. */
export const composeLayerId = (screenId: number, region: RegionFlag, number: number) =>
  screenId * SCREEN_STEP + (region === RegionFlag.PVW ? PVW_BIT : 0) + number;

export const getLayerNumber = (layerId: number) => layerId % PVW_BIT;

export function findFreeNumber(taken: readonly number[], first: number): number {
  let free = first;
  while (taken.includes(free)) free += 1;
  return free;
}
