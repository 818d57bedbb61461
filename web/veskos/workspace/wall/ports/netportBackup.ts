import { tellRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import { putScreenNetportBackup } from '../../../api/endpoints/topology';
import { isVirtualDevice } from '../../../device/project/projectMembers';
import { DeviceOnlineState, DeviceType } from '../../../foundation/enums/device';
import { LinkState } from '../../../foundation/enums/interface';
import { NetPortMode, NetportBackupMode } from '../../../foundation/enums/ports';
import { OnOff } from '../../../foundation/enums/screen';
import { logger } from '../../../foundation/logging/logger';
import { createAtom } from '../../../foundation/stores/atom';
import type { DeviceRecord } from '../../../foundation/types/device';
import type { NetPortRecord } from '../../../foundation/types/topology';
import { fetchLedScreenList } from '../../../screens/led/loadLedScreens';

export interface BackupPair {
  masterNetportId: number;
  backupNetportId: number;
}

type Port = Pick<NetPortRecord, 'netportID' | 'fiberPortId' | 'netPortMode'>;

/** Whether a port can stand by for another one, or have one that does. Fibre ports take no part. */
export const canBePaired = ({ fiberPortId, netPortMode }: Port) => !fiberPortId && netPortMode === NetPortMode.physics;

/** An odd last port stays single. */
export function buildNetportBackupPairs(ports: readonly Port[] | undefined, mode: NetportBackupMode | undefined) {
  const own = (ports ?? []).filter(canBePaired);
  const pairUp = (step: number, masters: readonly Port[]): BackupPair[] =>
    masters.flatMap(({ netportID }) => {
      const backup = own[own.findIndex((port) => port.netportID === netportID) + step];
      return backup ? [{ masterNetportId: netportID, backupNetportId: backup.netportID }] : [];
    });
  const half = Math.floor(own.length / 2);
  if (mode === NetportBackupMode.port) return half > 0 ? pairUp(half, own.slice(0, half)) : [];
  if (mode === NetportBackupMode.adjacent)
    return pairUp(
      1,
      own.filter((_, at) => at % 2 === 0),
    );
  return [];
}

/** What the ports of a device show of themselves: those of its backup step in where the own ones have failed. */
export function mergeNetportBackupList(
  backupPorts: readonly NetPortRecord[] | undefined,
  ports: readonly NetPortRecord[],
): readonly NetPortRecord[] {
  logger.info('设备备份网口列表：', backupPorts, '当前网口列表：', ports);
  if (!backupPorts?.length || ports.length === 0) return ports;
  return ports.flatMap((port) =>
    backupPorts
      .filter(({ netportID, fiberPortId }) => netportID === port.netportID && fiberPortId === port.fiberPortId)
      .map((backup) => {
        const hasFailed = port.linkState === LinkState.noLink && backup.linkState === LinkState.normalLink;
        const isReplaced = port.linkState === LinkState.normalLink && Boolean(backup.backupState);
        return hasFailed || isReplaced ? backup : port;
      }),
  );
}

/** The pairs as they were last set here. A port says that it stands by, but not for which other one. */
const setPairsAtom = createAtom<ReadonlyMap<string, readonly BackupPair[]>>('netport-backup-pairs', new Map());

export interface PortBackup {
  pairs: readonly BackupPair[];
  /** Missing for pairs that follow no rule. */
  mode?: NetportBackupMode;
}

export function readPortBackup(sn: string, ports: readonly NetPortRecord[]): PortBackup {
  const standby = ports.filter(({ backupState }) => backupState === OnOff.on).map(({ netportID }) => netportID);
  if (standby.length === 0) return { pairs: [] };
  const fits = (pairs: readonly BackupPair[]) =>
    pairs.length === standby.length && pairs.every(({ backupNetportId }) => standby.includes(backupNetportId));
  const set = setPairsAtom.get().get(sn) ?? [];
  const known = fits(set) ? new Set(set.map(nameOf)) : undefined;
  const mode = [NetportBackupMode.port, NetportBackupMode.adjacent].find((one) => {
    const pairs = buildNetportBackupPairs(ports, one);
    return fits(pairs) && (!known || pairs.every((pair) => known.has(nameOf(pair))));
  });
  return { mode, pairs: known ? set : buildNetportBackupPairs(ports, mode) };
}

const nameOf = ({ masterNetportId, backupNetportId }: BackupPair) => `${masterNetportId}-${backupNetportId}`;

/** The partner takes over the second receiving card of each cabinet. */
export interface DualCard {
  enable: OnOff;
  sn: string;
}

/** The partners as they were last chosen here, by serial number. No device tells of them. */
export const dualCardsAtom = createAtom<ReadonlyMap<string, DualCard>>('dual-cards', new Map());

interface PortBackupChange {
  /** All pairs of the device. */
  pairs?: readonly BackupPair[];
  dualCard?: DualCard;
}

/** Sends only what changes. The rest stays as the device has it, which may be the work of another console. */
export async function setPortBackup(sn: string, { pairs, dualCard }: PortBackupChange): Promise<void> {
  const reply = await putScreenNetportBackup({ sn, list: pairs && [...pairs], dualCard });
  if (!isSuccess(reply)) {
    tellRefusal(sn, reply);
    return;
  }
  if (pairs) setPairsAtom.set(new Map([...setPairsAtom.get(), [sn, pairs]]));
  if (dualCard) dualCardsAtom.set(new Map([...dualCardsAtom.get(), [sn, dualCard]]));
  await fetchLedScreenList();
}

/** A port is in one pair only. */
export const withPair = (pairs: readonly BackupPair[], pair: BackupPair): BackupPair[] => [
  ...pairs.filter(({ masterNetportId, backupNetportId }) =>
    [masterNetportId, backupNetportId].every((id) => id !== pair.masterNetportId && id !== pair.backupNetportId),
  ),
  pair,
];

type Candidate = Pick<DeviceRecord, 'sn' | 'modelId' | 'deviceBackup' | 'online' | 'type' | 'version' | 'deviceName'>;

/** It can drive cabinets, and is there. */
export const isDeviceEligible = ({ online, type }: Candidate) =>
  online !== DeviceOnlineState.offline && (type === DeviceType.control || type === DeviceType.controlMerge);

/** Both have the same firmware, or a cabinet would get two kinds of data. */
export const isBackupCompatible = (one: Candidate, other: Candidate) => one.version === other.version;

/** The devices that can become the partner of this one. */
export function findDualCardBackupCandidates<Device extends Candidate>(
  devices: readonly Device[],
  sn: string,
  current?: Device,
): Device[] {
  const primary = devices.find((device) => device.sn === sn) ?? (current?.sn === sn ? current : undefined);
  if (!primary) return [];
  return devices.filter(
    (device) =>
      isDeviceEligible(device) &&
      device.modelId === primary.modelId &&
      device.sn !== sn &&
      isBackupCompatible(device, primary) &&
      !device.deviceBackup?.master?.sn &&
      isVirtualDevice(device.sn ?? '') === isVirtualDevice(sn),
  );
}
