import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';

interface BusyDevice {
  name: string;
  ip: string;
}

/** Shows which devices are too busy for what the operator wants of them. */
export function showDeviceBusyTips(devices: readonly BusyDevice[]): void {
  if (devices.length === 0) return;
  const device = devices.map(({ name, ip }) => `${name}(${ip})`).join(formatMessage({ id: 'common-symbol' }));
  toast.warning(formatMessage({ id: 'device-uniform-busy-tips' }, { device }));
}
