import {
  type GroupNode,
  type GroupPatch,
  isTopLevelParent,
  type MaterializeOptions,
  type SignalRecord,
  type SourceGroupRecord,
  type SourcePatch,
  type SourceThumb,
  type SourceThumbDiff,
} from '../model/records';
import { toSignalRecord } from '../model/signalRecords';
import { classifySourceThumbMapDiff, isStructureChange } from './compareThumbs';
import {
  buildGroupRecords,
  indexNestedGroups,
  insertIdByOrder,
  nestFlatGroups,
  placeRootGroupId,
} from './groupRecords';

type PatchedField = 'groupName' | 'parentId' | 'sourceRefs' | 'childGroupIds';
const PATCHED_FIELDS: readonly PatchedField[] = ['groupName', 'parentId', 'sourceRefs', 'childGroupIds'];

/**
 * Keeps the groups and sources of the source list. It knows nothing of how they are shown. What has changed stays
 * marked until the list has drawn it.
 */
export class SourceGroupStore {
  groupsById = new Map<number, SourceGroupRecord>();
  /** The groups at the top level, in the order in which they are shown. */
  rootGroupIds: readonly number[] = [];
  /** The sources by source key. The map may belong to the page, which then sees every change. */
  sourceMap = new Map<string, SourceThumb>();
  dirtyGroupIds = new Set<number>();
  dirtySourceKeys = new Set<string>();

  /** Uses the page's own map, and no copy of it. */
  bindSourceMap(map: Map<string, SourceThumb>): void {
    this.sourceMap = map;
  }

  getRootGroupIds(): readonly number[] {
    return this.rootGroupIds;
  }

  getSource(key: string): SourceThumb | undefined {
    return this.sourceMap.get(key);
  }

  getSourceMapSize(): number {
    return this.sourceMap.size;
  }

  getGroupRecord(groupId: number): SourceGroupRecord | undefined {
    return this.groupsById.get(groupId);
  }

  /** Finds the groups around a group, from its parent up. */
  collectAncestorIds(groupId: number): Set<number> {
    const found = new Set<number>();
    let id = this.groupsById.get(groupId)?.parentId;
    while (id !== undefined && !found.has(id)) {
      found.add(id);
      id = this.groupsById.get(id)?.parentId;
    }
    return found;
  }

  /** Gives the sources of a group, without those that the page has not handed in. */
  materializeSourceList(
    { groupId, sourceRefs }: Pick<SourceGroupRecord, 'groupId' | 'sourceRefs'>,
    options: MaterializeOptions = {},
  ): SourceThumb[] {
    const limit = options.sourceLimitByGroup?.(groupId, sourceRefs.length) ?? sourceRefs.length;
    return sourceRefs.slice(0, Math.max(0, limit)).flatMap(({ key }) => this.sourceMap.get(key) ?? []);
  }

  /** Brings a group up to date. One that the store does not know comes back as it is. */
  materializeGroupNode<Node extends Pick<GroupNode, 'groupId'>>(
    node: Node,
    options?: MaterializeOptions,
  ): Node | (Node & Omit<GroupNode, 'children'>) {
    const record = this.groupsById.get(node.groupId);
    if (!record) return node;
    const { groupName, parentId, sourceRefs } = record;
    return { ...node, groupName, parentId, sourceRefs, sourceList: this.materializeSourceList(record, options) };
  }

  /** Gives a group with everything below it. Each group is shown once, even if several list it. */
  materializeSubtrees(
    groupIds: readonly number[],
    options?: MaterializeOptions,
    shown = new Set<number>(),
  ): GroupNode[] {
    return groupIds.flatMap((id) => {
      const record = this.groupsById.get(id);
      if (!record || shown.has(id)) return [];
      shown.add(id);
      const { groupId, groupName, parentId, sourceRefs, childGroupIds } = record;
      const sourceList = this.materializeSourceList(record, options);
      const children = this.materializeSubtrees(childGroupIds, options, shown);
      return [{ groupId, groupName, parentId, sourceRefs, sourceList, ...(children.length > 0 ? { children } : {}) }];
    });
  }

  materializeNestedGroups(options?: MaterializeOptions): GroupNode[] {
    return this.materializeSubtrees(this.rootGroupIds, options);
  }

  materializeVisibleSignals(keys: Iterable<string>): SignalRecord[] {
    return [...keys].flatMap((key) => {
      const thumb = this.sourceMap.get(key);
      return thumb ? [toSignalRecord(thumb)] : [];
    });
  }

  hasDirty(): boolean {
    return this.dirtyGroupIds.size > 0 || this.dirtySourceKeys.size > 0;
  }

  clearDirty(): void {
    this.dirtyGroupIds.clear();
    this.dirtySourceKeys.clear();
  }

  /** Takes the marks off what has been drawn. Other changes stay marked until they are on the screen. */
  clearDrawn(groupIds: Iterable<number>, sourceKeys: Iterable<string> = []): void {
    for (const id of groupIds) this.dirtyGroupIds.delete(id);
    for (const key of sourceKeys) this.dirtySourceKeys.delete(key);
  }

  /** Starts anew with nested groups, or with groups that only name their parents. */
  replaceAll(groups: readonly GroupNode[]): void {
    const isNested = groups.some(({ children = [] }) => children.length > 0);
    const indexed = isNested ? indexNestedGroups(groups) : nestFlatGroups(groups);
    // A new map is made, because the old one may be the page's, which goes on using it.
    this.sourceMap = new Map(indexed.sourceEntries.map(({ key, thumb }) => [key, thumb]));
    this.dirtySourceKeys = new Set(indexed.dirtySourceKeys);
    this.rootGroupIds = indexed.rootGroupIds;
    this.groupsById = buildGroupRecords(indexed.nodes, indexed.rootGroupIds);
    this.dirtyGroupIds = new Set(this.groupsById.keys());
  }

  /** Moves groups between the lists of their parents. Their own records still name the old parent afterwards. */
  applyGroupParentRelocations(moves: readonly { groupId: number; parentId: number }[]): void {
    for (const { groupId, parentId } of moves) {
      const record = this.groupsById.get(groupId);
      if (!record || record.parentId === parentId) continue;
      const isToTop = isTopLevelParent(parentId);
      if (!isToTop || isTopLevelParent(record.parentId)) this.removeRootGroupIds([groupId]);
      this.removeChildGroupId(record.parentId, groupId);
      if (isToTop && !this.rootGroupIds.includes(groupId)) {
        // The group takes its place by the kind that it becomes.
        const moved = { get: (id: number) => (id === groupId ? { ...record, parentId } : this.groupsById.get(id)) };
        this.rootGroupIds = placeRootGroupId(this.rootGroupIds, groupId, undefined, moved);
      } else if (!isToTop && !this.groupsById.get(parentId)?.childGroupIds.includes(groupId)) {
        this.insertChildGroupId(parentId, groupId);
      }
    }
  }

  patchGroups(patches: readonly GroupPatch[]): void {
    for (const patch of patches) {
      const record = this.groupsById.get(patch.groupId);
      if (!record) continue;
      const changes = PATCHED_FIELDS.filter((field) => patch[field] !== undefined).map((field) => [
        field,
        patch[field],
      ]);
      this.groupsById.set(patch.groupId, { ...record, ...Object.fromEntries(changes) });
      this.dirtyGroupIds.add(patch.groupId);
    }
  }

  putGroupRecord(record: SourceGroupRecord): void {
    this.groupsById.set(record.groupId, record);
  }

  insertRootGroupId(groupId: number, order?: number): void {
    this.rootGroupIds = placeRootGroupId(this.rootGroupIds, groupId, order, this.groupsById);
  }

  appendRootGroupId(groupId: number): void {
    this.insertRootGroupId(groupId);
  }

  insertChildGroupId(parentId: number, childId: number, order?: number): void {
    const parent = this.groupsById.get(parentId);
    if (!parent) return;
    const childGroupIds = insertIdByOrder(parent.childGroupIds, childId, order, this.groupsById);
    this.patchGroups([{ groupId: parentId, childGroupIds }]);
  }

  removeChildGroupId(parentId: number, childId: number): void {
    const childGroupIds = this.groupsById.get(parentId)?.childGroupIds;
    if (!childGroupIds?.includes(childId)) return;
    this.patchGroups([{ groupId: parentId, childGroupIds: childGroupIds.filter((id) => id !== childId) }]);
  }

  removeRootGroupIds(groupIds: readonly number[]): void {
    this.rootGroupIds = this.rootGroupIds.filter((id) => !groupIds.includes(id));
  }

  /** Forgets a group with everything below it, but not the sources. */
  purgeGroupRecord(groupId: number): void {
    const record = this.groupsById.get(groupId);
    this.groupsById.delete(groupId);
    this.dirtyGroupIds.delete(groupId);
    for (const id of record?.childGroupIds ?? []) this.purgeGroupRecord(id);
  }

  deleteSourceKey(key: string): void {
    this.sourceMap.delete(key);
    this.dirtySourceKeys.delete(key);
  }

  patchSources(patches: readonly SourcePatch[]): void {
    for (const patch of patches) {
      const old = this.sourceMap.get(patch.key);
      const next = 'value' in patch ? patch.value : old && { ...old, ...patch.partial };
      if (!next) continue;
      this.sourceMap.set(patch.key, next);
      this.dirtySourceKeys.add(patch.key);
    }
  }

  patchSource(key: string, partial: Partial<SourceThumb>): void {
    this.patchSources([{ key, partial }]);
  }

  classifySourceThumbMapDiff(
    previous: ReadonlyMap<string, SourceThumb>,
    next: ReadonlyMap<string, SourceThumb>,
  ): SourceThumbDiff {
    return classifySourceThumbMapDiff(previous, next);
  }

  /** Applies what has changed in sources that both maps have. */
  applySourceThumbFieldChanges(
    previous: ReadonlyMap<string, SourceThumb>,
    next: ReadonlyMap<string, SourceThumb>,
  ): { structureChanged: boolean; diff: SourceThumbDiff } {
    const diff = classifySourceThumbMapDiff(previous, next);
    this.patchSources(diff.changed);
    return { structureChanged: isStructureChange(diff), diff };
  }
}
