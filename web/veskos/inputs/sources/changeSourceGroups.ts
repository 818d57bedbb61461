import { toFailure } from '../../api/client/serviceReply';
import { deleteInterfaceGroup, postInterfaceGroup, putInterfaceGroup } from '../../api/endpoints/interfaceSources';
import { deviceManager } from '../../device/core/DeviceManager';
import { normalizeName } from '../../device/texts/names';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { SourceReference } from '../../foundation/types/layer';
import { ROOT_SOURCE_GROUP_ID } from './sourceGroups';

/** Without an id it is a new group. */
export interface GroupDraft {
  groupId?: number;
  groupName: string;
  sourceList: readonly SourceReference[];
}

const readGroups = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.inputSourceGroupList) ?? [];

export async function saveSourceGroup(sn: string, { groupId, groupName, sourceList: members }: GroupDraft) {
  const sourceList = members.map(({ sourceId, sourceType }, zorder) => ({ sourceId, sourceType, zorder }));
  if (groupId !== undefined) {
    return toFailure(await putInterfaceGroup({ groupId, groupName, sourceList }, { sn }));
  }
  const order = Math.max(-1, ...readGroups(sn).map((group) => group.order ?? 0)) + 1;
  const body = { groupName, parentId: ROOT_SOURCE_GROUP_ID, order, sourceList };
  return toFailure(await postInterfaceGroup(body, { sn }));
}

export const deleteSourceGroup = (sn: string, groupId: number) =>
  deleteInterfaceGroup({ groupId }, { sn }).then(toFailure);

export function findGroupNameFlaw(sn: string, { groupId, groupName }: GroupDraft): MessageId | undefined {
  if (!groupName.trim()) return 'confit-name-empty-error';
  const rivals = readGroups(sn).filter((group) => group.groupId !== groupId);
  const isTaken = rivals.some((group) => normalizeName(group.groupName) === normalizeName(groupName));
  return isTaken ? 'common-name-repeat-msg' : undefined;
}
