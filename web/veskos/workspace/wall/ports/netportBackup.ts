import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { changeInTurn } from '../../../api/changes/changeOrTell';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { type ChangeReply, cancelledReply, type Failure } from '../../../api/client/serviceReply';
import { putScreenNetportBackup } from '../../../api/endpoints/topology';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { ownedBy } from '../../../api/stores/owners';
import { lasting } from '../../../api/stores/terms';
import { isVirtualDevice } from '../../../device/project/projectMembers';
import { DeviceOnlineState, DeviceType } from '../../../foundation/enums/device';
import { LinkState } from '../../../foundation/enums/interface';
import { NetPortMode, NetportBackupMode } from '../../../foundation/enums/ports';
import { OnOff } from '../../../foundation/enums/screen';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage } from '../../../foundation/messages/lookup';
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

/** Pairs the ports of a device. An odd last port stays single. */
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

/** Gives the ports of a device as they are shown: those of its backup stand in where the own ones have failed. */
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

/**
 * The pairs that were last set here, and after a lost answer also those before them: the device has either. A port says
 * that it stands by, but not for which other one.
 */
const setPairsAtom = ownedBy(
  'device',
  createAtom<ReadonlyMap<string, readonly (readonly BackupPair[])[]>>('netport-backup-pairs', new Map()),
);

export interface PortBackup {
  pairs: readonly BackupPair[];
  /** The rule by which the ports are paired. Pairs that follow none have no mode. */
  mode?: NetportBackupMode;
}

export function readPortBackup(sn: string, ports: readonly NetPortRecord[]): PortBackup {
  const standby = ports.filter(({ backupState }) => backupState === OnOff.on).map(({ netportID }) => netportID);
  if (standby.length === 0) return { pairs: [] };
  const fits = (pairs: readonly BackupPair[]) =>
    pairs.length === standby.length && pairs.every(({ backupNetportId }) => standby.includes(backupNetportId));
  const [set, ...others] = setPairsAtom.get().get(sn)?.filter(fits) ?? [];
  if (others.length > 0) return { pairs: [] };
  const known = set && new Set(set.map(nameOf));
  const mode = [NetportBackupMode.port, NetportBackupMode.adjacent].find((one) => {
    const pairs = buildNetportBackupPairs(ports, one);
    return fits(pairs) && (!known || pairs.every((pair) => known.has(nameOf(pair))));
  });
  return { mode, pairs: set ?? buildNetportBackupPairs(ports, mode) };
}

const nameOf = ({ masterNetportId, backupNetportId }: BackupPair) => `${masterNetportId}-${backupNetportId}`;

/** The device that takes over the second receiving card of each cabinet. */
export interface DualCard {
  enable: OnOff;
  sn: string;
}

/** The partners as they were last chosen here, by serial number. No device tells of them. */
export const dualCardsAtom = ownedBy('device', createAtom<ReadonlyMap<string, DualCard>>('dual-cards', new Map()));

interface PortBackupChange {
  /** All pairs of the device. */
  pairs?: readonly BackupPair[];
  dualCard?: DualCard;
}

/**
 * Changes the backup of ports or of the device. Only what changes is sent: the rest stays as the device has it, which
 * may be the work of another console.
 */
export const setPortBackup = (sn: string, change: PortBackupChange): Promise<void> =>
  sendPortBackup(sn, async () => change);

/**
 * Sends what `find` gives when a request leaves, also at a repetition. Without a change nothing is sent, and a failure to
 * find it counts as that of the change.
 */
async function sendPortBackup(sn: string, find: () => Promise<PortBackupChange | Failure | undefined>): Promise<void> {
  let sent: PortBackupChange = {};
  const isSame = lasting(sn);
  const failure = await changeInTurn(sn, async (): Promise<ChangeReply> => {
    const change = await find();
    if (!change || !isSame()) return cancelledReply();
    if ('code' in change) return change;
    sent = change;
    return putScreenNetportBackup({ sn, list: change.pairs && [...change.pairs], dualCard: change.dualCard });
  });
  if (failure) tellRefusal(sn, failure);
  if (!isSame() || (failure && !failure.isInDoubt)) return;
  const { pairs, dualCard } = sent;
  if (pairs) {
    const before = setPairsAtom.get().get(sn) ?? [];
    // Where nothing is known of the pairs before, the new ones would seem to be the only ones possible.
    const either = before.length > 0 ? [...before.filter((one) => !isEqual(one, pairs)), pairs] : [];
    setPairsAtom.set(new Map([...setPairsAtom.get(), [sn, failure ? either : [pairs]]]));
  }
  if (dualCard && !failure) dualCardsAtom.set(new Map([...dualCardsAtom.get(), [sn, dualCard]]));
  await fetchLedScreenList();
}

/**
 * Has a port stand by for another one, beside the pairs that there are. The device takes all pairs together, so they are
 * read first: the report of another console's change does not name them. Where they are unknown nothing is sent, as ports
 * would lose their backup unnoticed.
 */
export const pairPorts = (sn: string, pair: BackupPair): Promise<void> =>
  sendPortBackup(sn, async () => {
    const failure = await fetchLedScreenList();
    if (failure) return failure;
    const ports = useLedScreenStore.getState().ledScreenList.find((share) => share.sn === sn)?.netPortList ?? [];
    const { pairs } = readPortBackup(sn, ports);
    if (pairs.length > 0 || ports.every(({ backupState }) => backupState !== OnOff.on)) {
      return { pairs: withPair(pairs, pair) };
    }
    toast.warning(formatMessage({ id: 'wall-backup-unknown' }));
    return undefined;
  });

/** Adds a pair. A port is in one pair only, so the pairs that it was in go. */
export const withPair = (pairs: readonly BackupPair[], pair: BackupPair): BackupPair[] => [
  ...pairs.filter(({ masterNetportId, backupNetportId }) =>
    [masterNetportId, backupNetportId].every((id) => id !== pair.masterNetportId && id !== pair.backupNetportId),
  ),
  pair,
];

type Candidate = Pick<DeviceRecord, 'sn' | 'modelId' | 'deviceBackup' | 'online' | 'type' | 'version' | 'deviceName'>;

/** Whether a device can drive cabinets, and is there. */
export const isDeviceEligible = ({ online, type }: Candidate) =>
  online !== DeviceOnlineState.offline && (type === DeviceType.control || type === DeviceType.controlMerge);

/** Whether two devices have the same firmware. Without that, a cabinet would get two kinds of data. */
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
