/*
 * Turns nested groups into flat rows with their offsets, and holds one result, which comes back as
 * the same object until the key text or the group array is another one.
 */
import type { GroupNode } from '../model/records';
import { treeRowHeightsFor } from './rowMetrics';
import { flattenGroupRows, rowLayoutOptions, rowOffsets, type SingleTreeRow } from './treeRows';
import type { ViewportSnapshot } from './visibleRange';

interface FlatRows {
  rows: readonly SingleTreeRow[];
  offsets: readonly number[];
}

/** Keeps the last rows, so that a list that is merely scrolled does not lay them out again. */
export class FlatRowsCache {
  private entry: (FlatRows & { cacheKey: string; nestedGroups: readonly GroupNode[] }) | undefined;

  invalidate(): void {
    this.entry = undefined;
  }

  getOrBuild({
    structureRevision,
    treeRevision,
    snapshot,
    nestedGroups,
  }: {
    structureRevision: number;
    treeRevision: number;
    snapshot: ViewportSnapshot;
    nestedGroups: readonly GroupNode[];
  }): FlatRows {
    const { expandedKeys, sourceDisplay, cardStyle } = snapshot;
    const rowHeights = treeRowHeightsFor(sourceDisplay, cardStyle);
    const { group, mainSource, cropSource } = rowHeights;
    // The open keys are sorted, so their order does not matter: b, a and a, b both give "a|b".
    const cacheKey = [
      structureRevision,
      treeRevision,
      expandedKeys?.toSorted().join('|') ?? 'all',
      sourceDisplay,
      cardStyle,
      group,
      mainSource,
      cropSource,
    ].join('#');
    // Groups are compared by identity, so an array changed in place gives the old rows unless a
    // revision changes or `invalidate` is called.
    if (this.entry?.cacheKey === cacheKey && this.entry.nestedGroups === nestedGroups) return this.entry;
    const rows = flattenGroupRows({ groups: nestedGroups, expandedKeys, rowHeights });
    this.entry = { cacheKey, nestedGroups, rows, offsets: rowOffsets(rows, rowLayoutOptions(snapshot)) };
    return this.entry;
  }
}
