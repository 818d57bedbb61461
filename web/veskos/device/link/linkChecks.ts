// Devices can share their inputs only while they fit together. These checks say whether they do, and what is in the
// way.
import { SfpModuleKind, SubcardOnlineState } from '../../foundation/enums/cards';
import { BoardModelId, DeviceOnlineState, ModelId } from '../../foundation/enums/device';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { DeviceLinkInfo, DeviceRecord } from '../../foundation/types/device';
import { readSfpModuleKind } from '../cards/sfpModuleKind';
import { countSignalInterfaces } from '../connectors/linkStates';
import { isSameStringMultiset } from '../lists/listComparison';
import { formatDeviceVersion } from './linkGroups';

export type LinkMember = Pick<
  DeviceRecord,
  'sn' | 'deviceName' | 'version' | 'modelId' | 'online' | 'subcards' | 'linkInfo'
>;

type Members = readonly LinkMember[];

export const boardIdToLinkCardType = (boardId: number): SfpModuleKind =>
  boardId in SfpModuleKind ? boardId : SfpModuleKind.fallback;

/** How well the devices of a group fit together. */
export interface LinkConsistencyResult {
  isVersionConsistent: boolean;
  isModelIdConsistent: boolean;
  isBoardIdConsistent: boolean;
  isOnlineStatusConsistent: boolean;
  isFyrn3LinkCardOnline: boolean;
  isLinkInfoConsistent: boolean;
  isOverallConsistent: boolean;
  /** What the failed checks have found. */
  inconsistencies: {
    versions?: string[];
    modelIds?: ModelId[];
    boardIds?: SfpModuleKind[];
    offlineDevices?: string[];
    fyrn3LinkCardIssues?: string[];
    linkInfoIssues?: string[];
  };
}

const nameOf = ({ deviceName, sn }: LinkMember) => deviceName || sn;
const unique = <Value>(values: readonly Value[]) => [...new Set(values)];

const CXP_KINDS = [SfpModuleKind.solderedCXP, SfpModuleKind.pluggableCXP];

export const isLinkCardTypeCompatible = (a: SfpModuleKind, b: SfpModuleKind) =>
  a === b || (CXP_KINDS.includes(a) && CXP_KINDS.includes(b));

export function checkLinkVersionConsistency(members: Members) {
  const versions = unique(members.flatMap(({ version }) => formatDeviceVersion(version) || []));
  return { isConsistent: versions.length <= 1, versions };
}

export function checkLinkModelConsistency(members: Members) {
  const modelIds = unique(members.map(({ modelId }) => modelId));
  return { isConsistent: modelIds.length <= 1, modelIds };
}

export function checkLinkOnlineConsistency(members: Members) {
  const offlineDevices = members.filter(({ online }) => online !== DeviceOnlineState.online).map(nameOf);
  return { isConsistent: offlineDevices.length === 0, offlineDevices };
}

function checkBoards(members: Members) {
  const boardIds = unique(members.map((member) => boardIdToLinkCardType(readSfpModuleKind(member))));
  return {
    isConsistent: boardIds.every((one) => boardIds.every((other) => isLinkCardTypeCompatible(one, other))),
    boardIds,
  };
}

const listLinkCardIssues = (members: Members): string[] =>
  members
    .filter(({ modelId }) => modelId === ModelId.Fyrn3)
    .flatMap((member) => {
      const card = member.subcards.find(({ modelId }) => modelId === BoardModelId._31106);
      if (!card) return `${nameOf(member)}: 未找到Link子卡`;
      return card.online === SubcardOnlineState.online ? [] : `${nameOf(member)}: Link子卡离线`;
    });

const listSns = ({ groupInfo }: DeviceLinkInfo) => groupInfo.groupDevices.map(({ sn }) => sn);

/** Whether two records of a group say the same. The order of the members does not matter. */
function isSameLinkInfo(a: DeviceLinkInfo | undefined, b: DeviceLinkInfo | undefined): boolean {
  if (!a || !b || a.linkId !== b.linkId || a.mode !== b.mode) return false;
  return isSameStringMultiset(listSns(a), listSns(b));
}

/** Names the members that have no record of the group, are not in their own one, or have another than the first. */
function listLinkInfoIssues(members: Members): string[] {
  const tests = [
    ({ linkInfo }: LinkMember) => !linkInfo,
    ({ linkInfo, sn }: LinkMember) => !linkInfo || !listSns(linkInfo).includes(sn),
    ({ linkInfo }: LinkMember) => !isSameLinkInfo(linkInfo, members[0]?.linkInfo),
  ];
  return tests.map((isStranger) => members.filter(isStranger).map(nameOf)).find((names) => names.length > 0) ?? [];
}

const TOO_FEW: Omit<LinkConsistencyResult, 'inconsistencies'> = {
  isVersionConsistent: false,
  isModelIdConsistent: false,
  isBoardIdConsistent: false,
  isOnlineStatusConsistent: false,
  isFyrn3LinkCardOnline: false,
  isLinkInfoConsistent: false,
  isOverallConsistent: false,
};

/** Checks whether devices fit together. Those that are not in a group yet have no records of it to compare. */
export function evaluateLinkGroupConsistency(members: Members, isGrouped = true): LinkConsistencyResult {
  if (members.length < 2) {
    return { ...TOO_FEW, inconsistencies: { offlineDevices: [members.length === 0 ? '无设备' : '设备数量不足'] } };
  }
  const versions = checkLinkVersionConsistency(members);
  const models = checkLinkModelConsistency(members);
  const boards = checkBoards(members);
  const online = checkLinkOnlineConsistency(members);
  const fyrn3LinkCardIssues = listLinkCardIssues(members);
  const linkInfoIssues = isGrouped ? listLinkInfoIssues(members) : [];
  const result = {
    isVersionConsistent: versions.isConsistent,
    isModelIdConsistent: models.isConsistent,
    isBoardIdConsistent: boards.isConsistent,
    isOnlineStatusConsistent: online.isConsistent,
    isFyrn3LinkCardOnline: fyrn3LinkCardIssues.length === 0,
    isLinkInfoConsistent: linkInfoIssues.length === 0,
  };
  return {
    ...result,
    isOverallConsistent: Object.values(result).every(Boolean),
    inconsistencies: {
      ...(!versions.isConsistent && { versions: versions.versions }),
      ...(!models.isConsistent && { modelIds: models.modelIds }),
      ...(!boards.isConsistent && { boardIds: boards.boardIds }),
      ...(!online.isConsistent && { offlineDevices: online.offlineDevices }),
      ...(fyrn3LinkCardIssues.length > 0 && { fyrn3LinkCardIssues }),
      ...(linkInfoIssues.length > 0 && { linkInfoIssues }),
    },
  };
}

/** Says the first thing that is in the way of a group. The text is empty where nothing is. */
export function checkLinkGroupConsistency(
  result: LinkConsistencyResult | undefined,
  formatMessage: FormatMessage,
): string {
  if (!result || result.isOverallConsistent) return '';
  if (!result.isLinkInfoConsistent) {
    const deviceName = result.inconsistencies.linkInfoIssues?.[0] ?? '';
    return formatMessage({ id: 'link-device-linkinfo-mismatch' }, { deviceName });
  }
  if (!result.isOnlineStatusConsistent) return formatMessage({ id: 'link-device-offline' });
  if (!result.isVersionConsistent) return formatMessage({ id: 'link-device-version-mismatch' });
  const hasCards = result.isBoardIdConsistent && result.isFyrn3LinkCardOnline;
  return formatMessage({ id: hasCards ? 'link-device-model-mismatch' : 'link-device-board-mismatch' });
}

/**
 * Says the first thing that keeps devices from sharing their inputs. Those that are not in a group yet have no records
 * of it to compare.
 */
export const findLinkObstacle = (members: Members, formatMessage: FormatMessage, isGrouped = true) =>
  checkLinkGroupConsistency(evaluateLinkGroupConsistency(members, isGrouped), formatMessage) || undefined;

export { countSignalInterfaces as countInterfacesWithSignal };
