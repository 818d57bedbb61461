// Finds what a list of group patches changes. All functions compare with the records as they are before the patches.
import type { GroupPatch, SourceGroupRecord, SourceThumb } from '../model/records';
import { makeSourceKey } from '../model/sourceKeys';
import type { TreePatch } from './patchDisplayTree';

type GroupMap = ReadonlyMap<number, SourceGroupRecord>;

/**
 * For a single patch, `memberKeysChanged` and `memberOrderChanged` exclude each other. In a
 * summary of several patches both can be true.
 */
export interface GroupChanges {
  nameChanged: boolean;
  parentIdChanged: boolean;
  memberKeysChanged: boolean;
  memberOrderChanged: boolean;
}

/**
 * Without the test of the lengths, [1, 2] would pass as the same as [1, 2, 3].
 */
const isSameList = <Item>(a: readonly Item[], b: readonly Item[]): boolean =>
  a.length === b.length && a.every((item, at) => item === b[at]);

/**
 * A field that the patch leaves out counts as unchanged, and a group without a record reports no
 * change at all.
 */
export function detectGroupChange(patch: GroupPatch, record: SourceGroupRecord | undefined): GroupChanges {
  const isChanged = (field: 'groupName' | 'parentId') =>
    !!record && patch[field] !== undefined && patch[field] !== record[field];
  const old = record?.sourceRefs.map(({ key }) => key) ?? [];
  // Falls back to the old keys if there is no record or the patch names no members, so that both
  // comparisons below find no difference.
  const next = (record && patch.sourceRefs?.map(({ key }) => key)) ?? old;
  const known = new Set(next);
  // From a, b, c to c, a, b the keys are the same and the order has changed. From a, b to b, c the
  // keys have changed, and the order is not looked at.
  const memberKeysChanged = old.length !== next.length || !old.every((key) => known.has(key));
  return {
    nameChanged: isChanged('groupName'),
    parentIdChanged: isChanged('parentId'),
    memberKeysChanged,
    memberOrderChanged: !memberKeysChanged && !isSameList(old, next),
  };
}

/**
 * Lists of child groups are not compared here; `hasChildListChange` does that.
 */
export function summarizeGroupChanges(
  patches: readonly GroupPatch[],
  groupsById: GroupMap,
): GroupChanges & { hasAnyChange: boolean } {
  const all = patches.map((patch) => detectGroupChange(patch, groupsById.get(patch.groupId)));
  const summary = {
    nameChanged: all.some(({ nameChanged }) => nameChanged),
    parentIdChanged: all.some(({ parentIdChanged }) => parentIdChanged),
    memberKeysChanged: all.some(({ memberKeysChanged }) => memberKeysChanged),
    memberOrderChanged: all.some(({ memberOrderChanged }) => memberOrderChanged),
  };
  return { ...summary, hasAnyChange: Object.values(summary).includes(true) };
}

/** Whether groups have other names, and nothing else has changed. */
export function isNameOnlyChange(patches: readonly GroupPatch[], groupsById: GroupMap): boolean {
  const changes = summarizeGroupChanges(patches, groupsById);
  return changes.nameChanged && !changes.parentIdChanged && !changes.memberKeysChanged && !changes.memberOrderChanged;
}

export const hasChildListChange = (patches: readonly GroupPatch[], groupsById: GroupMap): boolean =>
  patches.some(({ groupId, childGroupIds }) => {
    const record = groupsById.get(groupId);
    // Order matters: [4, 5] against [5, 4] is a change. A patch without `childGroupIds` is none.
    return !!record && !!childGroupIds && !isSameList(childGroupIds, record.childGroupIds);
  });

/**
 * Ids come in the order of the patches, and one that is patched twice can appear twice.
 */
export const groupsWithMemberChange = (patches: readonly GroupPatch[], groupsById: GroupMap): number[] =>
  patches
    .filter((patch) => {
      const { memberKeysChanged, memberOrderChanged } = detectGroupChange(patch, groupsById.get(patch.groupId));
      return memberKeysChanged || memberOrderChanged;
    })
    .map(({ groupId }) => groupId);

/** Plans how the displayed tree can follow the patches. A mere change of order needs nothing. */
export const planTreePatches = (
  patches: readonly GroupPatch[],
  groupsById: GroupMap,
  sourceMap: ReadonlyMap<string, SourceThumb>,
): TreePatch[] =>
  patches.flatMap(({ groupId, groupName, sourceRefs, sourceList = [] }) => {
    const record = groupsById.get(groupId);
    if (!record) return [];
    const planned: TreePatch[] = [];
    if (groupName !== undefined && groupName !== record.groupName) {
      planned.push({ op: 'updateGroup', groupId, groupName });
    }
    // Without `sourceRefs` the members stay as they are, and at most the new name is planned.
    if (!sourceRefs) return planned;

    // If the record lists a and b and the patch lists b and c, the plan removes a, adds c and
    // leaves the node of b alone.
    const [old, next] = [record.sourceRefs, sourceRefs].map((refs) => new Set(refs.map(({ key }) => key)));
    for (const { key } of record.sourceRefs) {
      if (!next?.has(key)) planned.push({ op: 'removeSource', groupId, sourceKey: key });
    }
    // Sources sent along with the patch come before those in `sourceMap`, which may not hold a new
    // one yet. A key found in neither place is left out of the plan.
    const given = new Map(sourceList.map((thumb) => [makeSourceKey(thumb), thumb]));
    const sources = sourceRefs.flatMap(({ key }) =>
      old?.has(key) ? [] : (given.get(key) ?? sourceMap.get(key) ?? []),
    );
    // All new sources of a group go into one step, after the removals.
    if (sources.length > 0) planned.push({ op: 'addSources', groupId, sources });
    return planned;
  });

/** Where the node of a child group stands: behind the sources of its parent. */
export const childGroupInsertIndex = ({ sourceRefs }: SourceGroupRecord, position: number): number =>
  sourceRefs.length + position;
