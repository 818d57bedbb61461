import type { DeviceOnlineState } from '../enums/device';

interface PairedDevice {
  online?: DeviceOnlineState | boolean;
  backupInfo?: { isMaster?: boolean };
}

/** Gives the style class of a device in the device group list that belongs to a backup pair. */
export function getBackupDeviceItemClass(device: PairedDevice | undefined) {
  if (!device?.online) return '';
  return device.backupInfo?.isMaster ? 'group-device-item-backup-main' : 'group-device-item-backup-backup';
}
