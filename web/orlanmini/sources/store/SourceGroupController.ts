/*
 * Writes changes of groups and sources to one store and then chooses how much of the list has to
 * be drawn anew. With the panel style 'big' a change of groups raises the group data revision, and
 * with any other style the mounted tree is patched or read again from the store. What a patch
 * changes can only be seen against the old records, so the methods compare first, write second and
 * redraw last. Visible rows are worked out by a tracker, which reaches the store, the filter, the
 * tree and the editor panes through one shared context.
 */
import { collectNestedGroups } from '../model/groupSets';
import { buildGroupTreeData, type GroupTreeNode } from '../model/groupTree';
import {
  BUILTIN_PARENT_ID,
  DEFAULT_PANEL_STYLE,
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
import { groupSignals } from '../model/signalRecords';
import { makeSourceKey } from '../model/sourceKeys';
import type { ViewFilter } from '../rows/filterGroups';
import type { ViewportSnapshot, VisibleSet } from '../rows/visibleRange';
import { cropIdsDiffer, isStructureChange } from './compareThumbs';
import { GroupDataRevisions } from './GroupDataRevisions';
import { type AppliedTreePatches, GroupTreeHost, type TreeHost } from './GroupTreeHost';
import { GroupViewFilter } from './GroupViewFilter';
import { childGroupInsertIndex, groupsWithMemberChange, hasChildListChange, isNameOnlyChange } from './groupChanges';
import { insertIdByOrder, toSourceRefs, withOrder } from './groupRecords';
import { ModalViewport } from './ModalViewport';
import type { TreePatch } from './patchDisplayTree';
import { SourceGroupStore } from './SourceGroupStore';
import {
  type ControllerContext,
  type ViewportDebugSnapshot,
  type VisibleFlush,
  type VisibleListData,
  VisibleRangeTracker,
} from './VisibleRangeTracker';

type SourceMap = Map<string, SourceThumb>;
type OnRevision = (revision: number) => void;

export interface SourceSyncResult {
  /**
   * Can be true only in the result of `updateSourcesChange`. The other methods here give false,
   * even if sources were added.
   */
  structureChanged: boolean;
  diff: SourceThumbDiff;
}

/** Changed sources, under whatever key the page has for them. */
export type SourceThumbChanges = ReadonlyMap<unknown, SourceThumb> | Readonly<Record<string, SourceThumb>>;

/**
 * This one object is handed to every caller of `syncSourceThumbMap`, so nobody may change it.
 */
const NO_DIFF: SourceThumbDiff = { changed: [], added: [], removed: [] };
const isEmptyDiff = ({ changed, added, removed }: SourceThumbDiff) =>
  changed.length + added.length + removed.length === 0;

/** The panel style whose list has two columns. In all others the list has one. */
export const DOUBLE_ROW_PANEL_STYLE = 'big';

/**
 * Takes every change of the groups and sources of one list, and has as little as possible drawn anew for it. The views
 * are handed no data: they read it here again when one of five revisions has risen.
 */
export class SourceGroupController {
  /**
   * The order of these fields matters, because they are set from top to bottom: the tree host is
   * built with the store, and the context collects the objects above it.
   */
  readonly protocol = new SourceGroupStore();
  readonly viewFilter = new GroupViewFilter();
  readonly singleTree = new GroupTreeHost(this.protocol);
  readonly groupDataRevision = new GroupDataRevisions();
  /**
   * A second name for the same object, not a second counter.
   */
  readonly doubleRow = this.groupDataRevision;
  readonly modal = new ModalViewport();
  readonly ctx: ControllerContext = {
    protocol: this.protocol,
    viewFilter: this.viewFilter,
    singleTree: this.singleTree,
    doubleRow: this.doubleRow,
    modal: this.modal,
    // A function and not a value, because the style can change later and `panelStyle` is not set
    // yet while this object is built.
    isDoubleRowLayout: () => this.isDoubleRowLayout(),
  };
  readonly viewport = new VisibleRangeTracker(this.ctx);
  private panelStyle: string = DEFAULT_PANEL_STYLE;

  // The look of the list, and its revisions.

  setPanelStyle(style: string): void {
    // Only notes the style. No revision rises and no tree is built, but from now on changes take
    // the path of the other layout.
    this.panelStyle = style;
  }

  isDoubleRowLayout(): boolean {
    return this.panelStyle === DOUBLE_ROW_PANEL_STYLE;
  }

  setOnVisibleRevision(callback?: OnRevision): void {
    this.viewport.setOnVisibleRevision(callback);
  }

  setOnGroupDataRevision(callback?: OnRevision): void {
    this.groupDataRevision.setOnGroupDataRevision(callback);
  }

  setOnFlatDataRevision(callback?: OnRevision): void {
    // Both setters fill the same single place, so the callback that is set later replaces the
    // earlier one.
    this.setOnGroupDataRevision(callback);
  }

  setOnViewFilterRevision(callback?: OnRevision): void {
    this.viewFilter.setOnViewFilterRevision(callback);
  }

  setOnViewportDebug(callback?: (debug: ViewportDebugSnapshot) => void): void {
    this.viewport.setOnViewportDebug(callback);
  }

  getGroupDataRevision(): number {
    return this.groupDataRevision.getGroupDataRevision();
  }

  getFlatDataRevision(): number {
    return this.getGroupDataRevision();
  }

  getViewFilterRevision(): number {
    return this.viewFilter.getViewFilterRevision();
  }

  getStructureRevision(): number {
    return this.singleTree.getStructureRevision();
  }

  getTreeRevision(): number {
    return this.singleTree.getTreeRevision();
  }

  getVisibleRevision(): number {
    return this.viewport.getVisibleRevision();
  }

  bumpGroupDataRevision(): void {
    this.groupDataRevision.bumpFlatData();
  }

  bumpGroupDataFullRevision(): void {
    // Does the same as `bumpGroupDataRevision`: either call raises the one number by 1.
    this.groupDataRevision.bump();
  }

  // What the views read.

  getViewFilter(): ViewFilter {
    return this.viewFilter.getViewFilter();
  }

  setViewFilter(filter: Partial<ViewFilter>): void {
    this.viewFilter.setViewFilter(filter);
  }

  getSource(key: string): SourceThumb | undefined {
    return this.protocol.getSource(key);
  }

  getSourceMapSize(): number {
    return this.protocol.getSourceMapSize();
  }

  getGroupRecord(groupId: number): SourceGroupRecord | undefined {
    return this.protocol.getGroupRecord(groupId);
  }

  /** Gives the sources of a group at this moment. One that did not change has the same record as before. */
  getGroupSignals(groupId: number): SignalRecord[] {
    // The node carries only the id, so the sources have to come from the store's record of the
    // group.
    return groupSignals(this.protocol.materializeGroupNode<Pick<GroupNode, 'groupId' | 'sourceList'>>({ groupId }));
  }

  materializeGroupNode(node: GroupNode, options?: MaterializeOptions): GroupNode {
    return this.protocol.materializeGroupNode(node, options);
  }

  materializeNestedGroups(options?: MaterializeOptions): GroupNode[] {
    return this.protocol.materializeNestedGroups(options);
  }

  materializeDisplayGroups(): readonly GroupNode[] {
    return this.viewFilter.materializeDisplayGroups(() => this.protocol.materializeNestedGroups());
  }

  materializeVisibleSignals(): SignalRecord[] {
    return this.protocol.materializeVisibleSignals(this.getLastVisible().sourceKeys);
  }

  // What is on the screen.

  getLastVisible(): VisibleSet {
    return this.viewport.getLastVisible();
  }

  getLastFlush(): VisibleFlush {
    return this.viewport.getLastFlush();
  }

  getViewportSnapshot(): ViewportSnapshot | undefined {
    return this.viewport.getViewportSnapshot();
  }

  getViewportDebugSnapshot(): ViewportDebugSnapshot {
    return this.viewport.getViewportDebugSnapshot();
  }

  getVisibleListData(): VisibleListData {
    return this.viewport.getVisibleListData();
  }

  setViewport(snapshot: ViewportSnapshot): void {
    this.viewport.setViewport(snapshot);
  }

  scheduleVisibleRefresh(): void {
    this.viewport.scheduleVisibleRefresh();
  }

  flushVisibleRefresh(): VisibleFlush {
    return this.viewport.flushVisibleRefresh();
  }

  setModalPanelViewport(side: 'left' | 'right', sourceKeys: readonly string[]): void {
    this.modal.setModalPanelViewport(side, sourceKeys);
    // The tracker is told only after the new keys are stored, since it reads them through the
    // shared context. Clearing the panes does not tell it.
    this.viewport.afterModalPanelViewportSync();
  }

  clearModalViewport(): void {
    this.modal.clearModalViewport();
  }

  getModalVisibleSourceKeys(): ReadonlySet<string> {
    return this.modal.getModalVisibleSourceKeys();
  }

  // The displayed tree.

  registerTreeHost(host: TreeHost): void {
    this.singleTree.registerTreeHost(host);
  }

  unregisterTreeHost(): void {
    this.singleTree.unregisterTreeHost();
  }

  resetTreeFromStore(): void {
    // Raises the tree revision if a list is mounted, but leaves the structure revision alone,
    // unlike `rebuildTree`.
    this.singleTree.resetTreeFromStore();
  }

  planTreePatchesBeforeUpdate(patches: readonly GroupPatch[]): TreePatch[] {
    return this.singleTree.planTreePatchesBeforeUpdate(patches);
  }

  applyTreePatches(patches: readonly TreePatch[]): AppliedTreePatches {
    return this.singleTree.applyTreePatches(patches);
  }

  remountSingleTreeAfterCollapseAll(): void {
    if (!this.isDoubleRowLayout()) this.rebuildTree();
  }

  private rebuildTree(): void {
    // The old rows are given up before the new tree is shown, so that a list which reads its rows
    // at that moment does not get those of the old tree. The structure revision rises even while
    // no list is mounted.
    this.singleTree.bumpStructureRevision();
    this.singleTree.invalidateFlatCaches();
    this.singleTree.refreshDisplayFromStore();
    this.scheduleVisibleRefresh();
  }

  /** Has the list with two columns drawn anew after a change of groups. */
  private refreshDoubleRow(): void {
    this.bumpGroupDataRevision();
    this.scheduleVisibleRefresh();
  }

  /**
   * Without patches the tree is read again from the store, and with patches only those are
   * applied. In two columns the patches play no part. The group data revision rises here only in
   * two columns, so with one column it is up to the caller to raise it.
   */
  bumpFullStructureChange(patches: readonly TreePatch[] = []): void {
    if (this.isDoubleRowLayout()) {
      this.refreshDoubleRow();
    } else if (patches.length === 0) {
      this.rebuildTree();
    } else {
      this.singleTree.bumpStructureRevision();
      this.singleTree.invalidateFlatCaches();
      this.applyTreePatches(patches);
      this.scheduleVisibleRefresh();
    }
  }

  applyIncrementalTreePatches(patches: readonly TreePatch[]): void {
    this.bumpGroupDataRevision();
    // No patches means that the change could not be put into single steps, so everything is built
    // anew.
    if (patches.length === 0) {
      this.bumpFullStructureChange();
      return;
    }
    // `applyTreePatches` clears the rows only if it has patched a tree. If the tree was empty and
    // has been built from the store instead, this line is what clears them.
    this.singleTree.invalidateFlatCaches();
    this.applyTreePatches(patches);
    this.scheduleVisibleRefresh();
  }

  applyGroupParentRelocatedDisplay(): void {
    this.bumpGroupDataRevision();
    // A moved group is not patched from one place to the other. The tree is read whole from the
    // store, where the move has to be done already. The structure revision stays as it is.
    if (!this.isDoubleRowLayout()) {
      this.singleTree.invalidateFlatCaches();
      this.singleTree.refreshDisplayFromStore();
    }
    this.scheduleVisibleRefresh();
  }

  // Groups.

  replaceAll(groups: readonly GroupNode[]): void {
    // The store needs the new groups first, because the tree is then built from what it holds.
    this.protocol.replaceAll(groups);
    this.viewport.followReload();
    this.bumpFullStructureChange();
  }

  /**
   * Writes the patches without changing the displayed tree. In one column only the kept rows are
   * cleared, so a caller has to patch or rebuild the tree itself. The options matter in two
   * columns alone.
   */
  patchGroups(
    patches: readonly GroupPatch[],
    { bumpFlatData = true, bumpGroupDataRevision = bumpFlatData }: GroupPatchOptions = {},
  ): void {
    this.protocol.patchGroups(patches);
    if (this.isDoubleRowLayout()) this.groupDataRevision.bump(bumpGroupDataRevision);
    else this.singleTree.invalidateFlatCaches();
    this.scheduleVisibleRefresh();
  }

  hasGroupNamePatchEffect(patches: readonly GroupPatch[]): boolean {
    return patches.some(({ groupId, groupName }) => {
      // Compares with the stored name, so it has to be asked before the patch is written. A patch
      // with the name that the group already has, or for an unknown group, has no effect.
      const record = this.getGroupRecord(groupId);
      return !!record && groupName !== undefined && groupName !== record.groupName;
    });
  }

  /** Changes the name, the parent or the members of groups. */
  updateGroups(patches: readonly GroupPatch[]): void {
    if (patches.length === 0) return;
    const { groupsById } = this.protocol;
    // New sources are taken in as well, because a member without its source would be missing from the group.
    const isNew = (thumb: SourceThumb) => !this.getSource(makeSourceKey(thumb));
    // Patches for unknown groups are left out, so that their sources do not get into the store. Of
    // the known groups only new sources are taken: a source that the store has already keeps its
    // data.
    const known = patches.filter(({ groupId }) => groupsById.has(groupId));
    this.takeSources(known.flatMap(({ sourceList = [] }) => sourceList.filter(isNew)));

    // Only real moves are collected. A patch that repeats the present parent would otherwise have
    // the whole tree read again.
    const moves = patches.flatMap(({ groupId, parentId }) => {
      const record = groupsById.get(groupId);
      return record && parentId !== undefined && parentId !== record.parentId ? [{ groupId, parentId }] : [];
    });
    this.protocol.applyGroupParentRelocations(moves);

    const isDoubleRow = this.isDoubleRowLayout();
    // These questions compare the patches with the stored records. After `patchGroups` both would
    // be alike, and no change would be found.
    const isRename = isNameOnlyChange(patches, groupsById);
    const hasOtherChildren = hasChildListChange(patches, groupsById);
    const treePatches = isDoubleRow ? [] : this.planTreePatchesBeforeUpdate(patches);
    const groupsWithOtherMembers = isDoubleRow ? [] : groupsWithMemberChange(patches, groupsById);
    // The revision is held back here, because the branches below raise it themselves.
    this.patchGroups(patches, { bumpGroupDataRevision: false });

    // The first branch that fits wins, and the widest changes come first. With one column the
    // first two read the whole tree from the store, so a new name that comes along with a move is
    // shown as well.
    if (hasOtherChildren) {
      this.bumpFullStructureChange();
    } else if (moves.length > 0) {
      this.applyGroupParentRelocatedDisplay();
    } else if (isDoubleRow) {
      this.bumpGroupDataRevision();
    } else if (groupsWithOtherMembers.length > 0) {
      this.singleTree.resyncGroupSources(groupsWithOtherMembers);
      this.bumpGroupDataRevision();
      this.scheduleVisibleRefresh();
    } else if (isRename) {
      this.applyTreePatches(treePatches);
      this.bumpGroupDataRevision();
    } else if (treePatches.length > 0) {
      this.applyIncrementalTreePatches(treePatches);
    }
    // In both layouts a rename raises the visible revision at once, besides the refresh that
    // `patchGroups` has scheduled.
    if (isRename) this.viewport.bumpVisibleRevisionImmediate();
  }

  /** Adds groups. Known ones stay as they are, and one that comes before its parent is shown together with that. */
  appendGroups(groups: readonly GroupNode[]): void {
    const newGroups = collectNestedGroups(groups).filter(({ groupId }) => !this.getGroupRecord(groupId));
    // All new sources, those of nested groups too, are stored before any group is shown, because a
    // member without its source gets no row.
    this.takeSources(newGroups.flatMap(({ sourceList = [] }) => sourceList));
    const roots = groups.filter(({ parentId }) => isTopLevelParent(parentId));
    if (roots.length > 0) this.appendRootGroups(roots);
    // The top groups are in the store by now, so a child given along with its parent finds it. If
    // group 5 with parent 4 comes before group 4, it is stored and waits, and storing group 4
    // picks it up.
    for (const group of groups) if (!isTopLevelParent(group.parentId)) this.appendNestedGroup(group);
  }

  /** Stores a group with everything below it, and with those that have waited for it. */
  ingestGroupRecord(group: GroupNode): SourceGroupRecord | undefined {
    const { groupId, groupName, parentId, order, children = [], sourceList = [] } = group;
    if (this.getGroupRecord(groupId)) return undefined;
    this.protocol.patchSources(sourceList.map((value) => ({ key: makeSourceKey(value), value })));
    const sourceRefs = group.sourceRefs ?? toSourceRefs(sourceList);
    const record = { groupId, groupName, parentId, ...withOrder(order), childGroupIds: [], sourceRefs };
    // Stored with an empty child list before its children, so that a child that collects its
    // ancestors finds its parent. The list is filled in at the end.
    this.protocol.putGroupRecord(record);
    // A child gets the group it is nested in as its parent, whatever its own `parentId` says.
    for (const child of children) this.ingestGroupRecord({ ...child, parentId: groupId });

    const { groupsById } = this.protocol;
    // A child that was known under another parent has not been stored again and keeps that parent,
    // so it is not listed here.
    let childGroupIds = children.map((child) => child.groupId).filter((id) => groupsById.get(id)?.parentId === groupId);
    const ancestors = this.protocol.collectAncestorIds(groupId);
    for (const child of groupsById.values()) {
      // Where groups name each other as parents, the one that was there first stays where it is.
      const isWaiting = child.parentId === groupId && !ancestors.has(child.groupId);
      if (!isWaiting || childGroupIds.includes(child.groupId)) continue;
      childGroupIds = insertIdByOrder(childGroupIds, child.groupId, child.order, groupsById);
    }
    // The top level may have shown these groups until now.
    this.protocol.removeRootGroupIds(childGroupIds);
    this.protocol.patchGroups([{ groupId, childGroupIds: [...new Set(childGroupIds)] }]);
    return this.getGroupRecord(groupId);
  }

  buildAppendedGroupTreeNode(group: GroupNode, nestCrops: boolean): GroupTreeNode | undefined {
    // Read from the store and not from `group`, because groups that were waiting may have joined
    // it there. The given group serves only if the store has none.
    const [stored = group] = this.protocol.materializeSubtrees([group.groupId]);
    return buildGroupTreeData([stored], { nestCrops })[0];
  }

  /** Stores a group and gives what the tree has to do for it, or nothing if the group is known. */
  private takeIn(group: GroupNode): { removals: TreePatch[] } | undefined {
    // Groups that vanish from the top level have moved into the new one, and the tree must drop
    // them there or show them twice. If the top was 1, 5 and group 5 names the new group 4 as its
    // parent, the top becomes 1, and a removal of 5 is returned.
    const before = this.protocol.getRootGroupIds();
    if (!this.ingestGroupRecord(group)) return undefined;
    const after = new Set(this.protocol.getRootGroupIds());
    const removals = before.filter((id) => !after.has(id)).map((groupId) => ({ op: 'removeGroup', groupId }) as const);
    return { removals };
  }

  appendRootGroups(groups: readonly GroupNode[]): void {
    const nestCrops = this.singleTree.getNestCropsDefault();
    const before = this.protocol.getRootGroupIds();
    const patches: TreePatch[] = [];
    let isAnyNew = false;
    for (const group of groups) {
      const taken = this.takeIn(group);
      if (!taken) continue;
      isAnyNew = true;
      const { groupId, parentId, order } = group;
      this.protocol.insertRootGroupId(groupId, order);
      if (this.isDoubleRowLayout()) continue;
      const groupNode = this.buildAppendedGroupTreeNode(group, nestCrops);
      // The place is read after the group was inserted, so it counts the groups added before it in
      // this call. A group that is neither built in nor ordered gets no index.
      const hasPlace = parentId === BUILTIN_PARENT_ID || order !== undefined;
      const insertIndex = hasPlace ? this.protocol.getRootGroupIds().indexOf(groupId) : undefined;
      // The removals go first, since the index belongs to a top level without the groups that have
      // moved inside.
      patches.push(...taken.removals);
      if (groupNode) patches.push({ op: 'addGroup', groupNode, insertIndex });
    }
    if (!isAnyNew) return;
    // The whole order is taken over, because placing a group may have moved others as well.
    const after = this.protocol.getRootGroupIds();
    const [wasThere, isThere] = [new Set(before), new Set(after)];
    const kept = before.filter((id) => isThere.has(id));
    // Compares the old groups that are still at the top, before and after. If 1, 2, 3 became 1, 9,
    // 2, 3, their order is kept and patches will do. If it became 1, 9, 3, 2, they differ at the
    // second place, and the tree is read from the store.
    const isOrderKept = after.filter((id) => wasThere.has(id)).every((id, at) => id === kept[at]);
    if (this.isDoubleRowLayout()) this.refreshDoubleRow();
    else if (isOrderKept) this.applyIncrementalTreePatches(patches);
    else this.applyGroupParentRelocatedDisplay();
  }

  appendNestedGroup(group: GroupNode): void {
    const { groupId, parentId, order } = group;
    const taken = this.takeIn(group);
    if (!taken) return;
    if (!this.getGroupRecord(parentId)) {
      // Nothing on the screen changes. The group stays in the store until `ingestGroupRecord`
      // stores its parent and finds it by its parent id.
      if (taken.removals.length === 0) return;
      // The groups inside it are already shown at the top. It takes their place there until its own parent comes.
      this.protocol.insertRootGroupId(groupId, order);
      this.bumpFullStructureChange();
      return;
    }
    this.protocol.insertChildGroupId(parentId, groupId, order);
    if (this.isDoubleRowLayout()) {
      this.refreshDoubleRow();
      return;
    }
    const groupNode = this.buildAppendedGroupTreeNode(group, this.singleTree.getNestCropsDefault());
    const parent = this.getGroupRecord(parentId);
    if (!groupNode || !parent) {
      this.bumpFullStructureChange();
      return;
    }
    // Only members with a source have a node in the tree.
    const sourceRefs = parent.sourceRefs.filter(({ key }) => this.getSource(key));
    const position = parent.childGroupIds.indexOf(groupId);
    // `position` counts only the child groups. The sources that have a node are handed over too,
    // so that the place in the tree can allow for them.
    const insertIndex = order === undefined ? undefined : childGroupInsertIndex({ ...parent, sourceRefs }, position);
    this.applyIncrementalTreePatches([
      ...taken.removals,
      { op: 'addChildGroup', parentGroupId: parentId, groupNode, insertIndex },
    ]);
  }

  /** Removes groups with everything below them, but not their sources. */
  deleteGroups(groupIds: readonly number[]): void {
    const patches: TreePatch[] = [];
    for (const groupId of groupIds) {
      const record = this.getGroupRecord(groupId);
      // Skips unknown groups, and also a group named twice or one that went together with a group
      // above it earlier in this loop.
      if (!record) continue;
      // The group can be listed at the top or under its parent, so it is taken out of both before
      // its record goes. The parent is known only from that record.
      this.protocol.removeRootGroupIds([groupId]);
      this.protocol.removeChildGroupId(record.parentId, groupId);
      this.protocol.purgeGroupRecord(groupId);
      patches.push({ op: 'removeGroup', groupId });
    }
    if (patches.length === 0) return;
    if (this.isDoubleRowLayout()) this.refreshDoubleRow();
    else this.applyIncrementalTreePatches(patches);
  }

  deleteRootGroups(groupIds: readonly number[]): void {
    // Makes no difference between levels: a nested group is removed here as well.
    this.deleteGroups(groupIds);
  }

  /** Takes a source out of a group, and tells whether it was there. */
  deleteSourceFromGroup(groupId: number, sourceKey: string): boolean {
    const refs = this.getGroupRecord(groupId)?.sourceRefs;
    if (!refs?.some(({ key }) => key === sourceKey)) return false;
    const patches = [{ groupId, sourceRefs: refs.filter(({ key }) => key !== sourceKey) }];
    // Planned while the record still lists the source, as the removal cannot be seen afterwards.
    // In two columns the list is empty, and `applyTreePatches` then does nothing.
    const treePatches = this.isDoubleRowLayout() ? [] : this.planTreePatchesBeforeUpdate(patches);
    this.patchGroups(patches);
    this.applyTreePatches(treePatches);
    return true;
  }

  collectGroupIdsForSourceKeys(sourceKeys: readonly string[]): number[] {
    if (sourceKeys.length === 0) return [];
    const wanted = new Set(sourceKeys);
    // Looks through all groups, because a source can be a member of several. Each group is given
    // once, however many of the keys it has.
    return [...this.protocol.groupsById.values()]
      .filter(({ sourceRefs }) => sourceRefs.some(({ key }) => wanted.has(key)))
      .map(({ groupId }) => groupId);
  }

  // Sources.

  /**
   * Stores the sources that a group brings along. Other groups may list them already, without them or with other crops.
   */
  private takeSources(thumbs: readonly SourceThumb[]): void {
    // Worked out before the store is written. Only a source that is new or has other crop ids can
    // change the rows of other groups. The rest are stored without a redraw.
    const changed = thumbs.filter((thumb) => {
      const old = this.getSource(makeSourceKey(thumb));
      return !old || cropIdsDiffer(old.crops, thumb.crops);
    });
    this.protocol.patchSources(thumbs.map((value) => ({ key: makeSourceKey(value), value })));
    this.resyncGroups(this.collectGroupIdsForSourceKeys(changed.map(makeSourceKey)));
  }

  private resyncGroups(groupIds: readonly number[]): void {
    if (groupIds.length === 0) return;
    // In two columns the revision has all rows built anew, so the ids matter only for the tree,
    // where just these groups get their sources again.
    if (this.isDoubleRowLayout()) this.bumpGroupDataRevision();
    else this.singleTree.resyncGroupSources(groupIds);
    this.viewport.bumpVisibleRevisionImmediate();
  }

  resyncTreeAfterCropChanges(sourceKeys: readonly string[]): void {
    this.resyncGroups(this.collectGroupIdsForSourceKeys(sourceKeys));
  }

  resyncGroupsAfterSourcePresenceChanges(sourceKeys: readonly string[]): void {
    this.resyncGroups(this.collectGroupIdsForSourceKeys(sourceKeys));
  }

  patchSources(patches: readonly SourcePatch[]): void {
    const withOtherCrops: string[] = [];
    let hasChangedCrops = false;
    for (const patch of patches) {
      const old = this.getSource(patch.key);
      const isWhole = 'value' in patch;
      const next = isWhole ? patch.value : patch.partial;
      // A partial patch without crops, or for an unknown source, cannot alter the crops of a
      // stored one. It is left out of this check only, and still goes to the store.
      if (!isWhole && !(old && next && 'crops' in next)) continue;
      // Other crop ids mean other rows. If crops 1 and 2 become 1, 2 and 3, the groups of the
      // source are synced again. If crop 2 merely gets another name by a partial patch, the rows
      // stay, and raising the visible revision is enough.
      if (cropIdsDiffer(old?.crops, next?.crops)) withOtherCrops.push(patch.key);
      else if (!isWhole) hasChangedCrops = true;
    }
    this.protocol.patchSources(patches);
    // Has to follow the write, because the groups take their sources from the store.
    this.resyncTreeAfterCropChanges(withOtherCrops);
    if (hasChangedCrops) this.viewport.bumpVisibleRevisionImmediate();
    this.viewFilter.bumpIfFiltered();
    this.scheduleVisibleRefresh();
  }

  patchSource(key: string, partial: Partial<SourceThumb>): void {
    this.patchSources([{ key, partial }]);
  }

  classifySourceThumbMapDiff(
    previous: ReadonlyMap<string, SourceThumb>,
    next: ReadonlyMap<string, SourceThumb>,
  ): SourceThumbDiff {
    return this.protocol.classifySourceThumbMapDiff(previous, next);
  }

  applySourceThumbMapDiff({
    prevMap,
    diff,
    nextNorm,
    applyRemoved = false,
  }: {
    prevMap: ReadonlyMap<string, SourceThumb>;
    diff: SourceThumbDiff;
    nextNorm: ReadonlyMap<string, SourceThumb>;
    applyRemoved?: boolean;
  }): void {
    const changed = diff.changed.flatMap(({ key, partial }): SourcePatch[] => {
      const value = nextNorm.get(key);
      if (!value) return [];
      const hasOtherCrops = 'crops' in partial && cropIdsDiffer(prevMap.get(key)?.crops, value.crops);
      // A source with other crops is passed whole, the others with only the fields that differ. A
      // key that `nextNorm` does not have was dropped above.
      return [hasOtherCrops ? { key, value } : { key, partial }];
    });
    const patches = [...diff.added, ...changed];
    if (patches.length > 0) this.patchSources(patches);
    const removed = applyRemoved ? diff.removed : [];
    for (const key of removed) this.protocol.deleteSourceKey(key);
    // A group may list a source before it arrives, so added sources need this as much as removed
    // ones. The groups are found by their references, which therefore have to outlast the deleted
    // source.
    this.resyncGroupsAfterSourcePresenceChanges([...diff.added.map(({ key }) => key), ...removed]);
  }

  /** Takes new and changed sources. Those that are not named stay. */
  syncSourceThumbChanges(changes: SourceThumbChanges): SourceSyncResult {
    const thumbs = changes instanceof Map ? [...changes.values()] : Object.values(changes);
    // The page's keys are not used: each source gets its key from its own data. If two entries
    // lead to the same key, the later one counts.
    const nextNorm = new Map<string, SourceThumb>(thumbs.map((thumb) => [makeSourceKey(thumb), thumb]));
    // Holds only old sources that are named in the changes. So the comparison finds none that is
    // missing, and nothing counts as removed.
    const prevMap = new Map(
      [...nextNorm.keys()].flatMap((key) => {
        const old = this.getSource(key);
        return old ? [[key, old] as const] : [];
      }),
    );
    const diff = this.classifySourceThumbMapDiff(prevMap, nextNorm);
    if (!isEmptyDiff(diff)) this.applySourceThumbMapDiff({ prevMap, diff, nextNorm });
    return { structureChanged: false, diff };
  }

  /** Uses the page's own map from now on. Nothing is drawn anew for it. */
  syncSourceThumbMap(map: SourceMap): SourceSyncResult {
    this.protocol.bindSourceMap(map);
    return { structureChanged: false, diff: NO_DIFF };
  }

  /** Does the same as `syncSourceThumbMap`, unlike the store's function of this name. */
  applySourceThumbFieldChanges(_previous: ReadonlyMap<string, SourceThumb>, next: SourceMap): SourceSyncResult {
    return this.syncSourceThumbMap(next);
  }

  /** Applies what has changed, and then takes the page's own map. */
  updateSourcesChange(diff: SourceThumbDiff, nextMap: SourceMap): SourceSyncResult {
    if (isEmptyDiff(diff)) return { structureChanged: false, diff };
    // A copy, because the patches below write to the store's map while the old crops are still
    // needed for comparison.
    const prevMap = new Map(this.protocol.sourceMap);
    this.applySourceThumbMapDiff({ prevMap, diff, nextNorm: nextMap, applyRemoved: true });
    // Taken over last. If the new map were bound first, `patchSources` would compare the new crops
    // with themselves and sync no group.
    this.protocol.bindSourceMap(nextMap);
    return { structureChanged: isStructureChange(diff), diff };
  }
}

interface GroupPatchOptions {
  /**
   * If this is not given, `bumpFlatData` decides, and if neither is given, the revision rises.
   */
  bumpGroupDataRevision?: boolean;
  /** The former name of this option. */
  bumpFlatData?: boolean;
}
