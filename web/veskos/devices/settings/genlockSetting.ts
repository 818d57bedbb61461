import { postNodeGenlockOutput, putNodeGenlock } from '../../api/endpoints/nodeCards';
import { deviceSetting } from '../../device/settings/deviceSetting';
import { FRAME_RATE_SCALE } from '../../device/timing/resolutions';
import type { Description } from '../../device/utils/xml/readers';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { Genlock, GenlockInfo } from '../../foundation/types/deviceSettings';
import { askOperator } from '../../foundation/ui/askOperator';
import { listSlowerScreens } from './highestFrameRate';

interface GenlockFeatureSupport {
  internalFrame: boolean;
  genlockOut: boolean;
}

/** Gives what a device offers for its genlock. An element without a flag of its own is there to say yes. */
export function getGenlockFeatureSupport(description: Description): GenlockFeatureSupport {
  const feature = description?.feature()?.child('Features.Genlock');
  const offers = (name: string) => {
    const element = feature?.child(name);
    return element !== undefined && (element.number('Support') ?? 1) !== 0;
  };
  return { internalFrame: offers('InternalFrame'), genlockOut: offers('GenlockOut') };
}

/** Gives the beat that a device would keep, in hundredths of a hertz, or 0 when there is none. */
export function getSyncRate({ type, frame, interfaceId }: Genlock, info: GenlockInfo | undefined, sn: string): number {
  if (type === GenlockSourceKind.off) return 0;
  if (type === GenlockSourceKind.genlock) return info?.extGenlock.frame ?? 0;
  if (type !== GenlockSourceKind.interface) return frame;
  const input = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId);
  return Math.round((input?.actualThumbTiming?.frame ?? 0) * FRAME_RATE_SCALE);
}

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

/** Asks before a beat that is too fast for a screen, as it may disturb its picture. */
async function confirmRate(sn: string, genlock: Genlock): Promise<boolean> {
  const info = currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.genlockInfo);
  const rate = getSyncRate(genlock, info, sn);
  // A change of the phase alone asks nothing: it does not touch the rate, and comes step by step.
  if (info && rate === getSyncRate(info.genlock, info, sn)) return true;
  const screens = listSlowerScreens(sn, rate);
  if (screens.length === 0) return true;
  return askOperator({
    title: formatMessage({ id: 'device-info-genlock-title' }),
    question: formatMessage({ id: 'device-info-genlock-confirm-then-maxFrame' }),
    names: screens,
  });
}

/** The beat that a device keeps step with, as a setting. */
export const genlockSetting = deviceSetting(DeviceStoreKey.genlockInfo, 'genlock', {
  tag: DeviceReportTag.genlockTag,
  // A change may lead to a question, so only the last value of a gesture is sent.
  pace: 'end',
  check: confirmRate,
  send: (genlock, seq, { sn }) => putNodeGenlock({ genlock }, { sn, seq }),
});

/** Whether a device passes its beat on, as a setting. */
export const genlockOutSetting = deviceSetting(DeviceStoreKey.genlockInfo, 'genlockOut', {
  tag: DeviceReportTag.genlockTag,
  send: (enable = OnOff.off, seq, { sn }) => postNodeGenlockOutput({ enable }, { sn, seq }),
});
