import type { DeviceOnlineState } from '../enums/device';

interface PairedDevice {
  online?: DeviceOnlineState | boolean;
  backupInfo?: { isMaster?: boolean };
}

/** The style class of a device of a backup pair in the device group list. */
export function getBackupDeviceItemClass(device: PairedDevice | undefined) {
  if (!device?.online) return '';
  return device.backupInfo?.isMaster ? 'group-device-item-backup-main' : 'group-device-item-backup-backup';
}
