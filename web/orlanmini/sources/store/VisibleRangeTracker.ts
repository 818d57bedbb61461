/*
 * Decides when the visible part of a list of groups and sources must be drawn anew, and numbers
 * each such redraw. A viewport snapshot is kept by the tracker, and an animation frame turns it
 * into the set of visible groups and sources. If changes are marked in the store, that frame also
 * compares them with this set, clears the marks of those it reports and raises the revision, which
 * tells the listener to draw. Without changes, the frame just brings the visible set up to date.
 */
import type { SourceThumb } from '../model/records';
import { computeVisibleRange, type ViewportSnapshot, type VisibleSet } from '../rows/visibleRange';
import type { GroupDataRevisions } from './GroupDataRevisions';
import type { GroupTreeHost } from './GroupTreeHost';
import type { GroupViewFilter } from './GroupViewFilter';
import type { ModalViewport } from './ModalViewport';
import type { SourceGroupStore } from './SourceGroupStore';

/** The parts of a controller that work together. */
export interface ControllerContext {
  protocol: SourceGroupStore;
  viewFilter: GroupViewFilter;
  /**
   * Read in both layouts, despite its name, as is `doubleRow`: the visible range is computed from
   * the tree's groups and the data revision of the other.
   */
  singleTree: GroupTreeHost;
  doubleRow: GroupDataRevisions;
  modal: ModalViewport;
  /**
   * Taken out of the context and called on its own, so an implementation must not rely on `this`.
   */
  isDoubleRowLayout(): boolean;
}

/** The result of looking through the marked changes. */
export interface VisibleFlush {
  /**
   * True if a marked group or source was reported by this flush, in which case `visibleRevision`
   * is the number already raised for it.
   */
  didRefresh: boolean;
  visibleRevision: number;
  touchedGroupIds: readonly number[];
  touchedSourceKeys: readonly string[];
}

export interface ViewportDebugSnapshot {
  flush: VisibleFlush;
  visible: VisibleSet;
  /**
   * Undefined until the first call of `setViewport`.
   */
  snapshot: ViewportSnapshot | undefined;
}

/**
 * A group without a record in the store is missing from `visibleGroups`, though its id still
 * stands in `groupIds`. The two lists can therefore differ in length and must not be matched by
 * index.
 */
export interface VisibleListData {
  visibleRevision: number;
  groupIds: readonly number[];
  sourceKeys: readonly string[];
  visibleGroups: readonly {
    groupId: number;
    groupName: string;
    parentId: number;
    sourceList: readonly SourceThumb[];
  }[];
}

type DebugCallback = (debug: ViewportDebugSnapshot) => void;

export const VIEWPORT_DEBUG_INTERVAL_MS = 800;

/** Reports every refresh, and of anything else only the first in 800 ms. */
export function notifyViewportDebug(
  callback: DebugCallback | undefined,
  throttle: { lastAt: number },
  flush: VisibleFlush,
  visible: VisibleSet,
  snapshot: ViewportSnapshot,
): void {
  const now = Date.now();
  // With `lastAt` at 1000, a quiet flush at 1500 is dropped, since 500 is less than 800, while one
  // at 1800 is reported. A refresh at 1500 is reported and moves `lastAt`, so the next quiet one
  // has to wait until 2300.
  if (!callback || (!flush.didRefresh && now - throttle.lastAt < VIEWPORT_DEBUG_INTERVAL_MS)) return;
  throttle.lastAt = now;
  callback({ flush, visible, snapshot });
}

/**
 * Knows what is on the screen, and has the list drawn anew only when something there has changed. It looks once in each
 * animation frame, however much has changed since the last.
 */
export class VisibleRangeTracker {
  private lastVisible: VisibleSet = { groupIds: new Set(), sourceKeys: new Set(), rowStart: 0, rowEnd: 0 };
  private viewportSnapshot: ViewportSnapshot | undefined;
  private visibleRevision = 0;
  private rafId: number | undefined;
  private lastVisibleOnlyRaf: number | undefined;
  private onVisibleRevision?: (revision: number) => void;
  private onViewportDebug?: DebugCallback;
  /** Whether the whole list is drawn anew, so that no single change needs a mark. */
  private isReloaded = false;
  private readonly debugThrottle = { lastAt: 0 };
  /**
   * Has to stand below `visibleRevision`, because fields are set in the order they are written and
   * `flushOf` reads that number.
   */
  private lastFlush: VisibleFlush = this.flushOf([], [], false);

  constructor(private readonly ctx: ControllerContext) {}

  setOnVisibleRevision(callback?: (revision: number) => void): void {
    this.onVisibleRevision = callback;
  }

  setOnViewportDebug(callback?: DebugCallback): void {
    this.onViewportDebug = callback;
  }

  getVisibleRevision(): number {
    return this.visibleRevision;
  }

  getLastVisible(): VisibleSet {
    return this.lastVisible;
  }

  getLastFlush(): VisibleFlush {
    return this.lastFlush;
  }

  getViewportSnapshot(): ViewportSnapshot | undefined {
    return this.viewportSnapshot;
  }

  getViewportDebugSnapshot(): ViewportDebugSnapshot {
    return { flush: this.lastFlush, visible: this.lastVisible, snapshot: this.viewportSnapshot };
  }

  /** Notes that all groups were replaced. Otherwise each would count as changed when it is scrolled to. */
  followReload(): void {
    // Schedules nothing by itself. The flag makes the next flush take every group and source of
    // the store as changed, which stands in for the marks cleared here.
    this.isReloaded = true;
    this.ctx.protocol.clearDirty();
  }

  private hasChanges(): boolean {
    return this.isReloaded || this.ctx.protocol.hasDirty();
  }

  setViewport(snapshot: ViewportSnapshot): void {
    this.viewportSnapshot = snapshot;
    // The debug listener is called from the full flush alone, so a measured snapshot takes that
    // path even when nothing is marked.
    const isDebugged = this.onViewportDebug !== undefined && snapshot.domMeasured === true;
    if (this.hasChanges() || isDebugged) this.scheduleVisibleRefresh();
    else this.scheduleLastVisibleOnly();
  }

  afterModalPanelViewportSync(): void {
    if (this.hasChanges()) this.scheduleVisibleRefresh();
    else this.scheduleLastVisibleOnly();
  }

  scheduleVisibleRefresh(): void {
    // While a frame is pending, further calls add no second one. The handle is cleared before the
    // flush, so that a change made during it can ask for another frame.
    this.rafId ??= requestAnimationFrame(() => {
      this.rafId = undefined;
      this.flushVisibleRefresh();
    });
  }

  scheduleLastVisibleOnly(): void {
    this.lastVisibleOnlyRaf ??= requestAnimationFrame(() => {
      this.lastVisibleOnlyRaf = undefined;
      // Reads the snapshot when the frame runs, so after several calls of `setViewport` the latest
      // one counts.
      if (this.viewportSnapshot) this.updateLastVisibleFromSnapshot(this.viewportSnapshot);
    });
  }

  updateLastVisibleFromSnapshot(snapshot: ViewportSnapshot): void {
    this.lastVisible = this.computeVisibleFromSnapshot(snapshot);
    this.lastFlush = this.flushOf([], [], false);
  }

  computeVisibleFromSnapshot(snapshot: ViewportSnapshot): VisibleSet {
    const { protocol, viewFilter, singleTree, doubleRow, isDoubleRowLayout } = this.ctx;
    const isFiltered = viewFilter.isActive();
    // With a filter, both revisions go into the key, such as `7/3`, so that it differs when either
    // the data or the filter has changed.
    const revision = doubleRow.getGroupDataRevision();
    return computeVisibleRange({
      snapshot,
      isSingleTree: !isDoubleRowLayout(),
      isFiltered,
      nestedGroups: isFiltered
        ? singleTree.getNestedGroupsForViewport(`${revision}/${viewFilter.getViewFilterRevision()}`, {}, (groups) =>
            viewFilter.materializeDisplayGroups(() => groups),
          )
        : singleTree.getNestedGroupsForViewport(revision),
      flatRowsCache: singleTree.flatRowsCache,
      // A filtered group is given as it is, with the sources that the filter has left.
      materializeGroupNode: (group) => (isFiltered ? group : protocol.materializeGroupNode(group)),
      structureRevision: singleTree.getStructureRevision(),
      treeRevision: singleTree.getTreeRevision(),
    });
  }

  /** Has all that is on the screen drawn anew. Groups beyond it stay marked. */
  bumpVisibleRevisionImmediate(): void {
    const { protocol } = this.ctx;
    // Before the first snapshot it is unknown what is shown, so every marked group counts as
    // drawn.
    const isDrawn = (id: number) => !this.viewportSnapshot || this.lastVisible.groupIds.has(id);
    protocol.clearDrawn([...protocol.dirtyGroupIds].filter(isDrawn));
    this.bump();
  }

  private bump(): void {
    // Raised before the call, so that a listener asking for `getVisibleRevision` gets the same
    // number it was given.
    this.visibleRevision += 1;
    this.onVisibleRevision?.(this.visibleRevision);
  }

  private flushOf(
    touchedGroupIds: readonly number[],
    touchedSourceKeys: readonly string[],
    didRefresh = touchedGroupIds.length + touchedSourceKeys.length > 0,
  ): VisibleFlush {
    return { didRefresh, visibleRevision: this.visibleRevision, touchedGroupIds, touchedSourceKeys };
  }

  /** Raises the visible revision if a marked change is on the screen. All other changes stay marked until they are. */
  flushVisibleRefresh(): VisibleFlush {
    const { protocol } = this.ctx;
    const snapshot = this.viewportSnapshot;
    if (!snapshot && !this.hasChanges()) return this.flushOf([], []);

    // Must come before the filtering below, which would otherwise test the changes against the
    // previous screen.
    if (snapshot) this.lastVisible = this.computeVisibleFromSnapshot(snapshot);
    // Until the list has said what it shows, everything may be on the screen.
    const changedGroups = [...(this.isReloaded ? protocol.groupsById.keys() : protocol.dirtyGroupIds)];
    // Both lists are copied into arrays, so they hold still when `clearDrawn` takes marks away.
    const changedSources = [...(this.isReloaded ? protocol.sourceMap.keys() : protocol.dirtySourceKeys)];
    this.isReloaded = false;
    const groupIds = changedGroups.filter((id) => !snapshot || this.lastVisible.groupIds.has(id));
    const sourceKeys = snapshot ? this.pickTouchedSourceKeys(changedSources) : changedSources;
    // After a reload with groups 1, 2 and 3, of which only 2 is visible, `groupIds` is [2] and a
    // revision of 4 becomes 5.
    if (groupIds.length + sourceKeys.length > 0) {
      protocol.clearDrawn(groupIds, sourceKeys);
      this.bump();
    }
    // Built after the bump so that it carries the new revision. A listener called by the bump
    // still finds the previous flush in `getLastFlush`.
    this.lastFlush = this.flushOf(groupIds, sourceKeys);
    if (snapshot) {
      notifyViewportDebug(this.onViewportDebug, this.debugThrottle, this.lastFlush, this.lastVisible, snapshot);
    }
    return this.lastFlush;
  }

  private pickTouchedSourceKeys(changed: string[]): string[] {
    const { protocol, modal, isDoubleRowLayout } = this.ctx;
    const { groupIds, sourceKeys } = this.lastVisible;
    // With nothing known to be visible, no change can be ruled out, so all of them count.
    if (groupIds.size === 0 && sourceKeys.size === 0) return changed;
    let visible: ReadonlySet<string> = sourceKeys;
    // Here the visible set names groups but no sources, so the members of those groups are taken
    // as visible. A group without a record adds none.
    if (isDoubleRowLayout() && sourceKeys.size === 0) {
      const refs = [...groupIds].flatMap((id) => protocol.getGroupRecord(id)?.sourceRefs ?? []);
      visible = new Set(refs.map(({ key }) => key));
    }
    // The modal gets the visible changes and the full list. The keys it returns are the ones that
    // the flush reports and clears.
    return modal.mergeModalTouchedSourceKeys(
      changed.filter((key) => visible.has(key)),
      changed,
    );
  }

  getVisibleListData(): VisibleListData {
    const { protocol } = this.ctx;
    const { groupIds, sourceKeys } = this.lastVisible;
    return {
      visibleRevision: this.visibleRevision,
      groupIds: [...groupIds],
      sourceKeys: [...sourceKeys],
      visibleGroups: [...groupIds].flatMap((id) => {
        const record = protocol.getGroupRecord(id);
        if (!record) return [];
        const { groupId, groupName, parentId } = record;
        return [{ groupId, groupName, parentId, sourceList: protocol.materializeSourceList(record) }];
      }),
    };
  }
}
