// The choices in the editor for groups.
import type { HierarchyNode } from '../editor/groupHierarchy';
import { type SignalGroupOption, toLeaves } from '../editor/sourceChoices';
import { collectBuiltinGroupIds, collectCustomGroupIds, collectNestedGroups } from '../model/groupSets';
import { type GroupNode, ROOT_PARENT_ID } from '../model/records';
import { HIERARCHY_NONE_KEY } from '../model/sourceKeys';

/** The groups that the operator has made, each once and before those in it. */
export function listCustomGroups(groups: readonly GroupNode[]): GroupNode[] {
  const custom = collectCustomGroupIds(groups);
  return collectNestedGroups(groups).filter(({ groupId }) => custom.delete(groupId));
}

/** The places for a group: the top level, or another group. */
export function buildGroupHierarchyOptions(groups: readonly GroupNode[], noneTitle: string): HierarchyNode[] {
  const custom = listCustomGroups(groups);
  const listPlacesIn = (parentId: number): HierarchyNode[] =>
    custom
      .filter((group) => group.parentId === parentId)
      .map(({ groupId, groupName }) => {
        const children = listPlacesIn(groupId);
        return { key: String(groupId), title: groupName, id: groupId, ...(children.length > 0 && { children }) };
      });
  return [{ key: HIERARCHY_NONE_KEY, title: noneTitle, id: ROOT_PARENT_ID }, ...listPlacesIn(ROOT_PARENT_ID)];
}

/** The sources that the device offers, group by group. */
export function buildSignalGroupOptions(groups: readonly GroupNode[]): SignalGroupOption[] {
  const builtin = collectBuiltinGroupIds(groups);
  return collectNestedGroups(groups)
    .filter(({ groupId }) => builtin.has(groupId))
    .map(({ groupId, groupName, sourceList }) => ({
      groupKey: String(groupId),
      title: groupName,
      children: toLeaves(sourceList),
    }));
}
