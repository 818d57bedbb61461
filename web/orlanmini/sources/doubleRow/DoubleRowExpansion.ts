import type { GroupSection } from '../model/groupSections';
import type { SourceDisplay } from '../model/records';
import { type DoubleRowInputs, visibleGroupIdsFromScroll } from '../rows/doubleRowRows';
import { runOnFrame, runOnIdle } from '../rows/listViewport';

/** With more groups than this, the list opens and changes them bit by bit. */
export const STAGED_EXPAND_THRESHOLD = 64;
/** How many groups are opened at once when the page has nothing else to do. */
export const EXPAND_BATCH_SIZE = 800;
/** How many open groups change between cards and rows in one animation frame. */
export const PROMOTE_BATCH_SIZE = 400;
const EXPAND_IDLE_TIMEOUT_MS = 48;

/** A command to open exactly these groups. It is carried out once for each revision. */
export interface BulkGroupExpandCommand {
  revision: number;
  groupIds: readonly number[];
}

export interface DoubleRowExpansionInputs
  extends Pick<DoubleRowInputs, 'leafGroups' | 'columns' | 'sourceDisplay' | 'getLeafSources'> {
  /** The signature of the groups and sources, by `sectionSignature`. */
  leafStructureSig: string;
  /** How far the list is scrolled, and how much of it is in view. */
  getViewport(): { scrollTop: number; viewportHeight: number };
  /** Whether every group is open at first, and not only the topmost. */
  seedAllGroups?: boolean;
  bulkGroupExpandCommand?: BulkGroupExpandCommand;
  isViewFilterActive?: boolean;
}

/** Takes the first entries out of a queue. */
function takeFirst(queue: Set<number>, count: number): number[] {
  const taken = [...queue].slice(0, count);
  for (const id of taken) queue.delete(id);
  return taken;
}

/** Takes these entries out of a queue, as far as it has them. */
const takeThese = (queue: Set<number>, ids: readonly number[]): number[] => ids.filter((id) => queue.delete(id));

const withAll = (set: ReadonlySet<number>, ids: Iterable<number>): ReadonlySet<number> => new Set([...set, ...ids]);

/**
 * Knows which groups of the list with two columns are open. A thousand groups would hold up the page if they all opened
 * at once, or all changed between cards and rows. So those on the screen come first, and the others when there is time.
 */
export class DoubleRowExpansion {
  expandedSet: ReadonlySet<number>;
  /** Rises when very many groups have opened or closed, so that most rows have another height. */
  bulkCount = 0;
  /** The old look, for groups that have not changed yet between cards and rows, and the groups that have. */
  displayOverride: SourceDisplay | undefined;
  promotedSet: ReadonlySet<number> = new Set();
  private isSeeded: boolean;
  private bulkRevision: number | undefined;
  private sourceDisplay: SourceDisplay | undefined;
  /** The signature of the groups that were last seen under the filter. */
  private filterSignature: string | undefined;
  private readonly toExpand = new Set<number>();
  private readonly toPromote = new Set<number>();
  private cancelExpandStep: (() => void) | undefined;
  private cancelPromoteStep: (() => void) | undefined;

  constructor(
    initialExpandedGroupIds: readonly number[] | undefined,
    private readonly redraw: () => void,
  ) {
    this.expandedSet = new Set(initialExpandedGroupIds);
    this.isSeeded = initialExpandedGroupIds !== undefined;
  }

  get isExpandStaging(): boolean {
    return this.cancelExpandStep !== undefined;
  }

  /** Takes in the groups, a command, the filter and the look of the list, before it is drawn with them. */
  follow(inputs: DoubleRowExpansionInputs): void {
    this.followGroups(inputs);
    this.followFilter(inputs);
    this.followDisplay(inputs);
  }

  toggle(groupId: number): void {
    this.toExpand.delete(groupId);
    this.toPromote.delete(groupId);
    const next = new Set(this.expandedSet);
    if (!next.delete(groupId)) {
      next.add(groupId);
      if (this.displayOverride) this.promotedSet = withAll(this.promotedSet, [groupId]);
    }
    this.expandedSet = next;
    this.redraw();
  }

  /** Changes these groups now, because the list has been scrolled to them. */
  promoteViewportGroupIds(groupIds: readonly number[]): void {
    const opened = takeThese(this.toExpand, groupIds);
    if (opened.length > 0) this.expandedSet = withAll(this.expandedSet, opened);
    const promoted = takeThese(this.toPromote, groupIds);
    if (promoted.length > 0) this.promotedSet = withAll(this.promotedSet, promoted);
    if (this.displayOverride && this.toPromote.size === 0) this.endPromotion();
    if (opened.length + promoted.length > 0) this.redraw();
  }

  /** Ends all tasks that are still to come. */
  dispose(): void {
    this.endStaging();
    this.endPromotion();
  }

  private followGroups(inputs: DoubleRowExpansionInputs): void {
    const { leafGroups, seedAllGroups, bulkGroupExpandCommand: command } = inputs;
    if (command && command.revision !== this.bulkRevision) {
      this.bulkRevision = command.revision;
      this.isSeeded = true;
      this.applyTarget(command.groupIds, inputs);
    } else if (leafGroups.length > 0 && !this.isSeeded) {
      this.isSeeded = true;
      const groupIds = leafGroups.map(({ groupId }) => groupId);
      this.applyTarget(seedAllGroups ? groupIds : groupIds.slice(0, 1), inputs);
    } else if (leafGroups.length > 0) {
      this.dropOthers(leafGroups);
    }
  }

  private dropOthers(leafGroups: readonly GroupSection[]): void {
    const present = new Set(leafGroups.map(({ groupId }) => groupId));
    for (const queue of [this.toExpand, this.toPromote]) {
      for (const id of queue) if (!present.has(id)) queue.delete(id);
    }
    const kept = [...this.expandedSet].filter((id) => present.has(id));
    if (kept.length < this.expandedSet.size) this.expandedSet = new Set(kept);
  }

  /** Opens whatever a search finds, so that it can be seen. */
  private followFilter({ leafGroups, leafStructureSig, isViewFilterActive }: DoubleRowExpansionInputs): void {
    const signature = isViewFilterActive ? leafStructureSig : undefined;
    const isNew = signature !== undefined && signature !== this.filterSignature;
    this.filterSignature = signature;
    if (isNew && leafGroups.some(({ groupId }) => !this.expandedSet.has(groupId))) {
      this.expandedSet = withAll(
        this.expandedSet,
        leafGroups.map(({ groupId }) => groupId),
      );
    }
  }

  private applyTarget(groupIds: readonly number[], inputs: DoubleRowExpansionInputs): void {
    this.endStaging();
    if (groupIds.length === 0) this.endPromotion();
    if (groupIds.length <= STAGED_EXPAND_THRESHOLD) {
      if (this.expandedSet.size > STAGED_EXPAND_THRESHOLD) this.bulkCount += 1;
      this.expandedSet = new Set(groupIds);
      return;
    }
    const visible = this.listVisible(inputs, inputs.getViewport());
    const isFirst = (id: number) => this.expandedSet.has(id) || visible.has(id);
    for (const id of groupIds) if (!isFirst(id)) this.toExpand.add(id);
    this.expandedSet = new Set(groupIds.filter(isFirst));
    if (this.toExpand.size > 0) this.scheduleExpandStep();
    else this.bulkCount += 1;
  }

  private listVisible(
    inputs: DoubleRowExpansionInputs,
    viewport: ReturnType<DoubleRowExpansionInputs['getViewport']>,
  ): ReadonlySet<number> {
    const getSourceCount = ({ sources }: GroupSection) => sources.length;
    const { expandedSet } = this;
    return new Set(visibleGroupIdsFromScroll({ ...inputs, ...viewport, expandedSet, getSourceCount }));
  }

  private scheduleExpandStep(): void {
    this.cancelExpandStep = runOnIdle(() => {
      this.cancelExpandStep = undefined;
      this.expandedSet = withAll(this.expandedSet, takeFirst(this.toExpand, EXPAND_BATCH_SIZE));
      if (this.toExpand.size > 0) this.scheduleExpandStep();
      else this.bulkCount += 1;
      this.redraw();
    }, EXPAND_IDLE_TIMEOUT_MS);
  }

  private endStaging(): void {
    this.cancelExpandStep?.();
    this.cancelExpandStep = undefined;
    this.toExpand.clear();
  }

  private followDisplay(inputs: DoubleRowExpansionInputs): void {
    const previous = this.sourceDisplay;
    this.sourceDisplay = inputs.sourceDisplay;
    if (previous === undefined || previous === inputs.sourceDisplay) return;
    this.endPromotion();
    if (this.expandedSet.size <= STAGED_EXPAND_THRESHOLD) return;
    // A list with another look begins at its top.
    const { viewportHeight } = inputs.getViewport();
    const visible = this.listVisible({ ...inputs, sourceDisplay: previous }, { scrollTop: 0, viewportHeight });
    for (const id of this.expandedSet) if (!visible.has(id)) this.toPromote.add(id);
    if (this.toPromote.size === 0) return;
    this.displayOverride = previous;
    this.promotedSet = new Set([...visible].filter((id) => this.expandedSet.has(id)));
    this.schedulePromoteStep();
  }

  private schedulePromoteStep(): void {
    this.cancelPromoteStep = runOnFrame(() => {
      this.promotedSet = withAll(this.promotedSet, takeFirst(this.toPromote, PROMOTE_BATCH_SIZE));
      if (this.toPromote.size > 0) this.schedulePromoteStep();
      else this.endPromotion();
      this.redraw();
    });
  }

  private endPromotion(): void {
    this.cancelPromoteStep?.();
    this.cancelPromoteStep = undefined;
    this.toPromote.clear();
    this.displayOverride = undefined;
    this.promotedSet = new Set();
  }
}
