import { LayerSourceType } from '../../foundation/enums/source';
import type { SourceReference } from '../../foundation/types/layer';
import type { SourceGroup } from '../../foundation/types/source';

export const ROOT_SOURCE_GROUP_ID = -1;

export interface LibraryGroup {
  groupId: number;
  groupName: string;
  /** The name of the group after the names of those around it. */
  path: string;
  sourceList: SourceReference[];
  /** Whether nothing can be taken from the group now. */
  disabled: boolean;
  /** Whether the group asks for live pictures of other devices. A shared input has its picture in any case. */
  showMutiDeviceEcho: boolean;
}

/** The groups that hold something, in their order. */
export const normalizeSourceGroups = (groups: readonly SourceGroup[]): LibraryGroup[] =>
  groups
    .filter(({ sourceList }) => sourceList?.length > 0)
    .toSorted((a, b) => (a.order ?? 0) - (b.order ?? 0))
    .map((group) => ({
      groupId: group.groupId,
      groupName: group.groupName,
      path: listAncestry(group, groups)
        .map(({ groupName }) => groupName)
        .join(' / '),
      sourceList: group.sourceList.map(({ sourceId, sourceType = LayerSourceType.input }) => ({
        sourceId,
        sourceType,
      })),
      disabled: group.disabled ?? false,
      showMutiDeviceEcho: group.showMutiDeviceEcho ?? false,
    }));

/**
 * Gives a group after the groups around it, the outermost first. Reports that come out of order may form a ring for a
 * moment.
 */
function listAncestry(group: SourceGroup, groups: readonly SourceGroup[]): SourceGroup[] {
  const line = [group];
  for (;;) {
    const parent = groups.find(({ groupId }) => groupId === line[0]?.parentId);
    if (!parent || line.includes(parent)) return line;
    line.unshift(parent);
  }
}
