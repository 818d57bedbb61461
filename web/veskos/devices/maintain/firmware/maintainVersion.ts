import { keepIfEqual } from '../../../../common/isEqual';
import { isSuccess } from '../../../api/client/serviceReply';
import type { Data } from '../../../api/contract/index';
import { getNodeFirmwareVersion, getNodeSummary } from '../../../api/endpoints/nodeSettings';
import { setMaintainDisplayPatch } from '../../../api/stores/deviceMaintain';
import { getCachedDeviceToken } from '../../../device/core/accessToken';
import { deviceManager } from '../../../device/core/DeviceManager';
import { loadSlots } from '../../../device/core/loadSlots';
import { isDeviceAcceptedForLoading } from '../../../device/project/projectMembers';
import { DEFAULT_NODE_ID } from '../../../foundation/config/pageKeys';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import { logger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../../foundation/types/device';
import type { FirmwarePartVersion } from '../../../foundation/types/deviceMaintenance';

/** The versions and the state that a device has just told. */
export interface MaintainVersionPatch
  extends Pick<DeviceRecord, 'version' | 'dataVersion' | 'status' | 'nodeId' | 'online'> {
  /** The versions of the cards. They are missing when the device has told none. */
  subcards?: readonly FirmwarePartVersion[];
}

type Summary = Partial<Data<'GET node/summary'>>;
type Device = DeviceRecord;

export const getDeviceNodeId = ({ nodeId }: Pick<Partial<Device>, 'nodeId'>) => nodeId ?? DEFAULT_NODE_ID;

/** Gives a version as it is shown, or nothing. Devices also send 0 for a version that they do not know. */
export function normalizeFirmwareVersion(version: unknown): string | undefined {
  const text = String(version ?? '').trim();
  return text === '' || text === '0' ? undefined : text;
}

/**
 * Whether a device has to be asked by itself, because the device manager does not load it: it is not in the open
 * project.
 */
export const needsVersionBypass = ({ sn }: Pick<Device, 'sn'>) => !isDeviceAcceptedForLoading(sn);

const pending = new Map<string, Promise<boolean>>(); // @owner request

/** Reads a device's versions anew. With `waitInFlight`, all who ask during a reading by itself share its outcome. */
export function refreshMaintainVersionShared(
  device: Device,
  { waitInFlight = false }: { waitInFlight?: boolean } = {},
): Promise<boolean> {
  const { sn } = device;
  if (!waitInFlight || !sn || !needsVersionBypass(device)) return refreshMaintainVersion(device);
  const running = pending.get(sn);
  if (running) return running;
  const refresh = refreshMaintainVersion(device).finally(() => pending.delete(sn));
  pending.set(sn, refresh);
  return refresh;
}

/**
 * Reads the versions of a device. True when that has worked, or when at least what the device list reports was written
 * back.
 */
async function refreshMaintainVersion(device: Device): Promise<boolean> {
  const { sn, ip } = device;
  if (!sn || !ip) {
    logger.warn('[refreshMaintainVersion] 缺少 sn/ip，跳过版本刷新', { sn, ip });
    return false;
  }
  if (!needsVersionBypass(device)) {
    await deviceManager.refreshDeviceBusinessData(sn);
    return true;
  }
  if (!getCachedDeviceToken(sn)) {
    logger.warn('[refreshMaintainVersion] 跨工程旁路缺少 token，跳过', { sn });
    return false;
  }

  const nodeId = getDeviceNodeId(device);
  // The slots are only held for these two: the device manager takes some for its own loads.
  const [reply, parts] = await Promise.all([
    loadSlots.use(() => getNodeSummary({ nodeId }, { sn })),
    loadSlots.use(() => fetchFirmwareParts(device)),
  ]);
  const summary = isSuccess(reply) && reply.data ? reply.data : undefined;
  if (!summary) {
    const [code, reportedVersion] = [reply.code, device.version];
    logger.warn('[refreshMaintainVersion] GET node/summary 失败，回退上报版本', { sn, code, reportedVersion });
  }
  // The device may have been listed with another version while this waited.
  const patch = buildVersionPatch(readDeviceBaseInfo(sn) ?? device, nodeId, summary, parts);
  if (!patch) {
    logger.warn('[refreshMaintainVersion] summary 无版本可写回', { sn });
    return false;
  }
  const source = parts ? 'node/summary+firmware/version' : 'node/summary';
  writeBackBypassVersion(sn, patch, summary ? source : 'device-list-fallback');
  return true;
}

/** Reads the versions of a device's cards, as far as it tells them. */
export async function fetchFirmwareParts(device: Device): Promise<FirmwarePartVersion[] | undefined> {
  const { sn } = device;
  const reply = await getNodeFirmwareVersion({ nodeId: getDeviceNodeId(device) }, { sn });
  if (!isSuccess(reply)) {
    logger.warn('[refreshMaintainVersion] GET node/firmware/version 失败', { sn, code: reply.code });
    return undefined;
  }
  const parts = (reply.data?.nodeVersion?.parts ?? []).flatMap(({ slotId, modelId, version, section }) => {
    const found =
      normalizeFirmwareVersion(version) ??
      normalizeFirmwareVersion(section?.find((one) => Boolean(one.version))?.version);
    return found && slotId !== undefined && modelId !== undefined ? { slotId, modelId, version: found } : [];
  });
  if (parts.length > 0) return parts;
  logger.warn('[refreshMaintainVersion] node/firmware/version 无子卡版本', { sn });
  return undefined;
}

/**
 * Builds the patch. What the device says of itself comes before what the device list reports. Without any version there
 * is no patch.
 */
export function buildVersionPatch(
  device: Pick<Device, 'version' | 'dataVersion' | 'status'>,
  nodeId: number,
  summary: Summary = {},
  parts?: readonly FirmwarePartVersion[],
): MaintainVersionPatch | undefined {
  const version = normalizeFirmwareVersion(summary.version) ?? normalizeFirmwareVersion(device.version);
  if (!version) return undefined;
  return {
    version,
    dataVersion: normalizeFirmwareVersion(summary.database?.version) ?? device.dataVersion,
    status: summary.status ?? device.status,
    nodeId: summary.nodeId ?? nodeId,
    online: DeviceOnlineState.online,
    ...(parts?.length && { subcards: parts }),
  };
}

/**
 * Writes the versions into the stores. The device's state is left alone: devices report it, and this answer may be
 * older than the last report.
 */
export function applyMaintainVersionPatch(sn: string, patch: MaintainVersionPatch): void {
  const { version, dataVersion, nodeId, subcards } = patch;
  deviceManager.changeDeviceSection(
    sn,
    DeviceStoreKey.baseInfo,
    (old) => old && keepIfEqual(old, { ...old, version, dataVersion, nodeId }),
  );
  // Only the cards are copied here. A second copy of the base information would cover what is reported later.
  if (subcards) setMaintainDisplayPatch(sn, { subcards });
}

function writeBackBypassVersion(sn: string, patch: MaintainVersionPatch, source: string): void {
  applyMaintainVersionPatch(sn, patch);
  const { version, status, nodeId, subcards = [] } = patch;
  const subcardVersioned = subcards.filter((card) => card.version).length;
  const found = { sn, source, version, status, nodeId, subcardCount: subcards.length, subcardVersioned };
  logger.info('[refreshMaintainVersion] 跨工程旁路已写回维护页版本', found);
}
