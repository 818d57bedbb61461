// The rows of the list with two columns: a header for each group, and below an open one its sources in a grid. Each row
// knows its height before it is drawn.
import type { GroupSection } from '../model/groupSections';
import { type SignalRecord, SourceDisplay } from '../model/records';
import { isCropSignal, signalTreeKey } from '../model/sourceKeys';

export const GROUP_HEADER_HEIGHT = 32;
/** The gap above every header but the first. */
export const GROUP_GAP = 12;
/** The gap between a header and its first sources. */
export const HEADER_GRID_GAP = 8;
/** The gap between sources, and between a source and its crops. */
export const UNIT_GAP = 8;
export const CARD_UNIT_HEIGHT = 76;
export const LIST_UNIT_HEIGHT = 80;
/** How far beyond both edges the list draws rows ahead. */
export const LIST_VIEWPORT_EXTENSION = 240;
export const MIN_LIST_HEIGHT = 120;

/** A source with its crops. */
export interface SourceUnit {
  main: SignalRecord;
  crops: readonly SignalRecord[];
}

interface RowBase {
  /** The key of the row, which no other row of the list has. */
  rowKey: string;
  groupId: number;
  leaf: GroupSection;
  height: number;
  gapBefore: number;
  /** The height of the row with its gap. */
  totalHeight: number;
}

export interface HeaderRow extends RowBase {
  kind: 'group-header';
  expanded: boolean;
  /** Whether the group has no sources. This is also known while it is closed. */
  empty: boolean;
}

export interface GridRow extends RowBase {
  kind: 'source-grid-row';
  /** The number of the row in its group, from 0. */
  rowIndex: number;
  /** The sources of the row, one for each column. */
  slots: readonly (SourceUnit | null)[];
  /** Which slots have their crops open: "1" for each that has, else "0". */
  cropLayoutSig: string;
}

export type DoubleRowListRow = HeaderRow | GridRow;

type IsUnitCropsExpanded = (groupId: number, unit: SourceUnit) => boolean;
type ResolveRowSourceDisplay = (groupId: number, expanded: boolean) => SourceDisplay;

export interface DoubleRowInputs {
  leafGroups: readonly GroupSection[];
  expandedSet: ReadonlySet<number>;
  columns: number;
  sourceDisplay: SourceDisplay;
  getLeafSources(leaf: GroupSection): readonly SignalRecord[];
  /** Gives the look of a group. While a long list changes from cards to rows, its groups follow one after another. */
  resolveRowSourceDisplay?: ResolveRowSourceDisplay;
  isUnitCropsExpanded?: IsUnitCropsExpanded;
}

export const unitKeyOf = (groupId: number, { main }: SourceUnit): string => signalTreeKey(groupId, main);

const headerRowKey = (groupId: number | string): string => `header-${groupId}`;

/** The header above a row of sources. */
export const headerKeyOf = (rowKey: string): string => headerRowKey(rowKey.split('-')[1] ?? '');

/**
 * Puts crops together with their sources. One whose source is not in the group stands by itself, and so does one that
 * the group lists in addition to its source.
 */
export function groupSourceUnits(signals: readonly SignalRecord[]): SourceUnit[] {
  const units: { main: SignalRecord; crops: SignalRecord[] }[] = [];
  const byMainId = new Map<number, { crops: SignalRecord[] }>();
  for (const signal of signals) {
    const isCrop = isCropSignal(signal);
    const owner = isCrop && byMainId.get(Number(signal.cropIdObj?.sourceId ?? signal.interfaceId));
    if (owner && !owner.crops.some(({ cropId }) => Number(cropId) === Number(signal.cropId))) {
      owner.crops.push(signal);
      continue;
    }
    const unit = { main: signal, crops: [] };
    units.push(unit);
    // A camera may have the id of an input, but no crops.
    if (!isCrop && signal.crops.length > 0) byMainId.set(Number(signal.interfaceId), unit);
  }
  return units;
}

export const unitHeightFor = (display: SourceDisplay): number =>
  display === SourceDisplay.list ? LIST_UNIT_HEIGHT : CARD_UNIT_HEIGHT;

/** Places the sources of one grid row, with the crops that are open. */
function layOutSlots(
  groupId: number,
  slots: GridRow['slots'],
  display: SourceDisplay,
  isUnitCropsExpanded: IsUnitCropsExpanded = () => false,
) {
  const isOpen = (unit: SourceUnit | null) => !!unit && unit.crops.length > 0 && isUnitCropsExpanded(groupId, unit);
  const stacked = Math.max(...slots.map((unit) => 1 + (unit && isOpen(unit) ? unit.crops.length : 0)));
  const height = stacked * unitHeightFor(display) + (stacked - 1) * UNIT_GAP;
  const cropLayoutSig = slots.map((unit) => (isOpen(unit) ? '1' : '0')).join('');
  return { cropLayoutSig, height, totalHeight: HEADER_GRID_GAP + height };
}

export function buildDoubleRowRows(inputs: DoubleRowInputs): DoubleRowListRow[] {
  const { leafGroups, expandedSet, sourceDisplay, resolveRowSourceDisplay, isUnitCropsExpanded } = inputs;
  const columns = Math.max(1, inputs.columns);
  const rows: DoubleRowListRow[] = [];
  for (const [at, leaf] of leafGroups.entries()) {
    const { groupId } = leaf;
    const expanded = expandedSet.has(groupId);
    const display = resolveRowSourceDisplay?.(groupId, expanded) ?? sourceDisplay;
    const units = expanded ? groupSourceUnits(inputs.getLeafSources(leaf)) : [];
    const gapBefore = at === 0 ? 0 : GROUP_GAP;
    rows.push({
      kind: 'group-header',
      rowKey: headerRowKey(groupId),
      groupId,
      leaf,
      expanded,
      empty: units.length === 0,
      height: GROUP_HEADER_HEIGHT,
      gapBefore,
      totalHeight: gapBefore + GROUP_HEADER_HEIGHT,
    });
    for (let rowIndex = 0; rowIndex * columns < units.length; rowIndex += 1) {
      const slots = Array.from({ length: columns }, (_, column) => units[rowIndex * columns + column] ?? null);
      rows.push({
        kind: 'source-grid-row',
        rowKey: `grid-${groupId}-${rowIndex}`,
        groupId,
        leaf,
        rowIndex,
        slots,
        gapBefore: HEADER_GRID_GAP,
        ...layOutSlots(groupId, slots, display, isUnitCropsExpanded),
      });
    }
  }
  return rows;
}

/** Lays out one group anew after crops were opened or closed. Rows that stay as high remain the same records. */
export function patchCropRowHeights(
  rows: readonly DoubleRowListRow[],
  {
    groupId,
    isListDisplay,
    isUnitCropsExpanded,
  }: { groupId: number; isListDisplay: boolean; isUnitCropsExpanded: IsUnitCropsExpanded },
): readonly DoubleRowListRow[] {
  const display = isListDisplay ? SourceDisplay.list : SourceDisplay.card;
  let patched: DoubleRowListRow[] | undefined;
  for (let at = rows.findIndex((row) => row.groupId === groupId) + 1; at > 0 && at < rows.length; at += 1) {
    const row = rows[at];
    if (row?.kind !== 'source-grid-row') break;
    const layout = layOutSlots(groupId, row.slots, display, isUnitCropsExpanded);
    if (layout.cropLayoutSig === row.cropLayoutSig && layout.height === row.height) continue;
    patched ??= [...rows];
    patched[at] = { ...row, ...layout };
  }
  return patched ?? rows;
}

/** Tells that the crops of a source in this group were opened or closed. */
export interface CropHeightPatch {
  /** The number of the change, from 1. */
  revision: number;
  groupId: number;
}

export interface DoubleRowListInputs extends DoubleRowInputs {
  /** The signature of the groups and sources, by `sectionSignature`. */
  leafStructureSig: string;
  cropHeightPatch?: CropHeightPatch;
}

const isSameUnit = (a: SourceUnit | null | undefined, b: SourceUnit | null | undefined): boolean =>
  a === b ||
  (!!a &&
    !!b &&
    a.main === b.main &&
    a.crops.length === b.crops.length &&
    a.crops.every((crop, at) => crop === b.crops[at]));

const hasSameTitle = (a: GroupSection, b: GroupSection): boolean =>
  a === b ||
  (a.parentId === b.parentId &&
    a.pathTitles.length === b.pathTitles.length &&
    a.pathTitles.every((title, at) => title === b.pathTitles[at]));

/** Gives the old row if the new one would look the same. */
function keepRow(old: DoubleRowListRow | undefined, row: DoubleRowListRow): DoubleRowListRow {
  if (!old || old.totalHeight !== row.totalHeight || old.gapBefore !== row.gapBefore) return row;
  if (!hasSameTitle(old.leaf, row.leaf)) return row;
  if (old.kind === 'group-header' && row.kind === 'group-header') {
    return old.expanded === row.expanded && old.empty === row.empty ? old : row;
  }
  if (old.kind !== 'source-grid-row' || row.kind !== 'source-grid-row') return row;
  if (old.slots.length !== row.slots.length || old.cropLayoutSig !== row.cropLayoutSig) return row;
  const slots = row.slots.map((unit, at) => (isSameUnit(old.slots[at], unit) ? (old.slots[at] ?? null) : unit));
  return slots.every((unit, at) => unit === old.slots[at]) ? old : { ...row, slots };
}

/** Keeps the rows of one mounted list. They stay the same records as far as nothing in them has changed. */
export class DoubleRowRows {
  rows: readonly DoubleRowListRow[] = [];
  private layoutKey = '';
  private patchRevision = 0;
  private leafGroups?: DoubleRowInputs['leafGroups'];
  private getLeafSources?: DoubleRowInputs['getLeafSources'];
  private resolveDisplay?: ResolveRowSourceDisplay;

  update(inputs: DoubleRowListInputs): readonly DoubleRowListRow[] {
    const { leafStructureSig, columns, sourceDisplay, expandedSet, cropHeightPatch } = inputs;
    const open = [...expandedSet].sort((a, b) => a - b).join(',');
    const layoutKey = [leafStructureSig, columns, sourceDisplay, open].join('|');
    const isNextPatch = cropHeightPatch?.revision === this.patchRevision + 1;
    this.patchRevision = cropHeightPatch?.revision ?? this.patchRevision;
    // Groups, sources, looks or other crops that have changed at the same time need new rows, so this must be all that
    // has changed.
    const isAsBefore =
      layoutKey === this.layoutKey &&
      inputs.leafGroups === this.leafGroups &&
      inputs.getLeafSources === this.getLeafSources &&
      inputs.resolveRowSourceDisplay === this.resolveDisplay;
    if (isNextPatch && isAsBefore) {
      const { groupId } = cropHeightPatch;
      const display = inputs.resolveRowSourceDisplay?.(groupId, true) ?? sourceDisplay;
      const { isUnitCropsExpanded = () => false } = inputs;
      const isListDisplay = display === SourceDisplay.list;
      this.rows = patchCropRowHeights(this.rows, { groupId, isListDisplay, isUnitCropsExpanded });
    } else {
      const old = new Map(this.rows.map((row) => [row.rowKey, row]));
      this.rows = buildDoubleRowRows(inputs).map((row) => keepRow(old.get(row.rowKey), row));
    }
    this.layoutKey = layoutKey;
    this.leafGroups = inputs.leafGroups;
    this.getLeafSources = inputs.getLeafSources;
    this.resolveDisplay = inputs.resolveRowSourceDisplay;
    return this.rows;
  }
}

/** Finds the groups at a scroll position, with a little beyond both edges. */
export function visibleGroupIdsFromScroll({
  scrollTop,
  viewportHeight,
  overscanPx = LIST_VIEWPORT_EXTENSION,
  getSourceCount,
  getLeafSources = (leaf) => leaf.sources.slice(0, getSourceCount(leaf)),
  ...inputs
}: Omit<DoubleRowInputs, 'getLeafSources' | 'isUnitCropsExpanded'> &
  Partial<Pick<DoubleRowInputs, 'getLeafSources'>> & {
    scrollTop: number;
    viewportHeight: number;
    overscanPx?: number;
    getSourceCount(leaf: GroupSection): number;
  }): number[] {
  const { leafGroups, expandedSet } = inputs;
  if (viewportHeight <= 0) return [];
  const top = Math.max(0, scrollTop - overscanPx);
  const bottom = scrollTop + viewportHeight + overscanPx;
  if (expandedSet.size === 0) {
    const stride = GROUP_HEADER_HEIGHT + GROUP_GAP;
    const shown = leafGroups.slice(Math.max(0, Math.floor(top / stride)), Math.ceil(bottom / stride) + 1);
    return shown.map(({ groupId }) => groupId);
  }
  const visible = new Set<number>();
  let start = 0;
  for (const { groupId, gapBefore, totalHeight } of buildDoubleRowRows({ ...inputs, getLeafSources })) {
    if (start + totalHeight >= top && start + gapBefore <= bottom) visible.add(groupId);
    start += totalHeight;
  }
  return [...visible];
}
