// Questions about the canvases and cabinets of LED screens.

import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { deviceManager } from '../../device/core/DeviceManager';
import { getCanvasRect } from '../../device/geometry/outputGeometry';
import { changeNamed, dropWhere } from '../../device/reports/listChanges';
import { mergeReported, type Patch } from '../../device/reports/mergeReported';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CanvasInfo, LedScreenShare } from '../../foundation/types/topology';

type Shares = readonly Pick<LedScreenShare, 'guid' | 'sn' | 'canvasInfoList'>[];
type CanvasUpdate = Pick<CanvasInfo, 'canvasID'> & Patch<Pick<CanvasInfo, 'canvasSize' | 'canvasPosition'>>;

export const getFirstCanvasRect = ([first]: readonly CanvasInfo[] = []): Rectangle =>
  first ? getCanvasRect(first) : { x: 0, y: 0, width: 0, height: 0 };

export function getLedScreenCanvasOrigin(shares: Shares, guid: string): Point {
  const { x, y } = getFirstCanvasRect(shares.find((share) => share.guid === guid)?.canvasInfoList);
  return { x, y };
}

/** The slot of the sending card that carries the screen on this device, or -1. */
export const getLedScreenSlotId = (shares: Shares, guid: string, sn: string) =>
  shares.find((share) => share.guid === guid && share.sn === sn)?.canvasInfoList.at(-1)?.slotID ?? -1;

/** Whether any of these screens has cabinets. Without guids it asks about all screens. */
export const hasScreenCabinets = (shares: Shares, guids: readonly string[] = []) =>
  shares.some((share) => (guids.length === 0 || guids.includes(share.guid)) && listKnownCabinets(share).length > 0);

/** Whether any of these cabinets is on one of the screens. An empty list counts as a yes. */
export function screensHoldCabinets(shares: Shares, cabinetIds: readonly number[]): boolean {
  const wanted = new Set(cabinetIds);
  return wanted.size === 0 || shares.some((share) => listKnownCabinets(share).some((id) => wanted.has(id)));
}

/** Gives the same list when nothing differs. */
export const mergeCanvasGeometry = (
  canvases: readonly CanvasInfo[],
  updates: readonly CanvasUpdate[],
  excludedIds: readonly number[] = [],
) =>
  changeNamed(
    dropWhere(canvases, ({ canvasID }) => excludedIds.includes(canvasID)),
    'canvasID',
    updates,
    (canvas, { canvasSize, canvasPosition }) => mergeReported(canvas, { canvasSize, canvasPosition }),
  );

/** Lists the cabinets of a share that its device still has. A place can outlast its cabinet. */
function listKnownCabinets({ sn, canvasInfoList }: Shares[number]): number[] {
  const cabinets = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.cabinetList) ?? [];
  const known = new Set('bcpList' in cabinets ? [] : cabinets.map(({ cabinetID }) => cabinetID));
  return canvasInfoList
    .flatMap(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID))
    .filter((id) => known.has(id));
}
