import type { Tone } from '../../../../kit/controls/smallControls';
import { OnOff } from '../../../foundation/enums/screen';
import { GenlockSourceKind } from '../../../foundation/enums/synchronisation';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceState } from '../../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';

const WHOLE_DEVICE_KINDS = ['system', 'systemAndScreen'];

/**
 * Sums up the genlock of a device. Gives null for a device that locks screen by screen only, and until the device has
 * told both its setting and its state.
 */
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

/** Describes whether a device is locked. One that runs free has nothing to lock to. */
export function describeGenlockStatus(type: GenlockSourceKind, status: number): { tone: Tone; textId: MessageId } {
  if (type === GenlockSourceKind.off) return { tone: 'quiet', textId: 'device-info-genlock-status_close' };
  return status === OnOff.off
    ? { tone: 'error', textId: 'device-info-genlock-status_fail' }
    : { tone: 'good', textId: 'device-info-genlock-status_success' };
}
