import { buildGroupTreeData, type GroupTreeNode } from '../model/groupTree';
import type { GroupNode, GroupPatch, MaterializeOptions } from '../model/records';
import { FlatRowsCache } from '../rows/FlatRowsCache';
import { planTreePatches } from './groupChanges';
import { patchDisplayTree, replaceGroupSources, type TreePatch } from './patchDisplayTree';
import type { SourceGroupStore } from './SourceGroupStore';

/** What the list in one column registers while it is mounted. */
export interface TreeHost {
  getTreeData(): readonly GroupTreeNode[];
  /** Shows another tree. */
  setTreeData(tree: readonly GroupTreeNode[]): void;
  /** Tells whether crops stand below their sources. */
  getNestCrops(): boolean;
}

export interface AppliedTreePatches {
  applied: boolean;
  treeRevision: number;
  patches: readonly TreePatch[];
}

/** Keeps the tree of the mounted list in step with the store. While no list is mounted it does nothing. */
export class GroupTreeHost {
  private treeHost: TreeHost | undefined;
  private structureRevision = 0;
  private treeRevision = 0;
  readonly flatRowsCache = new FlatRowsCache();
  private viewportNestedGroupsCacheKey = '';
  private viewportNestedGroupsCache: readonly GroupNode[] | undefined;

  constructor(private readonly protocol: SourceGroupStore) {}

  isActive(): boolean {
    return this.treeHost !== undefined;
  }

  getStructureRevision(): number {
    return this.structureRevision;
  }

  getTreeRevision(): number {
    return this.treeRevision;
  }

  bumpStructureRevision(): void {
    this.structureRevision += 1;
  }

  registerTreeHost(host: TreeHost): void {
    this.treeHost = host;
  }

  unregisterTreeHost(): void {
    this.treeHost = undefined;
  }

  getNestCropsDefault(): boolean {
    return this.treeHost?.getNestCrops() ?? true;
  }

  resetTreeFromStore(): void {
    this.refreshDisplayFromStore();
  }

  refreshDisplayFromStore(): void {
    if (!this.treeHost) return;
    const groups = this.protocol.materializeNestedGroups();
    this.show(buildGroupTreeData(groups, { nestCrops: this.treeHost.getNestCrops() }));
  }

  private show(tree: readonly GroupTreeNode[]): void {
    this.treeHost?.setTreeData(tree);
    this.treeRevision += 1;
  }

  /** Gives the tree that a change can start from. An empty tree is built anew instead, and then needs no change. */
  prepareOrRefreshTreeDataBaseForPatch(): readonly GroupTreeNode[] | undefined {
    const tree = this.treeHost?.getTreeData();
    if (!tree || tree.length > 0 || this.protocol.groupsById.size === 0) return tree;
    this.refreshDisplayFromStore();
    return undefined;
  }

  planTreePatchesBeforeUpdate(patches: readonly GroupPatch[]): TreePatch[] {
    return planTreePatches(patches, this.protocol.groupsById, this.protocol.sourceMap);
  }

  /** Gives groups the sources that the store has for them. Groups that it does not know stay. */
  private withSourcesOfStore(tree: readonly GroupTreeNode[], groupIds: Iterable<number>): readonly GroupTreeNode[] {
    let patched = tree;
    for (const id of groupIds) {
      const record = this.protocol.getGroupRecord(id);
      if (!record) continue;
      patched = replaceGroupSources(
        patched,
        id,
        this.protocol.materializeSourceList(record),
        this.getNestCropsDefault(),
      );
    }
    return patched;
  }

  resyncGroupSources(groupIds: readonly number[]): void {
    const base = this.prepareOrRefreshTreeDataBaseForPatch();
    const tree = base && this.withSourcesOfStore(base, groupIds);
    if (!tree || tree === base) return;
    this.show(tree);
    this.invalidateFlatCaches();
  }

  applyTreePatches(patches: readonly TreePatch[]): AppliedTreePatches {
    const base = patches.length > 0 ? this.prepareOrRefreshTreeDataBaseForPatch() : undefined;
    if (!base) return { applied: false, treeRevision: this.treeRevision, patches };
    const patched = patchDisplayTree(base, patches, this.getNestCropsDefault());
    // Removed sources are left out here: those that stay may have another order, and crops that are members cannot be
    // taken out of a tree one by one.
    const narrowed = patches.flatMap((patch) => (patch.op === 'removeSource' ? [patch.groupId] : []));
    this.show(this.withSourcesOfStore(patched, new Set(narrowed)));
    this.invalidateFlatCaches();
    return { applied: true, treeRevision: this.treeRevision, patches };
  }

  invalidateFlatCaches(): void {
    this.flatRowsCache.invalidate();
    this.viewportNestedGroupsCacheKey = '';
    this.viewportNestedGroupsCache = undefined;
  }

  buildViewportNestedGroupsCacheKey(revision: number | string): string {
    const { rootGroupIds, groupsById } = this.protocol;
    return [this.structureRevision, this.treeRevision, revision, rootGroupIds.length, groupsById.size].join('\u0001');
  }

  /** Gives all groups, to find out which are visible. They are kept while the list is merely scrolled. */
  getNestedGroupsForViewport(
    revision: number | string,
    options?: MaterializeOptions,
    /** Leaves out what the list does not show. Whenever that changes, the revision has to be another one. */
    narrow: (groups: readonly GroupNode[]) => readonly GroupNode[] = (groups) => groups,
  ): readonly GroupNode[] {
    const cacheKey = this.buildViewportNestedGroupsCacheKey(revision);
    if (!this.viewportNestedGroupsCache || cacheKey !== this.viewportNestedGroupsCacheKey) {
      this.viewportNestedGroupsCache = narrow(this.protocol.materializeNestedGroups(options));
      this.viewportNestedGroupsCacheKey = cacheKey;
    }
    return this.viewportNestedGroupsCache;
  }
}
