import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/**
 * Whether a wall is locked, as seen from one of its devices or from all that are there. Another device that has gone
 * cannot be unlocked, and must not keep the operator from the rest of the wall.
 */
export function isWallLocked({ deviceList }: Pick<ScreenRecord, 'deviceList'>, sn?: string): boolean {
  const isThere = (owner: string) => owner === sn || readDeviceBaseInfo(owner)?.online !== DeviceOnlineState.offline;
  return deviceList.some(({ sn: owner, screenInfo }) => screenInfo.lock === OnOff.on && isThere(owner));
}

/** Finds the wall that has a canvas of a device, by the guid of its screen. */
export const findWallGuid = (sn: string, canvasID: number): string | undefined =>
  useLedScreenStore
    .getState()
    .ledScreenList.find((share) => share.sn === sn && share.canvasInfoList.some((one) => one.canvasID === canvasID))
    ?.guid;

/** Says why nothing can be changed on a device's part of a wall now. */
export function findWallObstacle(wall: Pick<ScreenRecord, 'deviceList'>, sn: string): string | undefined {
  const obstacleId = findDeviceObstacle('setting', sn) ?? (isWallLocked(wall, sn) ? 'wall-locked' : undefined);
  return obstacleId && formatMessage({ id: obstacleId });
}
