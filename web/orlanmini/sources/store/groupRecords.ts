// Turns nested or flat lists of groups into the records that the store keeps, and puts groups in their order.
import { collectNestedGroups } from '../model/groupSets';
import {
  BUILTIN_PARENT_ID,
  type GroupNode,
  isTopLevelParent,
  ROOT_PARENT_ID,
  type SourceGroupRecord,
  type SourceRef,
  type SourceThumb,
} from '../model/records';
import { makeSourceKey } from '../model/sourceKeys';

/** Anything that can find the record of a group. */
type GroupLookup = Pick<ReadonlyMap<number, SourceGroupRecord>, 'get'>;

/** Puts a group before the first one whose order is greater, or at the end if it has none. */
export function insertIdByOrder(
  ids: readonly number[],
  id: number,
  order: number | undefined,
  groupsById: GroupLookup,
): number[] {
  const others = ids.filter((other) => other !== id);
  const orderOf = (other: number) => groupsById.get(other)?.order ?? Number.MAX_SAFE_INTEGER;
  const at = order === undefined ? -1 : others.findIndex((other) => orderOf(other) > order);
  return at < 0 ? [...others, id] : others.toSpliced(at, 0, id);
}

/** Puts a group among those at the top level: the device's own first, and those of the operator last. */
export function placeRootGroupId(
  rootIds: readonly number[],
  id: number,
  order: number | undefined,
  groupsById: GroupLookup,
): number[] {
  const parentId = groupsById.get(id)?.parentId;
  const isOwnKind = parentId === ROOT_PARENT_ID || parentId === BUILTIN_PARENT_ID;
  if (!isOwnKind) return insertIdByOrder(rootIds, id, order, groupsById);

  const [builtin, custom, rest]: [number[], number[], number[]] = [[], [], []];
  for (const other of rootIds) {
    const otherParent = groupsById.get(other)?.parentId;
    if (other === id) continue;
    if (otherParent === BUILTIN_PARENT_ID) builtin.push(other);
    else if (otherParent === ROOT_PARENT_ID) custom.push(other);
    else rest.push(other);
  }
  return parentId === ROOT_PARENT_ID
    ? [...builtin, ...rest, ...custom, id]
    : [...insertIdByOrder(builtin, id, order, groupsById), ...rest, ...custom];
}

export interface SourceEntries {
  sourceEntries: { key: string; thumb: SourceThumb }[];
  dirtySourceKeys: string[];
}

export function collectSourceEntries(groups: readonly GroupNode[]): SourceEntries {
  const sourceEntries = collectNestedGroups(groups).flatMap(({ sourceList = [] }) =>
    sourceList.map((thumb) => ({ key: makeSourceKey(thumb), thumb })),
  );
  return { sourceEntries, dirtySourceKeys: sourceEntries.map(({ key }) => key) };
}

export interface IndexedGroups extends SourceEntries {
  nodes: Map<number, GroupNode>;
  rootGroupIds: number[];
  dirtyGroupIds: number[];
}

/** Reads nested groups. One that is nested in another and also listed beside it stands in the other. */
export function indexNestedGroups(groups: readonly GroupNode[]): IndexedGroups {
  const all = collectNestedGroups(groups);
  const nested = new Set(all.flatMap(({ children = [] }) => children.map(({ groupId }) => groupId)));
  const isTop = ({ groupId, parentId }: GroupNode) => isTopLevelParent(parentId) || !nested.has(groupId);
  return {
    nodes: new Map(all.map((group) => [group.groupId, group])),
    rootGroupIds: groups.filter(isTop).map(({ groupId }) => groupId),
    dirtyGroupIds: all.map(({ groupId }) => groupId),
    ...collectSourceEntries(groups),
  };
}

/**
 * Nests groups that only name their parents. No group gets lost: one whose parent is not listed stands at the top, and
 * so does the first of several that name each other.
 */
export function nestFlatGroups(groups: readonly GroupNode[]): IndexedGroups {
  const byId = new Map(groups.map((group) => [group.groupId, group]));
  const childrenOf = new Map<number, GroupNode[]>();
  for (const group of byId.values()) {
    const siblings = childrenOf.get(group.parentId);
    if (siblings) siblings.push(group);
    else childrenOf.set(group.parentId, [group]);
  }
  const placed = new Set<number>();
  const nest = (group: GroupNode): GroupNode => {
    placed.add(group.groupId);
    const { children: _, ...own } = group;
    const children: GroupNode[] = [];
    for (const child of childrenOf.get(group.groupId) ?? []) {
      if (!placed.has(child.groupId)) children.push(nest(child));
    }
    return children.length > 0 ? { ...own, children } : own;
  };
  const all = [...byId.values()];
  const tops = all.filter(({ parentId }) => isTopLevelParent(parentId) || !byId.has(parentId)).map(nest);
  for (const group of all) if (!placed.has(group.groupId)) tops.push(nest(group));
  return indexNestedGroups(tops);
}

/** Gives the members in the order that the sources ask for. Sources that ask for none keep theirs. */
export const toSourceRefs = (sourceList: readonly SourceThumb[] = []): SourceRef[] =>
  sourceList.map((thumb, at) => ({ key: makeSourceKey(thumb), zorder: thumb.zorder ?? at }));

export const withOrder = (order: number | undefined) => (order === undefined ? {} : { order });

/** Makes the records of all groups below the roots. One that is listed twice stays where it was found first. */
export function buildGroupRecords(
  nodes: ReadonlyMap<number, GroupNode>,
  rootIds: readonly number[],
): Map<number, SourceGroupRecord> {
  const records = new Map<number, SourceGroupRecord>();
  const found = new Set(rootIds);
  const build = (id: number) => {
    const group = nodes.get(id);
    if (!group) return;
    const { groupId, groupName, parentId, order, children = [], sourceList } = group;
    const childGroupIds: number[] = [];
    for (const child of children) {
      if (found.has(child.groupId)) continue;
      found.add(child.groupId);
      childGroupIds.push(child.groupId);
    }
    const sourceRefs = toSourceRefs(sourceList).sort((a, b) => a.zorder - b.zorder);
    records.set(id, { groupId, groupName, parentId, ...withOrder(order), childGroupIds, sourceRefs });
    childGroupIds.forEach(build);
  };
  [...found].forEach(build);
  return records;
}
