// Works out which groups and sources are on the screen, from how far the list has been scrolled.
import { type CardStyle, type GroupNode, SourceDisplay } from '../model/records';
import { groupSignals } from '../model/signalRecords';
import { makeSourceKey, parseSourceTreeKey, sourceKeyOfRow } from '../model/sourceKeys';
import {
  GROUP_GAP,
  GROUP_HEADER_HEIGHT,
  groupSourceUnits,
  HEADER_GRID_GAP,
  type SourceUnit,
  UNIT_GAP,
  unitHeightFor,
  unitKeyOf,
} from './doubleRowRows';
import type { FlatRowsCache } from './FlatRowsCache';
import type { FlatGroupRow } from './treeRows';

/** What a list tells of itself when it has been scrolled or has changed. */
export interface ViewportSnapshot {
  layout?: 'doubleRow' | 'singleTree';
  scrollTop: number;
  viewportHeight: number;
  sourceDisplay?: SourceDisplay;
  cardStyle?: CardStyle;
  /** The open groups and sources of the tree. */
  expandedKeys?: readonly string[];
  /** The open groups of the list with two columns, and the keys of the sources whose crops are open there. */
  expandedGroupIds?: readonly number[];
  expandedUnitKeys?: readonly string[];
  columns?: number;
  /** Whether the elements on the screen were looked at. */
  domMeasured?: boolean;
  domGroupIds?: readonly number[];
  domSourceKeys?: readonly string[];
}

export interface VisibleSet {
  groupIds: Set<number>;
  /** The keys of the visible sources. Crops have none here. */
  sourceKeys: Set<string>;
  /** The numbers of the first and the last row, or 0 and 0 without any. */
  rowStart: number;
  rowEnd: number;
}

/** Gathers what is visible while the rows are gone through from top to bottom. */
function startVisibleSet() {
  const visible: VisibleSet = { groupIds: new Set(), sourceKeys: new Set(), rowStart: 0, rowEnd: 0 };
  const add = (row: number, groupId: number, sourceKeys: readonly string[]) => {
    if (visible.groupIds.size === 0) visible.rowStart = row;
    visible.rowEnd = row;
    visible.groupIds.add(groupId);
    for (const key of sourceKeys) visible.sourceKeys.add(key);
  };
  return { visible, add };
}

export function computeVisibleRows({
  rows,
  offsets,
  scrollTop,
  viewportHeight,
  bufferRows = 2,
}: {
  rows: readonly FlatGroupRow[];
  offsets: readonly number[];
  scrollTop: number;
  viewportHeight: number;
  /** How many rows beyond both edges count as visible. */
  bufferRows?: number;
}): VisibleSet {
  const buffer = bufferRows * (rows[0]?.height || 1);
  const top = Math.max(0, scrollTop - buffer);
  const bottom = scrollTop + viewportHeight + buffer;
  const { visible, add } = startVisibleSet();
  for (const [at, { groupId, sourceKey }] of rows.entries()) {
    if ((offsets[at + 1] ?? 0) < top) continue;
    if ((offsets[at] ?? 0) > bottom) break;
    // The source of a crop counts too, because the crop shows its signal. Its own row may be further up.
    add(at, groupId, sourceKey ? [sourceKeyOfRow(sourceKey)] : []);
  }
  return visible;
}

export type MaterializeGroup = (group: GroupNode) => GroupNode;

/** Gives the height of a group's grid, with the crops that are open. */
function gridHeight(
  units: readonly SourceUnit[],
  columns: number,
  unitHeight: number,
  isOpen: (unit: SourceUnit) => boolean,
): number {
  let height = 0;
  for (let at = 0; at < units.length; at += columns) {
    const stacked = units.slice(at, at + columns).map((unit) => 1 + (isOpen(unit) ? unit.crops.length : 0));
    height += HEADER_GRID_GAP + Math.max(...stacked) * (unitHeight + UNIT_GAP) - UNIT_GAP;
  }
  return height;
}

/**
 * Finds the groups that the list with two columns shows, from the heights of its rows. Without a list of open groups
 * all count as open. A filtered list shows no header of a group that has only child groups.
 */
export function estimateDoubleRowVisibleRange(
  nestedGroups: readonly GroupNode[],
  snapshot: ViewportSnapshot,
  materializeGroupNode: MaterializeGroup,
  isFiltered = false,
): VisibleSet {
  const { scrollTop, viewportHeight, sourceDisplay = SourceDisplay.card } = snapshot;
  const columns = Math.max(1, snapshot.columns ?? 2);
  const open = snapshot.expandedGroupIds && new Set(snapshot.expandedGroupIds);
  const openUnits = new Set(snapshot.expandedUnitKeys);
  const groupsWithOpenUnits = new Set([...openUnits].map((key) => parseSourceTreeKey(key)?.groupId));
  const unitHeight = unitHeightFor(sourceDisplay);
  const { visible, add } = startVisibleSet();
  let top = 0;
  let index = 0;

  function visit(groups: readonly GroupNode[]) {
    for (const group of groups) {
      if (top > scrollTop + viewportHeight) return;
      const { groupId, children = [] } = group;
      const { sourceList = [] } = materializeGroupNode(group);
      if (!isFiltered || sourceList.length > 0 || children.length === 0) {
        const isOpen = !open || open.has(groupId);
        const closedHeight = Math.ceil(sourceList.length / columns) * (HEADER_GRID_GAP + unitHeight);
        const height = groupsWithOpenUnits.has(groupId)
          ? gridHeight(groupSourceUnits(groupSignals({ sourceList })), columns, unitHeight, (unit) =>
              openUnits.has(unitKeyOf(groupId, unit)),
            )
          : closedHeight;
        const bottom = top + GROUP_HEADER_HEIGHT + (isOpen ? height : 0);
        const isVisible = bottom >= scrollTop && top <= scrollTop + viewportHeight;
        if (isVisible) add(index, groupId, isOpen ? sourceList.map(makeSourceKey) : []);
        top = bottom + GROUP_GAP;
        index += 1;
      }
      visit(children);
    }
  }
  visit(nestedGroups);
  return visible;
}

export function computeVisibleRange({
  snapshot,
  isSingleTree,
  isFiltered,
  nestedGroups,
  flatRowsCache,
  materializeGroupNode,
  structureRevision,
  treeRevision,
}: {
  snapshot: ViewportSnapshot;
  isSingleTree: boolean;
  isFiltered?: boolean;
  /** The groups that the list shows. A filtered list has only some of them. */
  nestedGroups: readonly GroupNode[];
  flatRowsCache: FlatRowsCache;
  materializeGroupNode: MaterializeGroup;
  structureRevision: number;
  treeRevision: number;
}): VisibleSet {
  const { scrollTop, viewportHeight, domMeasured, domGroupIds, domSourceKeys } = snapshot;
  const computed = isSingleTree
    ? computeVisibleRows({
        ...flatRowsCache.getOrBuild({ structureRevision, treeRevision, snapshot, nestedGroups }),
        scrollTop,
        viewportHeight,
      })
    : estimateDoubleRowVisibleRange(nestedGroups, snapshot, materializeGroupNode, isFiltered);
  return domMeasured ? { ...computed, groupIds: new Set(domGroupIds), sourceKeys: new Set(domSourceKeys) } : computed;
}
