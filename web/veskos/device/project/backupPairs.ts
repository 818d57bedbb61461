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

/** Whether a device says that it and another are a backup pair. A master without a backup is in none. */
export function isPairedWith({ sn, deviceBackup }: Device, otherSn: string): boolean {
  const masterSn = deviceBackup?.master?.sn;
  const slaveSn = deviceBackup?.slave?.[0]?.sn;
  return sn !== otherSn && Boolean(masterSn && slaveSn) && [masterSn, slaveSn].includes(otherSn);
}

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
