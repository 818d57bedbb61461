// Devices that drive one screen together are cascaded: each takes its timing from the one before it, and tells only
// which one that is. The rest is worked out here from the records of all devices.
import { SignalState } from '../../foundation/enums/interface';
import { PtpStatus } from '../../foundation/enums/synchronisation';
import { logger } from '../../foundation/logging/logger';
import type { DeviceLinkStatus } from '../../foundation/types/deviceSettings';

export interface DeviceUniformStatus extends DeviceLinkStatus {
  /** The addresses of the devices that take their timing from this one. */
  nextDeviceIps: string[];
  /** The signal of the link output. There is one while a device that takes its timing from here is locked. */
  linkOutStatus: SignalState;
}

export interface LinkedDevice {
  sn?: string;
  ip?: string;
  /** Whether the device is online. One that does not say so counts as online. */
  online?: boolean | number;
}

const isOnline = ({ online = true }: LinkedDevice) => Number(online) === 1;

/** Finds how a device is cascaded. One that is not cascaded may leave out everything. */
export function findLinkStatus(sn: string, links: readonly DeviceLinkStatus[]): DeviceLinkStatus {
  const { ptpStatus = PtpStatus.closed, previousDeviceIps = [] } = links.findLast((link) => link.sn === sn) ?? {};
  return { sn, ptpStatus, previousDeviceIps };
}

/** Works out the cascade. A device that is offline or not listed neither feeds another one nor is fed. */
export function computeLinkRelations<Status extends DeviceLinkStatus>(
  statuses: readonly Status[],
  devices: readonly LinkedDevice[],
): (Status & DeviceUniformStatus)[] {
  const { bySn, byIp } = indexDevices(devices);
  const relations = statuses.map((status) => ({
    ...status,
    nextDeviceIps: [] as string[],
    linkOutStatus: SignalState.noSignal,
  }));
  const relationOf = (device: LinkedDevice | undefined) =>
    device?.sn && isOnline(device) ? relations.find(({ sn }) => sn === device.sn) : undefined;

  for (const { sn, previousDeviceIps } of relations) {
    const own = bySn.get(sn);
    if (!own?.ip || !isOnline(own)) continue;
    for (const ip of previousDeviceIps) {
      const previous = relationOf(byIp.get(ip));
      if (previous && !previous.nextDeviceIps.includes(own.ip)) previous.nextDeviceIps.push(own.ip);
    }
  }
  for (const relation of relations) {
    const isFollowed = relation.nextDeviceIps.some((ip) => relationOf(byIp.get(ip))?.ptpStatus === PtpStatus.locked);
    if (isFollowed) relation.linkOutStatus = SignalState.haveSignal;
  }
  return relations;
}

function indexDevices(devices: readonly LinkedDevice[]) {
  const bySn = new Map<string, LinkedDevice>();
  const byIp = new Map<string, LinkedDevice>();
  for (const device of devices) {
    if (device.sn) bySn.set(device.sn, device);
    if (device.ip) byIp.set(device.ip, device);
  }
  return { bySn, byIp };
}

/** Finds where the reported cascade and the list of devices do not fit together. */
export function checkLinkRelations(relations: readonly DeviceUniformStatus[], devices: readonly LinkedDevice[]) {
  const { bySn, byIp } = indexDevices(devices);
  const errors: string[] = [];
  const warnings: string[] = [];
  for (const { sn, previousDeviceIps, nextDeviceIps } of relations) {
    const ownIp = bySn.get(sn)?.ip;
    for (const ip of previousDeviceIps) {
      if (!byIp.has(ip)) errors.push(`设备 ${sn} 的前级设备 IP ${ip} 在设备列表中不存在`);
    }
    for (const ip of nextDeviceIps) {
      if (!byIp.has(ip)) warnings.push(`设备 ${sn} 的下级设备 IP ${ip} 在设备列表中不存在`);
      const next = relations.find((other) => bySn.get(other.sn)?.ip === ip);
      if (ownIp && next && !next.previousDeviceIps.includes(ownIp)) {
        warnings.push(`设备连接关系不一致: ${sn} -> ${next.sn}`);
      }
    }
  }
  return { isValid: errors.length === 0, errors, warnings };
}

export function logLinkRelations(relations: readonly DeviceUniformStatus[], changedSn?: string): void {
  logger.info(`设备连接关系更新完成，设备数量: ${relations.length}`);
  const changed = relations.find(({ sn }) => sn === changedSn);
  if (changed) {
    const { sn, ptpStatus, linkOutStatus, nextDeviceIps } = changed;
    const next = JSON.stringify(nextDeviceIps);
    logger.info(`变化设备 ${sn}: ptpStatus=${ptpStatus}, linkOutStatus=${linkOutStatus}, nextDeviceIps=${next}`);
  }
  for (const { sn, linkOutStatus, nextDeviceIps, previousDeviceIps } of relations) {
    if (nextDeviceIps.length === 0 && linkOutStatus !== SignalState.haveSignal) continue;
    const [next, previous] = [nextDeviceIps, previousDeviceIps].map((ips) => JSON.stringify(ips));
    logger.info(`设备 ${sn}: linkOutStatus=${linkOutStatus}, nextDeviceIps=${next}, previousDeviceIps=${previous}`);
  }
}
