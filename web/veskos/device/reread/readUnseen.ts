import { DeviceOnlineState } from '../../foundation/enums/device';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { isUnseen } from './missedReports';
import { rereadWithin } from './rereadSection';

/** How long to wait for a device whose reports were missed. A slow one must not hold up the show. */
const LONGEST_WAIT_MS = 2000;

/** Reads a section of those of these devices whose reports were missed, all side by side. Gives nothing without any. */
export function readUnseen(snList: readonly string[], key: DeviceStoreKey): Promise<unknown> | undefined {
  const unseen = snList.filter(
    (sn) => isUnseen(sn, key) && readDeviceBaseInfo(sn)?.online !== DeviceOnlineState.offline,
  );
  return unseen.length > 0 ? Promise.all(unseen.map((sn) => rereadWithin(LONGEST_WAIT_MS, sn, key))) : undefined;
}
