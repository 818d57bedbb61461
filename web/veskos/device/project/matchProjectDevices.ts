import { isSuccess } from '../../api/client/serviceReply';
import { getNodeFirmwareVersion } from '../../api/endpoints/nodeSettings';
import { ProjectFileContent } from '../../foundation/enums/projectFiles';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { SubcardRecord } from '../../foundation/types/device';
import type { FirmwarePart } from '../../foundation/types/deviceMaintenance';

interface KnownDevice {
  sn: string;
  deviceName: string;
  ip: string;
}

type Card = Pick<SubcardRecord, 'slotId' | 'modelId'>;

/** A device in a project file. */
export interface ProjectFileDevice extends KnownDevice {
  modelId?: number;
  port?: number;
  nodeId?: number | string;
  protocol?: string;
  /** What the file has of the device, as numbers of `ProjectFileContent`. */
  fileType?: readonly number[];
  deviceParam?: number;
  resourceFile?: number;
  /** The device that the operator has chosen before. */
  matchDevice?: Partial<KnownDevice>;
  subcards?: readonly Card[];
  virtualDeviceSubcards?: readonly Card[];
}

/**
 * Proposes for each device of a project file the online device that takes over its data. No device is proposed twice:
 * the second import would overwrite the first.
 */
export function matchProjectDevices<Online extends KnownDevice>(
  projectDevices: readonly ProjectFileDevice[],
  onlineDevices: readonly Online[],
  isCompatible: (device: ProjectFileDevice, online: Online) => boolean,
) {
  const findBySn = (sn: string | undefined) => onlineDevices.find((online) => sn && online.sn === sn);
  const findCertain = ({ matchDevice, sn }: ProjectFileDevice) => findBySn(matchDevice?.sn) ?? findBySn(sn);
  const taken = new Set(projectDevices.map(findCertain));

  function findLikely(device: ProjectFileDevice): Online | undefined {
    const { deviceName, ip } = device;
    const free = onlineDevices.filter((online) => !taken.has(online));
    const candidates = [
      free.filter((online) => online.deviceName === deviceName && online.ip === ip),
      free.filter((online) => online.deviceName === deviceName),
      free.filter((online) => online.ip === ip),
    ].find((found) => found.length > 0);
    return candidates?.find((online) => isCompatible(device, online));
  }

  return projectDevices.map((device) => {
    const own = findBySn(device.sn);
    const certain = findBySn(device.matchDevice?.sn) ?? (own && isCompatible(device, own) ? own : undefined);
    const matchDevice = certain ?? (own ? undefined : findLikely(device));
    taken.add(matchDevice);
    const has = (type: ProjectFileContent) => (device.fileType?.includes(type) ? 1 : undefined);
    return {
      ...device,
      rowSpan: 1,
      deviceParam: device.deviceParam ?? has(ProjectFileContent.deviceParam),
      resourceFile: device.resourceFile ?? has(ProjectFileContent.resourceFile),
      matchDevice,
    };
  });
}

/** Whether the project knows every card of the online device, each in its slot. */
export function isSubcardSetMatched(
  { subcards = [], virtualDeviceSubcards = [] }: Pick<ProjectFileDevice, 'subcards' | 'virtualDeviceSubcards'>,
  { nodeVersion: { parts } }: { nodeVersion: { parts: readonly Pick<FirmwarePart, 'slotId' | 'modelId'>[] } },
  isVirtual: boolean,
): boolean {
  const cards = isVirtual ? virtualDeviceSubcards : subcards;
  return parts.every((part) => cards.some((card) => card.slotId === part.slotId && card.modelId === part.modelId));
}

export async function fetchOnlineDeviceVersion(device: ProjectFileDevice, token: string, ip: string) {
  const { sn, modelId, port = '', protocol = '' } = device;
  const nodeId = Number(device.nodeId);
  const reply = await getNodeFirmwareVersion({ nodeId }, { ip, port, protocol, token });
  const versionInfo = isSuccess(reply) ? reply.data : undefined;
  logger.info('[project import] version of the online device', {
    sn,
    ip,
    nodeId,
    modelId,
    code: reply.code,
    versionInfo,
  });
  return versionInfo;
}

/** Lets the operator choose a project file and hands what the shell has read to `importProject`. */
export async function chooseProjectFile(importProject: (answer: unknown) => Promise<void> | void): Promise<void> {
  const { desktopBridge } = window;
  if (!desktopBridge) throw new Error('Only the desktop shell can choose a project file.');
  const answer = await desktopBridge.projectImport({
    title: formatMessage({ id: 'project-select-file-title' }),
    buttonLabel: formatMessage({ id: 'common-action-confirm' }),
    filters: [{ name: '', extensions: ['vprj'] }],
  });
  await importProject(answer);
}
