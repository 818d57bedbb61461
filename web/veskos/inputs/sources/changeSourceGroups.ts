import { hasPart } from '../../../common/isEqual';
import { mergeEdited } from '../../../common/mergeEdited';
import { deleteInterfaceGroup, postInterfaceGroup, putInterfaceGroup } from '../../api/endpoints/interfaceSources';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { normalizeName } from '../../device/texts/names';
import { LayerSourceType } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { SourceReference } from '../../foundation/types/layer';
import { toSourceKey } from './librarySource';
import { ROOT_SOURCE_GROUP_ID } from './sourceGroups';

/** A source group as the operator wants it. Without an id it is a new one. */
export interface GroupDraft {
  groupId?: number;
  groupName: string;
  sourceList: readonly SourceReference[];
}

const readGroups = (sn: string) => deviceManager.getDeviceStoreByKey(sn, Key.inputSourceGroupList) ?? [];

const findGroup = (sn: string, groupId: number) => readGroups(sn).find((group) => group.groupId === groupId);

/**
 * Finds another group with this name in the same place. It is hidden when it has lost its last source and holds no
 * group either.
 */
function findNamesake(sn: string, draft: GroupDraft) {
  const groups = readGroups(sn);
  const parentId = groups.find(({ groupId }) => groupId === draft.groupId)?.parentId ?? ROOT_SOURCE_GROUP_ID;
  const found = groups.find(
    (group) =>
      group.parentId === parentId &&
      group.groupId !== draft.groupId &&
      normalizeName(group.groupName) === normalizeName(draft.groupName),
  );
  const holdsGroup = groups.some(({ parentId }) => parentId === found?.groupId);
  return found && { groupId: found.groupId, isHidden: !found.sourceList?.length && !holdsGroup };
}

/**
 * Makes the group that is saved from what an editor holds. What the operator has left as it was `before` stays as it is
 * now, because somebody else may have changed that while the editor was open.
 */
export function keepNewest(sn: string, draft: GroupDraft, before: GroupDraft): GroupDraft {
  const now = readGroups(sn).find(({ groupId }) => groupId === draft.groupId);
  if (!now) return draft;
  const members = (now.sourceList ?? []).map(({ sourceId, sourceType = LayerSourceType.input }) => ({
    sourceId,
    sourceType,
  }));
  const references = new Map([...members, ...draft.sourceList].map((source) => [toSourceKey(source), source]));
  const keysOf = (sources: readonly SourceReference[]) => sources.map(toSourceKey);
  const merged = mergeEdited(keysOf(draft.sourceList), keysOf(before.sourceList), keysOf(members));
  return {
    groupId: draft.groupId,
    groupName: draft.groupName === before.groupName.trim() ? now.groupName : draft.groupName,
    sourceList: merged.flatMap((key) => references.get(key) ?? []),
  };
}

/**
 * A hidden sibling with the same name gives way: nobody can see or delete it here, and a device takes no name twice.
 */
export async function saveSourceGroup(sn: string, draft: GroupDraft) {
  const { groupId, groupName, sourceList: members } = draft;
  const namesake = findNamesake(sn, draft);
  const failure = namesake?.isHidden && (await deleteSourceGroup(sn, namesake.groupId));
  if (failure) return failure;

  const sourceList = members.map(({ sourceId, sourceType }, zorder) => ({ sourceId, sourceType, zorder }));
  if (groupId !== undefined) {
    const change = { groupId, groupName, sourceList };
    const isChanged = () => hasPart(findGroup(sn, groupId), change);
    return confirmOnDevices([sn], Key.inputSourceGroupList, putInterfaceGroup(change, { sn }), isChanged);
  }
  const order = Math.max(-1, ...readGroups(sn).map((group) => group.order ?? 0)) + 1;
  const body = { groupName, parentId: ROOT_SOURCE_GROUP_ID, order, sourceList };
  const before = readGroups(sn).map((group) => group.groupId);
  const isMade = () => readGroups(sn).some((group) => group.groupName === groupName && !before.includes(group.groupId));
  return confirmOnDevices([sn], Key.inputSourceGroupList, postInterfaceGroup(body, { sn }), isMade);
}

export const deleteSourceGroup = (sn: string, groupId: number) =>
  confirmOnDevices(
    [sn],
    Key.inputSourceGroupList,
    deleteInterfaceGroup({ groupId }, { sn }),
    () => !findGroup(sn, groupId),
  );

export function findGroupNameFlaw(sn: string, draft: GroupDraft): MessageId | undefined {
  if (!draft.groupName.trim()) return 'confit-name-empty-error';
  return findNamesake(sn, draft)?.isHidden === false ? 'common-name-repeat-msg' : undefined;
}
