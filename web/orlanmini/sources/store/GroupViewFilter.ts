import type { GroupNode } from '../model/records';
import {
  DEFAULT_VIEW_FILTER,
  filterDisplayGroups,
  isViewFilterActive,
  normalizeKeyword,
  type ViewFilter,
} from '../rows/filterGroups';

/** Keeps the filter of the list. Its revision rises when the filtered list may have changed. */
export class GroupViewFilter {
  private viewFilter: ViewFilter = { ...DEFAULT_VIEW_FILTER };
  private viewFilterRevision = 0;
  private onViewFilterRevision?: (revision: number) => void;

  setOnViewFilterRevision(callback?: (revision: number) => void): void {
    this.onViewFilterRevision = callback;
  }

  getViewFilterRevision(): number {
    return this.viewFilterRevision;
  }

  getViewFilter(): ViewFilter {
    return { ...this.viewFilter };
  }

  isActive(): boolean {
    return isViewFilterActive(this.viewFilter);
  }

  setViewFilter({ searchKeyword, signalOnly }: Partial<ViewFilter>): void {
    const old = this.viewFilter;
    const next = {
      searchKeyword: searchKeyword === undefined ? old.searchKeyword : normalizeKeyword(searchKeyword),
      signalOnly: signalOnly ?? old.signalOnly,
    };
    if (next.searchKeyword === old.searchKeyword && next.signalOnly === old.signalOnly) return;
    this.viewFilter = next;
    this.bump();
  }

  /** Gives the groups that the filter leaves. Without a filter these are the very groups that `materialize` gives. */
  materializeDisplayGroups(materialize: () => readonly GroupNode[]): readonly GroupNode[] {
    const groups = materialize();
    return this.isActive() ? filterDisplayGroups(groups, this.viewFilter) : groups;
  }

  /** Notes that sources have changed, whose names and signals decide what the filter lets pass. */
  bumpIfFiltered(): void {
    if (this.isActive()) this.bump();
  }

  private bump(): void {
    this.viewFilterRevision += 1;
    this.onViewFilterRevision?.(this.viewFilterRevision);
  }
}
