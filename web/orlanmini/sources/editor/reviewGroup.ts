// Checks a custom group before the page is asked to save it.
import type { PageMessageId } from '../../messages/lookup';
import { type CustomGroup, type HierarchyNode, hierarchyNodeLevel, resolveParentId } from './groupHierarchy';

export type GroupEditorMode = 'create' | 'edit';

export const MAX_GROUP_NAME_LENGTH = 64;
export const DEFAULT_MAX_GROUP_LEVEL = 11;
export const DEFAULT_MAX_SIBLING_COUNT = 64;

export interface GroupLimits {
  /** The first level that is too deep. Groups at the top have level 1. */
  maxLevel: number;
  maxSiblingCount: number;
}

export const resolveGroupLimits = ({ maxLevel, maxSiblingCount }: Partial<GroupLimits> = {}): GroupLimits => ({
  maxLevel: maxLevel ?? DEFAULT_MAX_GROUP_LEVEL,
  maxSiblingCount: maxSiblingCount ?? DEFAULT_MAX_SIBLING_COUNT,
});

/** Whether a group at this level can hold no other. */
export const isLevelAtLimit = (level: number, { maxLevel }: GroupLimits): boolean => level + 1 >= maxLevel;

const listSiblings = (groups: readonly CustomGroup[], parentId: number, excludeGroupId?: number) =>
  groups.filter((group) => group.parentId === parentId && group.groupId !== excludeGroupId);

export const countSiblings = (groups: readonly CustomGroup[], parentId: number, excludeGroupId?: number): number =>
  listSiblings(groups, parentId, excludeGroupId).length;

export function hasDuplicateSiblingName(
  groups: readonly CustomGroup[],
  parentId: number,
  name: string,
  excludeGroupId?: number,
): boolean {
  const wanted = name.trim();
  const siblings = listSiblings(groups, parentId, excludeGroupId);
  return wanted !== '' && siblings.some(({ groupName }) => groupName.trim() === wanted);
}

export interface GroupEntries {
  mode: GroupEditorMode;
  groupId?: number;
  name: string;
  levelKey: string;
  /** Where the group lay when the editor was opened. */
  initialLevelKey?: string;
}

interface Surroundings {
  hierarchy: readonly HierarchyNode[];
  /** The groups that exist. Absent when the page does not say. */
  existingGroups?: readonly CustomGroup[];
  limits: GroupLimits;
}

/** Finds the first thing that is wrong. A group that stays in its place may exceed the limits of that place. */
export function findGroupFlaw(entries: GroupEntries, surroundings: Surroundings): PageMessageId | undefined {
  const { mode, name, levelKey, initialLevelKey } = entries;
  const { hierarchy, existingGroups, limits } = surroundings;
  const groups = existingGroups ?? [];
  const isNew = mode === 'create';
  const ownId = isNew ? undefined : entries.groupId;

  if (!name.trim()) return 'custom-group-modal.name-placeholder';
  const isGone = existingGroups?.every(({ groupId }) => groupId !== ownId) ?? ownId === undefined;
  if (!isNew && isGone) return 'custom-group-modal.deleted';

  const parentId = resolveParentId(hierarchy, levelKey);
  if (isNew || (initialLevelKey !== undefined && initialLevelKey !== levelKey)) {
    const level = hierarchyNodeLevel(hierarchy, levelKey);
    if (isLevelAtLimit(level, limits)) return 'custom-group-modal.hierarchy-level-at-limit';
    const count = countSiblings(groups, parentId, ownId);
    if (count >= limits.maxSiblingCount) return 'custom-group-modal.sibling-count-at-limit';
  }
  const isTaken = hasDuplicateSiblingName(groups, parentId, name, ownId);
  return isTaken ? 'custom-group-modal.sibling-name-duplicate' : undefined;
}
