import type { DeviceState } from '../../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';

const WHOLE_DEVICE_KINDS = ['system', 'systemAndScreen'];

/** Null for a device that locks screen by screen only, and until the device has told both its setting and its state. */
export function getGenlockSummary({ xml, genlockInfo, genlockStatusInfo }: DeviceState) {
  const feature = xml?.feature()?.child('Features.Genlock');
  if (!feature?.supports() || !WHOLE_DEVICE_KINDS.includes(feature.text('SupportType') ?? '')) return null;
  const genlock = genlockInfo?.genlock;
  const genlockStatus = genlockStatusInfo?.genlockStatus;
  return genlock && genlockStatus !== undefined ? { genlock, genlockStatus } : null;
}

export const useGenlockSummary = (sn: string | undefined) =>
  getGenlockSummary({
    xml: useDeviceSection(sn, DeviceStoreKey.xml),
    genlockInfo: useDeviceSection(sn, DeviceStoreKey.genlockInfo),
    genlockStatusInfo: useDeviceSection(sn, DeviceStoreKey.genlockStatusInfo),
  });
