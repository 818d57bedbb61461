// Devices can share their inputs only while they fit together. These checks say whether they do, and what is in the
// way.
import { SfpModuleKind, SubcardOnlineState } from '../../foundation/enums/cards';
import { BoardModelId, ModelId } from '../../foundation/enums/device';
import { SignalState } from '../../foundation/enums/interface';
import { type FormatMessage, formatMessage } from '../../foundation/messages/lookup';
import type { DeviceLinkInfo, SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { readSfpModuleKind } from '../cards/sfpModuleKind';
import { formatDeviceVersion } from './linkGroups';

export interface LinkMember {
  sn?: string;
  /** The serial number, as some records spell it. */
  SN?: string;
  deviceName?: string;
  ip?: string;
  version?: string | null;
  modelId?: ModelId | null;
  online?: boolean | number;
  subcards?: SubcardRecord[];
  linkInfo?: DeviceLinkInfo;
}

type Members = readonly LinkMember[];

export interface LinkConsistencyResult {
  isVersionConsistent: boolean;
  isModelIdConsistent: boolean;
  isBoardIdConsistent: boolean;
  isOnlineStatusConsistent: boolean;
  isFyrn3LinkCardOnline: boolean;
  isLinkInfoConsistent: boolean;
  isOverallConsistent: boolean;
  /** The checks that have failed. */
  inconsistencies: {
    versions?: string[];
    modelIds?: (ModelId | undefined)[];
    boardIds?: SfpModuleKind[];
    offlineDevices?: string[];
    fyrn3LinkCardIssues?: string[];
    linkInfoIssues?: string[];
  };
}

const nameOf = ({ deviceName, sn, SN, ip }: LinkMember) => deviceName || sn || SN || ip || '';
const unique = <Value>(values: readonly Value[]) => [...new Set(values)];

export const boardIdToLinkCardType = (boardId: number): SfpModuleKind =>
  boardId in SfpModuleKind ? boardId : SfpModuleKind.fallback;

const CXP_KINDS = [SfpModuleKind.solderedCXP, SfpModuleKind.pluggableCXP];

export const isLinkCardTypeCompatible = (a: SfpModuleKind, b: SfpModuleKind) =>
  a === b || (CXP_KINDS.includes(a) && CXP_KINDS.includes(b));

export function checkLinkVersionConsistency(members: Members) {
  const versions = unique(members.map(({ version }) => formatDeviceVersion(version)).filter(Boolean));
  return { isConsistent: versions.length <= 1, versions };
}

export function checkLinkModelConsistency(members: Members) {
  const modelIds = unique(members.map(({ modelId }) => modelId).filter((modelId) => modelId !== null));
  return { isConsistent: modelIds.length <= 1, modelIds };
}

export function checkLinkOnlineConsistency(members: Members) {
  const offlineDevices = members.filter(({ online }) => online !== true && online !== 1).map(nameOf);
  return { isConsistent: offlineDevices.length === 0, offlineDevices };
}

function checkBoards(members: Members) {
  const boardIds = unique(
    members.map(({ modelId, subcards = [] }) =>
      modelId ? boardIdToLinkCardType(readSfpModuleKind({ modelId, subcards })) : SfpModuleKind.fallback,
    ),
  );
  return {
    isConsistent: boardIds.every((one) => boardIds.every((other) => isLinkCardTypeCompatible(one, other))),
    boardIds,
  };
}

function listLinkCardIssues(members: Members): string[] {
  return members
    .filter(({ modelId }) => modelId === ModelId.Fyrn3)
    .flatMap((member) => {
      if (!member.subcards) return `${nameOf(member)}: 无子卡信息`;
      const card = member.subcards.find(({ modelId }) => modelId === BoardModelId._31106);
      if (!card) return `${nameOf(member)}: 未找到Link子卡`;
      return card.online === SubcardOnlineState.online ? [] : `${nameOf(member)}: Link子卡离线`;
    });
}

const listSns = ({ groupInfo }: DeviceLinkInfo) => groupInfo.groupDevices.map(({ sn }) => sn);

/** Whether two records of a group say the same. The order of the members does not matter. */
export function isSameLinkInfo(a: DeviceLinkInfo | undefined, b: DeviceLinkInfo | undefined): boolean {
  if (!a || !b || a.linkId !== b.linkId || a.mode !== b.mode) return false;
  const [first, second] = [listSns(a), listSns(b)];
  return (
    first.length === second.length &&
    first.every((sn) => second.includes(sn)) &&
    second.every((sn) => first.includes(sn))
  );
}

function listLinkInfoIssues(members: Members): string[] {
  const without = members.filter(({ linkInfo }) => !linkInfo);
  if (without.length > 0) return without.map(nameOf);
  const unlisted = members.filter(({ linkInfo, sn }) => !sn || !linkInfo || !listSns(linkInfo).includes(sn));
  if (unlisted.length > 0) return unlisted.map(nameOf);
  return members.filter(({ linkInfo }) => !isSameLinkInfo(linkInfo, members[0]?.linkInfo)).map(nameOf);
}

/** Checks whether devices fit together. Those that are not in a group yet have no records of it to compare. */
export function evaluateLinkGroupConsistency(members: Members, isGrouped = true): LinkConsistencyResult {
  if (members.length < 2) {
    return {
      isVersionConsistent: false,
      isModelIdConsistent: false,
      isBoardIdConsistent: false,
      isOnlineStatusConsistent: false,
      isFyrn3LinkCardOnline: false,
      isLinkInfoConsistent: false,
      isOverallConsistent: false,
      inconsistencies: {
        versions: [],
        modelIds: [],
        boardIds: [],
        offlineDevices: [members.length === 0 ? '无设备' : '设备数量不足'],
        fyrn3LinkCardIssues: [],
        linkInfoIssues: [],
      },
    };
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
  format: FormatMessage = formatMessage,
): string {
  if (!result || result.isOverallConsistent) return '';
  if (!result.isLinkInfoConsistent) {
    const deviceName = result.inconsistencies.linkInfoIssues?.[0] ?? '';
    return format({ id: 'link-device-linkinfo-mismatch' }, { deviceName });
  }
  if (!result.isOnlineStatusConsistent) return format({ id: 'link-device-offline' });
  if (!result.isVersionConsistent) return format({ id: 'link-device-version-mismatch' });
  const isCardSound = result.isBoardIdConsistent && result.isFyrn3LinkCardOnline;
  return format({ id: isCardSound ? 'link-device-model-mismatch' : 'link-device-board-mismatch' });
}

const SIGNAL_STATES = [SignalState.haveSignal, SignalState.haveSignalCopy];

export const countInterfacesWithSignal = (interfaces: readonly Partial<InterfaceRecord>[] | undefined) =>
  (interfaces ?? []).filter(({ state }) => state !== undefined && SIGNAL_STATES.includes(state)).length;
