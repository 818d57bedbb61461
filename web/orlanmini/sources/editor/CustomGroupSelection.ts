import { type SelectionBundle, type SignalLeaf, seedCheckedLeaves } from './sourceChoices';

export interface GroupStat {
  total: number;
  selected: number;
}

/** The state of a check box. */
export interface CheckState {
  checked: boolean;
  indeterminate: boolean;
}

const UNCHECKED: CheckState = { checked: false, indeterminate: false };
const toCheckState = (selected: number, total: number): CheckState =>
  selected === 0 || total === 0 ? UNCHECKED : { checked: selected >= total, indeterminate: selected < total };

/** Keys in the order in which they were added, each at a known position. */
class OrderedKeySet {
  readonly set: Set<string>;
  private list?: string[];

  constructor(keys: Iterable<string> = []) {
    this.set = new Set(keys);
  }

  get keys(): readonly string[] {
    this.list ??= [...this.set];
    return this.list;
  }

  /** Adds a key, and tells whether it is new. */
  add(key: string): boolean {
    if (this.set.has(key)) return false;
    this.set.add(key);
    this.list?.push(key);
    return true;
  }

  remove(key: string): boolean {
    this.list = undefined;
    return this.set.delete(key);
  }
}

interface SelectionOptions {
  initialCheckedLeafKeys?: readonly string[];
  /** Whether sources can only be taken out of the selection. */
  signalSelectionDisabled?: boolean;
  maxSelectedSources?: number;
}

/**
 * The sources that are chosen for a group, in the order in which they were chosen, and which of them are marked to be
 * taken out again. It is changed in place, as a group can have thousands, and the views follow its revisions.
 */
export class CustomGroupSelection {
  /** Rises whenever a source is chosen or taken out. */
  selectionRevision = 0;
  /** The keys of the sources that are marked to be taken out. Each change makes a new set. */
  rightCheckedSet: ReadonlySet<string> = new Set();
  readonly groupStats: ReadonlyMap<string, GroupStat>;
  readonly signalSelectionDisabled: boolean;
  private readonly maxSelectedSources: number;
  private readonly checked = new OrderedKeySet();
  private readonly listeners = new Set<() => void>();
  private changes = 0;

  constructor(
    readonly bundle: SelectionBundle,
    options: SelectionOptions = {},
  ) {
    this.signalSelectionDisabled = options.signalSelectionDisabled ?? false;
    this.maxSelectedSources = options.maxSelectedSources ?? Number.POSITIVE_INFINITY;
    this.groupStats = new Map(
      [...bundle.leafKeysByGroup].map(([groupKey, { length }]) => [groupKey, { total: length, selected: 0 }]),
    );
    for (const key of seedCheckedLeaves(options.initialCheckedLeafKeys ?? [], bundle)) this.put(key, true);
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Rises with every change. */
  readonly getChanges = (): number => this.changes;

  private announce(isSelectionChanged: boolean): void {
    if (isSelectionChanged) this.selectionRevision += 1;
    this.changes += 1;
    for (const listener of this.listeners) listener();
  }

  /** Chooses a source or takes it out, and tells whether that changed anything. One taken out loses its mark. */
  private put(key: string, isChosen: boolean): boolean {
    if (!(isChosen ? this.checked.add(key) : this.checked.remove(key))) return false;
    for (const groupKey of this.bundle.groupKeysByLeaf.get(key) ?? []) {
      const stat = this.groupStats.get(groupKey);
      if (stat) stat.selected += isChosen ? 1 : -1;
    }
    return true;
  }

  private dropMarks(): void {
    this.rightCheckedSet = new Set([...this.rightCheckedSet].filter(this.isChecked));
  }

  private putAll(keys: Iterable<string>, isChosen: boolean): void {
    let isChanged = false;
    for (const key of keys) {
      if ((!isChosen || this.canSelect(key)) && this.put(key, isChosen)) isChanged = true;
    }
    if (!isChanged) return;
    if (!isChosen) this.dropMarks();
    this.announce(true);
  }

  // The present choice.

  readonly isChecked = (key: string): boolean => this.checked.set.has(key);

  get checkedLeafCount(): number {
    return this.checked.set.size;
  }

  get totalLeafCount(): number {
    return this.bundle.allLeafKeys.length;
  }

  collectSelectedLeaves(): SignalLeaf[] {
    return this.checked.keys.flatMap((key) => this.bundle.leafByKey.get(key) ?? []);
  }

  // The check boxes: what they show, and whether they can be used. What is chosen can always be taken out.

  get leftHeaderState(): CheckState {
    if (this.signalSelectionDisabled) return UNCHECKED;
    return toCheckState(this.checkedLeafCount, Math.min(this.totalLeafCount, this.maxSelectedSources));
  }

  getGroupCheckState(groupKey: string): CheckState {
    const { selected, total } = this.groupStats.get(groupKey) ?? { selected: 0, total: 0 };
    return toCheckState(selected, total);
  }

  private canSelect(key: string): boolean {
    return this.isChecked(key) || !this.isFull();
  }

  private isFull(): boolean {
    return this.signalSelectionDisabled || this.checkedLeafCount >= this.maxSelectedSources;
  }

  isLeafDisabled(key: string): boolean {
    return !this.canSelect(key);
  }

  isGroupSelectionDisabled(groupKey: string): boolean {
    return this.isFull() && !this.groupStats.get(groupKey)?.selected;
  }

  // The changes that the operator makes.

  toggleLeaf(key: string, isChosen: boolean): void {
    if (this.bundle.leafByKey.has(key)) this.putAll([key], isChosen);
  }

  toggleGroup(groupKey: string, isChosen: boolean): void {
    this.putAll(this.bundle.leafKeysByGroup.get(groupKey) ?? [], isChosen);
  }

  /** Chooses all sources or none. The order is then that in which they are offered. */
  toggleAllLeaves(isChosen: boolean): void {
    if (isChosen && this.signalSelectionDisabled) return;
    for (const key of this.checked.keys) this.put(key, false);
    const keys = isChosen ? this.bundle.allLeafKeys.slice(0, this.maxSelectedSources) : [];
    for (const key of keys) this.put(key, true);
    this.dropMarks();
    this.announce(true);
  }

  removeFromSelected(key: string): void {
    this.toggleLeaf(key, false);
  }

  setRightCheckedSet(keys: ReadonlySet<string>): void {
    this.rightCheckedSet = keys;
    this.announce(false);
  }

  removeRightCheckedBatch(): void {
    this.putAll(this.rightCheckedSet, false);
  }
}
