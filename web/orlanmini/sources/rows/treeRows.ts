// The rows of the list in one column: the groups, their sources, and below a source its crops.
import { TOUCH_AREA_PX } from '../../../kit/theme/sizes';
import { collectNestedGroups } from '../model/groupSets';
import {
  BUILTIN_PARENT_ID,
  type CardStyle,
  type GroupNode,
  ROOT_PARENT_ID,
  type SignalRecord,
  SourceDisplay,
} from '../model/records';
import { toSourceUnit } from '../model/signalRecords';
import { cropIdOf, groupTreeKey, isCropSignal, sourceTreeKeyOf } from '../model/sourceKeys';
import type { ListRow } from './listRow';

interface TreeRowBase extends ListRow {
  /** How far the row stands in, in pixels. */
  indent: number;
}

export interface TreeGroupRow extends TreeRowBase {
  kind: 'group';
  groupName: string;
  /** Whether the operator has made the group, which can then be changed. */
  isCustom: boolean;
}

export interface TreeSourceRow extends TreeRowBase {
  kind: 'source';
  signal: SignalRecord;
  /** Whether the source can be dragged out of its group. */
  canDrag: boolean;
  /** The place of a crop among those of its source. Absent for a source, and for a crop that stands by itself. */
  cropIndex?: number;
}

export type TreeRow = TreeGroupRow | TreeSourceRow;

export interface TreeLook {
  sourceDisplay: SourceDisplay;
  cardStyle: CardStyle;
  /** Whether the list is worked with a finger. */
  isTouched?: boolean;
}

const GROUP_HEIGHT = 32;
const SOURCE_GAP = 8;
/** How far each level of groups stands in. */
const LEVEL_INDENT = 16;

interface StyleMetrics extends Record<SourceDisplay, { source: number; openSource?: number; crop: number }> {
  groupGap: number;
  /** How far a source stands in from its group. In cards, the arrow of a source with crops takes this room. */
  inset: Readonly<Record<SourceDisplay, { plain: number; withArrow: number }>>;
}

const METRICS: Readonly<Record<CardStyle, StyleMetrics>> = {
  console: {
    groupGap: 12,
    inset: { list: { plain: 2, withArrow: 2 }, card: { plain: 2, withArrow: 2 } },
    list: { source: 80, crop: 80 },
    card: { source: 84, crop: 84 },
  },
  pc: {
    groupGap: 4,
    inset: { list: { plain: 0, withArrow: 0 }, card: { plain: 12, withArrow: 0 } },
    list: { source: 72, crop: 72 },
    card: { source: 172, openSource: 164, crop: 136 },
  },
};

/** Lays out the rows of all that is open. */
export function layOutTree(
  groups: readonly GroupNode[],
  openKeys: ReadonlySet<string>,
  { sourceDisplay, cardStyle, isTouched = false }: TreeLook,
): TreeRow[] {
  const { groupGap: plainGap, inset: insets, [sourceDisplay]: heights } = METRICS[cardStyle];
  const groupGap = isTouched ? TOUCH_AREA_PX - GROUP_HEIGHT : plainGap;
  const inset = insets[sourceDisplay];
  const rows: TreeRow[] = [];

  /** Cards have their gap inside, but for the first one and for one that follows crops. */
  function gapBeforeSource(): number {
    const before = rows.at(-1);
    const isFirst = before?.kind !== 'source';
    const hasGap = sourceDisplay === SourceDisplay.list ? !isFirst : isFirst || before.cropIndex !== undefined;
    return hasGap ? SOURCE_GAP : 0;
  }

  function addSources({ groupId, sourceList = [] }: GroupNode, indent: number, canDrag: boolean): void {
    for (const thumb of sourceList) {
      const { main, crops } = toSourceUnit(thumb);
      const rowKey = sourceTreeKeyOf(groupId, thumb);
      const isOpen = crops.length > 0 ? openKeys.has(rowKey) : undefined;
      const { source, openSource = source, crop: cropHeight } = heights;
      const height = isCropSignal(main) ? cropHeight : isOpen ? openSource : source;
      rows.push({
        kind: 'source',
        rowKey,
        groupId,
        signal: main,
        canDrag,
        isOpen,
        indent: indent + (isOpen === undefined ? inset.plain : inset.withArrow),
        height,
        gapBefore: gapBeforeSource(),
      });
      if (!isOpen) continue;
      for (const [cropIndex, signal] of crops.entries()) {
        const id = cropIdOf(signal);
        rows.push({
          kind: 'source',
          // The group may list the crop by itself as well, under a key of its own.
          rowKey: `${rowKey}/${id < 0 ? `nameless-${cropIndex}` : id}`,
          groupId,
          signal,
          canDrag,
          cropIndex,
          indent: indent + inset.plain,
          height: cropHeight,
          gapBefore: 0,
        });
      }
    }
  }

  function addGroups(list: readonly GroupNode[], level: number, isInCustom: boolean): void {
    for (const group of list) {
      const { groupId, groupName, parentId, sourceList = [], children = [] } = group;
      const isCustom = isInCustom || parentId === ROOT_PARENT_ID;
      const rowKey = groupTreeKey(groupId);
      const isOpen = sourceList.length + children.length > 0 ? openKeys.has(rowKey) : undefined;
      const indent = level * LEVEL_INDENT;
      const place = { indent, height: GROUP_HEIGHT, gapBefore: groupGap };
      rows.push({ kind: 'group', rowKey, groupId, groupName, isCustom, isOpen, ...place });
      if (!isOpen) continue;
      addSources(group, indent, canDragFrom(parentId, isCustom));
      addGroups(children, level + 1, isCustom);
    }
  }

  addGroups(groups, 0, false);
  return rows;
}

/** Whether sources can be dragged out of a group. They cannot if the device has nested it in another. */
export const canDragFrom = (parentId: number, isCustom: boolean): boolean => isCustom || parentId === BUILTIN_PARENT_ID;

/** Lists the keys of all that can be opened: the groups, and their sources, which may have crops at any time. */
export const listTreeFolds = (groups: readonly GroupNode[]): string[] =>
  collectNestedGroups(groups).flatMap(({ groupId, sourceList = [] }) => [
    groupTreeKey(groupId),
    ...sourceList.map((thumb) => sourceTreeKeyOf(groupId, thumb)),
  ]);
