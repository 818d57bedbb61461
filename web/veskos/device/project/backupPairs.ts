import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';

/** The part of a device's record that is about its backup. */
type Device = Pick<DeviceRecord, 'sn' | 'deviceBackup'>;

/** Lists the other devices of the pair that a device belongs to, the master first. */
export function getBackupPartnerSns(sn: string, baseList: readonly Device[]): string[] {
  const { master, slave = [] } = baseList.find((device) => device.sn === sn)?.deviceBackup ?? {};
  return [master, ...slave].flatMap((partner) => (partner?.sn && partner.sn !== sn ? partner.sn : []));
}

/** Gives the master of a device's pair. The text is empty for the master itself, and for a device without a backup. */
export function getBackupPartnerSn({ deviceBackup }: Pick<Device, 'deviceBackup'>, sn: string): string {
  const master = deviceBackup?.master?.sn ?? '';
  return master === sn ? (deviceBackup?.slave?.[0]?.sn ?? '') : master;
}

/** Gives the master and the slave that a device tells of, or an empty text for the one that it does not name. */
const readPair = (device: Pick<Device, 'deviceBackup'> | undefined): [masterSn: string, slaveSn: string] => [
  device?.deviceBackup?.master?.sn ?? '',
  device?.deviceBackup?.slave?.[0]?.sn ?? '',
];

/** Whether a device says that it and another are a backup pair. A master without a backup is in none. */
export function isPairedWith(device: Device, otherSn: string): boolean {
  const pair = readPair(device);
  return device.sn !== otherSn && pair.every(Boolean) && pair.includes(otherSn);
}

/** Lists the devices of the pair that a device belongs to, the master first. One without a backup is alone. */
export function getBackupPairSns(sn: string): string[] {
  const pair = readPair(readDeviceBaseInfo(sn));
  return pair.some(Boolean) ? pair : [sn];
}

/** Whether any of these devices belongs to a backup pair that has both its devices. */
export const hasBackupPair = (snList: readonly string[] = []): boolean =>
  snList.some((sn) => readPair(readDeviceBaseInfo(sn)).every(Boolean));

interface ClaimedPair {
  projectDeviceList: readonly Device[];
  /** The device of the two that claims the pair. */
  device: Pick<Device, 'sn'>;
  masterSn: string;
  slaveSn: string;
}

/** Whether the other device of a pair says the same. One outside the project is not asked. */
export function isBackupPairConsistent({ projectDeviceList, device, masterSn, slaveSn }: ClaimedPair): boolean {
  const partnerSn = device.sn === masterSn ? slaveSn : masterSn;
  const partner = projectDeviceList.find(({ sn }) => sn === partnerSn);
  if (!partner) return true;
  const { master, slave = [] } = partner.deviceBackup ?? {};
  return master?.sn === masterSn && slave.some(({ sn }) => sn === slaveSn);
}
