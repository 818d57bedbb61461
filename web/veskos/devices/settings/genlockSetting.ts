import { postNodeGenlockOutput, putNodeGenlock } from '../../api/endpoints/nodeCards';
import { deviceSetting } from '../../device/settings/deviceSetting';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { Genlock } from '../../foundation/types/deviceSettings';
import { confirmSyncRate } from '../../screens/led/syncRate';

/**
 * Gives the genlock after a change. The rate stays as it was unless it is changed itself, and is always one of those
 * that there are.
 */
export function changeGenlock(genlock: Genlock, change: Partial<Genlock>, rates: readonly number[]): Genlock {
  const [first, last] = [rates[0], rates.at(-1)];
  const isRate = Boolean(change.frame) && first !== undefined && last !== undefined;
  const frame = isRate ? Math.min(Math.max(change.frame ?? 0, first), last) : genlock.frame;
  return { ...genlock, ...change, frame };
}

/** The beat that a device keeps step with, as a setting. */
export const genlockSetting = deviceSetting(DeviceStoreKey.genlockInfo, 'genlock', {
  tag: DeviceReportTag.genlockTag,
  // A change may lead to a question, so only the last value of a gesture is sent.
  pace: 'end',
  check: (sn, genlock) => confirmSyncRate([{ sn, genlock }]),
  send: (genlock, device) => putNodeGenlock({ genlock }, device),
});

/** Whether a device passes its beat on, as a setting. */
export const genlockOutSetting = deviceSetting(DeviceStoreKey.genlockInfo, 'genlockOut', {
  tag: DeviceReportTag.genlockTag,
  send: (enable = OnOff.off, device) => postNodeGenlockOutput({ enable }, device),
});
