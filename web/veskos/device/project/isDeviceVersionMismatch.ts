import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { compareVersion, VersionOrder } from '../../foundation/utils/compareVersion';
import { isVirtualDevice } from './projectMembers';

/**
 * Says whether a device and this console are too far apart to work together: the device's service is older than the
 * console accepts, or the console is older than the device accepts. A page that the device itself serves fits it. The
 * answer is nothing for a device that says nothing of its versions.
 */
export function isDeviceVersionMismatch(sn: string): boolean | undefined {
  const { runtime, minServerVersion, version } = ConfigManage.getCfg() ?? {};
  if (runtime === 'web') return false;
  const matching = readDeviceBaseInfo(sn)?.versionMatching;
  if (!matching || isVirtualDevice(sn)) return undefined;
  return [
    compareVersion(matching.serverVersion, minServerVersion),
    compareVersion(version, matching.minMatchingVersion),
  ].includes(VersionOrder.less);
}
