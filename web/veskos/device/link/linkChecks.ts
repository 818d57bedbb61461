// Devices can share their inputs only while they fit together. These checks say whether they do, and what is in the
// way.
import { SfpModuleKind, SubcardOnlineState } from '../../foundation/enums/cards';
import { BoardModelId, DeviceOnlineState, ModelId } from '../../foundation/enums/device';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import type { DeviceLinkInfo, DeviceRecord } from '../../foundation/types/device';
import { readSfpModuleKind } from '../cards/sfpModuleKind';
import { countSignalInterfaces } from '../connectors/linkStates';
import { formatDeviceVersion } from './linkGroups';

export type LinkMember = Pick<
  DeviceRecord,
  'sn' | 'deviceName' | 'version' | 'modelId' | 'online' | 'subcards' | 'linkInfo'
>;

type Members = readonly LinkMember[];

export const boardIdToLinkCardType = (boardId: number): SfpModuleKind =>
  boardId in SfpModuleKind ? boardId : SfpModuleKind.fallback;

const CXP_KINDS = [SfpModuleKind.solderedCXP, SfpModuleKind.pluggableCXP];

const areCompatible = (a: SfpModuleKind, b: SfpModuleKind) =>
  a === b || (CXP_KINDS.includes(a) && CXP_KINDS.includes(b));

const hasLinkCard = ({ modelId, subcards }: LinkMember) =>
  modelId !== ModelId.Fyrn3 ||
  subcards.find((card) => card.modelId === BoardModelId._31106)?.online === SubcardOnlineState.online;

const listSns = ({ groupInfo }: DeviceLinkInfo) => groupInfo.groupDevices.map(({ sn }) => sn);

/** Whether two records of a group say the same. The order of the members does not matter. */
function isSameLinkInfo(a: DeviceLinkInfo | undefined, b: DeviceLinkInfo | undefined): boolean {
  if (!a || !b || a.linkId !== b.linkId || a.mode !== b.mode) return false;
  const [first, second] = [listSns(a), listSns(b)];
  return (
    first.length === second.length &&
    first.every((sn) => second.includes(sn)) &&
    second.every((sn) => first.includes(sn))
  );
}

/** Finds a member that has no record of the group, is not in its own record, or has another one than the first. */
const findStranger = (members: Members) =>
  members.find(({ linkInfo }) => !linkInfo) ??
  members.find(({ linkInfo, sn }) => !linkInfo || !listSns(linkInfo).includes(sn)) ??
  members.find(({ linkInfo }) => !isSameLinkInfo(linkInfo, members[0]?.linkInfo));

function findDifference(members: Members): MessageId | undefined {
  const differ = (values: readonly unknown[]) => new Set(values).size > 1;
  if (members.some(({ online }) => online !== DeviceOnlineState.online)) return 'link-device-offline';
  if (differ(members.flatMap(({ version }) => formatDeviceVersion(version) || []))) {
    return 'link-device-version-mismatch';
  }
  const kinds = members.map((member) => boardIdToLinkCardType(readSfpModuleKind(member)));
  const doCardsFit = kinds.every((one) => kinds.every((other) => areCompatible(one, other)));
  if (!doCardsFit || !members.every(hasLinkCard)) return 'link-device-board-mismatch';
  return differ(members.map(({ modelId }) => modelId)) ? 'link-device-model-mismatch' : undefined;
}

/**
 * Says the first thing that keeps devices from sharing their inputs. Those that are not in a group yet have no records
 * of it to compare.
 */
export function findLinkObstacle(members: Members, formatMessage: FormatMessage, isGrouped = true): string | undefined {
  const stranger = isGrouped ? findStranger(members) : undefined;
  if (stranger || members.length < 2) {
    const deviceName = (members.length > 1 && (stranger?.deviceName || stranger?.sn)) || '';
    return formatMessage({ id: 'link-device-linkinfo-mismatch' }, { deviceName });
  }
  const id = findDifference(members);
  return id && formatMessage({ id });
}

export { countSignalInterfaces as countInterfacesWithSignal };
