import { Link2 } from 'lucide-react';
import { useOriginSn } from '../../device/connectors/useOriginSignal';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** The device into which a shared input is plugged, behind a connector's number that this device has too. */
export function OriginDevice({ record }: { record: InterfaceRecord }) {
  const sn = useOriginSn(record);
  const name = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.deviceName);
  if (!sn) return null;
  return (
    <>
      {' · '}
      <Link2 className="linked-mark" size={12} aria-hidden /> {name || sn}
    </>
  );
}
