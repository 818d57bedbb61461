// Tells the operator's groups from those that the device offers. Both kinds nest, and only the top says which it is.

import { perGroup } from './perGroup';
import { BUILTIN_PARENT_ID, type GroupNode, ROOT_PARENT_ID } from './records';
import { cropsOf } from './signalRecords';
import { cropIdOf, makeSourceKey } from './sourceKeys';

/** Lists every group, each before its children. */
export const collectNestedGroups = (groups: readonly GroupNode[]): GroupNode[] =>
  groups.flatMap((group) => [group, ...collectNestedGroups(group.children ?? [])]);

export const findGroup = (groups: readonly GroupNode[], groupId: number | undefined): GroupNode | undefined =>
  collectNestedGroups(groups).find((group) => group.groupId === groupId);

/** Finds the groups below a top that `isTop` names. A parent may be listed after its children. */
function collectBelow(groups: readonly GroupNode[], isTop: (parentId: number) => boolean): Set<number> {
  const childrenOf = new Map<number, number[]>();
  const found = new Set<number>();
  for (const { groupId, parentId } of collectNestedGroups(groups)) {
    if (isTop(parentId)) found.add(groupId);
    else if (parentId > 0) childrenOf.set(parentId, [...(childrenOf.get(parentId) ?? []), groupId]);
  }
  // The loop also reaches what is added to the set meanwhile.
  for (const id of found) for (const child of childrenOf.get(id) ?? []) found.add(child);
  return found;
}

/** The groups that the operator has made. */
export const collectCustomGroupIds = (groups: readonly GroupNode[]): Set<number> =>
  collectBelow(groups, (parentId) => parentId === ROOT_PARENT_ID);

/** The groups that the device offers by itself. */
export const collectBuiltinGroupIds = (groups: readonly GroupNode[]): Set<number> =>
  collectBelow(groups, (parentId) => parentId === BUILTIN_PARENT_ID);

/** Finds all that is nested in a custom group, by what the groups say of their parents and by how they are listed. */
export function collectCustomDescendantIds(groups: readonly GroupNode[], groupId: number): Set<number> {
  const custom = collectCustomGroupIds(groups);
  const childrenOf = new Map<number, Set<number>>();
  const link = (parentId: number, childId: number) => {
    if (!custom.has(parentId) || !custom.has(childId)) return;
    childrenOf.set(parentId, (childrenOf.get(parentId) ?? new Set()).add(childId));
  };
  for (const group of collectNestedGroups(groups)) {
    link(group.parentId, group.groupId);
    for (const child of group.children ?? []) link(group.groupId, child.groupId);
  }
  const found = new Set(childrenOf.get(groupId));
  for (const id of found) for (const child of childrenOf.get(id) ?? []) found.add(child);
  return found;
}

/** The custom group in which a custom group stands. */
export function findCustomParentId(groups: readonly GroupNode[], groupId: number): number | undefined {
  const custom = collectCustomGroupIds(groups);
  const parentId = findGroup(groups, groupId)?.parentId;
  return custom.has(groupId) && parentId !== undefined && custom.has(parentId) ? parentId : undefined;
}

const describeGroup = perGroup((top) =>
  collectNestedGroups([top]).map(({ groupId, parentId, sourceList = [] }) => {
    const members = sourceList.map((thumb) => [makeSourceKey(thumb), ...cropsOf(thumb).map(cropIdOf)].join('+'));
    return `${parentId}/${groupId}:${members.join()}`;
  }),
);

/** A text for the groups and their members. It is another one as soon as a source or a crop comes, goes or moves. */
export const describeMembers = (groups: readonly GroupNode[]): string => describeGroup(groups).join('\n');
