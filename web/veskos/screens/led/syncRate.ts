// The frame rate that a beat gives to the screens of a device.

import { askOperator } from '../../api/changes/askOperator';
import { FRAME_RATE_SCALE } from '../../device/timing/resolutions';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { Genlock, GenlockInfo } from '../../foundation/types/deviceSettings';
import { listSlowerScreens } from './highestFrameRate';

/** Gives the beat that a device would keep, in hundredths of a hertz, or 0 when there is none. */
export function getSyncRate({ type, frame, interfaceId }: Genlock, info: GenlockInfo | undefined, sn: string): number {
  if (type === GenlockSourceKind.off) return 0;
  if (type === GenlockSourceKind.genlock) return info?.extGenlock.frame ?? 0;
  if (type !== GenlockSourceKind.interface) return frame;
  const input = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId);
  return Math.round((input?.actualThumbTiming?.frame ?? 0) * FRAME_RATE_SCALE);
}

/** Asks before a beat that is too fast for a screen of these devices, as it may disturb its picture. */
export async function confirmSyncRate(wishes: readonly OnDevice<{ genlock: Genlock }>[]): Promise<boolean> {
  const screens = wishes.flatMap(({ sn, genlock }) => {
    const info = currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.genlockInfo);
    const rate = getSyncRate(genlock, info, sn);
    // A change of the phase alone asks nothing: it does not touch the rate, and comes step by step.
    return info && rate === getSyncRate(info.genlock, info, sn) ? [] : listSlowerScreens(sn, rate);
  });
  if (screens.length === 0) return true;
  return askOperator({
    title: formatMessage({ id: 'device-info-genlock-title' }),
    question: formatMessage({ id: 'device-info-genlock-confirm-then-maxFrame' }),
    names: [...new Set(screens)],
  });
}
