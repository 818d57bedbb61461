// The choices in the editor for groups. Only the top of a group says whether the operator has made it, or the device.
import type { CustomGroup, HierarchyNode } from '../editor/groupHierarchy';
import { type SignalGroupOption, toLeaves } from '../editor/sourceChoices';
import { collectNestedGroups } from '../model/groupSets';
import { BUILTIN_PARENT_ID, type GroupNode, ROOT_PARENT_ID } from '../model/records';
import { HIERARCHY_NONE_KEY } from '../model/sourceKeys';

const listBelow = (groups: readonly GroupNode[], top: number): GroupNode[] =>
  collectNestedGroups(groups.filter(({ parentId }) => parentId === top));

/** The groups that the operator has made, each before those in it. */
export const listCustomGroups = (groups: readonly GroupNode[]): CustomGroup[] =>
  listBelow(groups, ROOT_PARENT_ID).map(({ groupId, groupName, parentId }) => ({ groupId, groupName, parentId }));

/** The places for a group: the top level, or another group. */
export function buildGroupHierarchyOptions(custom: readonly CustomGroup[], noneTitle: string): HierarchyNode[] {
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
export const buildSignalGroupOptions = (groups: readonly GroupNode[]): SignalGroupOption[] =>
  listBelow(groups, BUILTIN_PARENT_ID).map(({ groupId, groupName, sourceList }) => ({
    groupKey: String(groupId),
    title: groupName,
    children: toLeaves(sourceList),
  }));
