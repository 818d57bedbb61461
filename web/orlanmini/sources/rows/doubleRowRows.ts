// The rows of the list with two columns: a header for each group, and below an open one its sources in a grid.
import { type GroupNode, ROOT_PARENT_ID, type SourceDisplay } from '../model/records';
import { type SourceUnit, toSourceUnit } from '../model/signalRecords';
import { groupTreeKey, signalTreeKey } from '../model/sourceKeys';
import type { ListRow } from './listRow';
import { canDragFrom } from './treeRows';

const HEADER_HEIGHT = 32;
const GROUP_GAP = 12;
/** The gap above a row of sources, and between a source and its crops. */
const UNIT_GAP = 8;
const UNIT_HEIGHTS: Readonly<Record<SourceDisplay, number>> = { card: 76, list: 80 };

/** A group with its own sources only. */
export interface GroupSection {
  group: GroupNode;
  /** The names from the top down to this group. */
  titles: readonly string[];
  /** Whether the operator has made the group, which can then be changed. */
  isCustom: boolean;
}

export interface HeaderRow extends ListRow, Omit<GroupSection, 'group'> {
  kind: 'header';
  isOpen: boolean;
}

export interface GridRow extends ListRow {
  kind: 'grid';
  /** The sources of the row, one for each column. */
  slots: readonly (SourceUnit | null)[];
  /** Which slots show the crops of their source. */
  openSlots: readonly boolean[];
  canDrag: boolean;
}

export type DoubleRow = HeaderRow | GridRow;

/** Lists every group, each before its children. A search leaves out those that have only child groups. */
export const listSections = (
  groups: readonly GroupNode[],
  isSearch: boolean,
  { titles: path, isCustom: isInCustom }: Omit<GroupSection, 'group'> = { titles: [], isCustom: false },
): GroupSection[] =>
  groups.flatMap((group) => {
    const { groupName, parentId, sourceList = [], children = [] } = group;
    const shared = { titles: [...path, groupName], isCustom: isInCustom || parentId === ROOT_PARENT_ID };
    const isLeftOut = isSearch && sourceList.length === 0 && children.length > 0;
    return [...(isLeftOut ? [] : [{ group, ...shared }]), ...listSections(children, isSearch, shared)];
  });

export const unitKeyOf = (groupId: number, { main }: SourceUnit): string => signalTreeKey(groupId, main);

/** Lays out the rows of all that is open: groups by their keys, and the crops of sources by `unitKeyOf`. */
export function layOutDoubleRow(
  sections: readonly GroupSection[],
  openKeys: ReadonlySet<string>,
  sourceDisplay: SourceDisplay,
  columns = 2,
): DoubleRow[] {
  const unitHeight = UNIT_HEIGHTS[sourceDisplay];
  return sections.flatMap(({ group, titles, isCustom }): DoubleRow[] => {
    const { groupId, parentId, sourceList = [] } = group;
    const rowKey = groupTreeKey(groupId);
    const isOpen = openKeys.has(rowKey);
    const place = { height: HEADER_HEIGHT, gapBefore: GROUP_GAP };
    const rows: DoubleRow[] = [{ kind: 'header', rowKey, groupId, titles, isCustom, isOpen, ...place }];
    if (!isOpen) return rows;
    const units = sourceList.map(toSourceUnit);
    for (let first = 0; first < units.length; first += columns) {
      const slots = Array.from({ length: columns }, (_, column) => units[first + column] ?? null);
      const openSlots = slots.map((unit) => !!unit && unit.crops.length > 0 && openKeys.has(unitKeyOf(groupId, unit)));
      const stacked = Math.max(...slots.map((unit, column) => 1 + (openSlots[column] ? (unit?.crops.length ?? 0) : 0)));
      rows.push({
        kind: 'grid',
        rowKey: `grid-${groupId}-${first / columns}`,
        groupId,
        slots,
        openSlots,
        canDrag: canDragFrom(parentId, isCustom),
        height: stacked * (unitHeight + UNIT_GAP) - UNIT_GAP,
        gapBefore: UNIT_GAP,
      });
    }
    return rows;
  });
}
