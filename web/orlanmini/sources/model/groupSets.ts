// Looks through groups that are nested in each other.

import { perGroup } from './perGroup';
import type { GroupNode } from './records';
import { cropsOf } from './signalRecords';
import { cropIdOf, makeSourceKey } from './sourceKeys';

/** Lists every group, each before its children. */
export const collectNestedGroups = (groups: readonly GroupNode[]): GroupNode[] =>
  groups.flatMap((group) => [group, ...collectNestedGroups(group.children ?? [])]);

export const findGroup = (groups: readonly GroupNode[], groupId: number | undefined): GroupNode | undefined =>
  collectNestedGroups(groups).find((group) => group.groupId === groupId);

const describeGroup = perGroup((top) =>
  collectNestedGroups([top]).map(({ groupId, parentId, sourceList = [] }) => {
    const members = sourceList.map((thumb) => [makeSourceKey(thumb), ...cropsOf(thumb).map(cropIdOf)].join('+'));
    return `${parentId}/${groupId}:${members.join()}`;
  }),
);

/** A text for the groups and their members. It is another one as soon as a source or a crop comes, goes or moves. */
export const describeMembers = (groups: readonly GroupNode[]): string => describeGroup(groups).join('\n');
