// The rows of the list in one column. What is drawn and what counts as visible come from the same rows, so that a
// source on the screen is never taken for one beyond it.
import {
  buildGroupTreeData,
  collectGroupKeys,
  type GroupTreeNode,
  isCropNode,
  type TreeSource,
} from '../model/groupTree';
import { CardStyle, type GroupNode, SourceDisplay } from '../model/records';
import { cropRowKey, isCropRowKey, joinSourceKey, makeSourceKey } from '../model/sourceKeys';
import {
  DEFAULT_GROUP_LEVEL_GAP,
  groupLevelGapFor,
  groupToSourceGapFor,
  listSourceGapFor,
  type RowHeights,
} from './rowMetrics';

export interface FlatGroupRow {
  kind: 'group' | 'source';
  height: number;
  /** The group that the row belongs to. */
  groupId: number;
  /** The key of the source or crop. */
  sourceKey?: string;
  /** The key of the node, which no other row has. */
  treeKey: string;
  /** The level of the row, which is 0 at the top. */
  depth: number;
}

export interface SingleTreeRow extends FlatGroupRow {
  node: GroupTreeNode;
}

/** A row with the empty space before it. */
export type LaidOut<Row extends FlatGroupRow> = Row & {
  gapBefore: number;
  totalHeight: number;
};

export interface RowLayoutOptions {
  groupLevelGap?: number;
  groupToSourceGap?: number;
  sourceDisplay?: SourceDisplay;
  cardStyle?: CardStyle;
}

/** The source key of a node. The key of a crop names its input as well. */
export function getTreeNodeSourceKey(node: TreeSource): string | undefined {
  if (node.sourceRef) return makeSourceKey(node.sourceRef);
  const { cropIdObj, cropId = cropIdObj?.id, interfaceId, sourceType } = node.signal;
  const parentId = cropIdObj?.sourceId ?? interfaceId;
  if (!isCropNode(node)) return parentId === undefined ? undefined : joinSourceKey(parentId, sourceType);
  const parentKey =
    node.cropTreeMeta?.parentStoreKey ??
    (parentId === undefined ? undefined : joinSourceKey(parentId, cropIdObj?.sourceType));
  const id = cropId ?? node.cropTreeMeta?.cropIndex;
  return parentKey === undefined || id === undefined ? undefined : cropRowKey(parentKey, id);
}

/** Makes the keys of the rows unique. A group can list an input and one of its crops, which then stands in two rows. */
function makeUnique(rows: readonly SingleTreeRow[]): SingleTreeRow[] {
  const uses = new Map<string, number>();
  return rows.map((row) => {
    const use = uses.get(row.treeKey) ?? 0;
    uses.set(row.treeKey, use + 1);
    return use === 0 ? row : { ...row, treeKey: `${row.treeKey}#${use}` };
  });
}

/** Lays out the rows of all that is open. */
export function flattenSingleTreeRows(
  tree: readonly GroupTreeNode[],
  expandedKeys: readonly string[],
  heights: RowHeights,
): SingleTreeRow[] {
  const expanded = new Set(expandedKeys);
  const rows: SingleTreeRow[] = [];

  const addSource = (node: TreeSource, groupId: number, depth: number, height: number) =>
    rows.push({
      kind: 'source',
      height,
      groupId,
      sourceKey: getTreeNodeSourceKey(node),
      treeKey: node.key,
      depth,
      node,
    });

  function addNodes(nodes: readonly GroupTreeNode[], parentId: number, depth: number) {
    for (const node of nodes) {
      if (node.isSentinel) continue;
      const children = (expanded.has(node.key) && node.children) || [];
      if (node.isGroup) {
        const { key: treeKey, groupId } = node;
        rows.push({ kind: 'group', height: heights.group, groupId, treeKey, depth, node });
        addNodes(children, groupId, depth + 1);
      } else if (isCropNode(node)) {
        addSource(node, parentId, depth, heights.cropSource);
      } else {
        const crops = children.filter(isCropNode);
        const { mainSource, mainSourceWithCrops = mainSource } = heights;
        addSource(node, parentId, depth, crops.length > 0 ? mainSourceWithCrops : mainSource);
        for (const crop of crops) addSource(crop, parentId, depth + 1, heights.cropSource);
      }
    }
  }

  addNodes(tree, 0, 0);
  return makeUnique(rows);
}

/** Lays out the rows for groups that have no tree yet. Without any keys all groups are open, and all sources closed. */
export function flattenGroupRows({
  groups,
  expandedKeys,
  rowHeights,
}: {
  groups: readonly GroupNode[];
  expandedKeys?: readonly string[];
  rowHeights: RowHeights;
}): SingleTreeRow[] {
  const tree = buildGroupTreeData(groups, { nestCrops: true });
  return flattenSingleTreeRows(tree, expandedKeys ?? collectGroupKeys(tree), rowHeights);
}

const isCropRow = ({ sourceKey }: FlatGroupRow) => sourceKey !== undefined && isCropRowKey(sourceKey);

function gapBetween(before: FlatGroupRow | undefined, row: FlatGroupRow, options: Required<RowLayoutOptions>): number {
  const { sourceDisplay, cardStyle, groupLevelGap, groupToSourceGap } = options;
  if (row.kind === 'group') return groupLevelGap;
  if (!before || isCropRow(row)) return 0;
  const isList = sourceDisplay === SourceDisplay.list;
  if (before.kind === 'group') return isList ? 0 : groupToSourceGap;
  if (isCropRow(before) && !isList) return groupToSourceGap;
  return listSourceGapFor(sourceDisplay, cardStyle);
}

/** Puts the gaps between the rows. A mere number is the gap before a group. */
export function applySingleTreeRowGaps<Row extends FlatGroupRow>(
  rows: readonly Row[],
  settings: number | RowLayoutOptions = {},
): LaidOut<Row>[] {
  const given = typeof settings === 'number' ? { groupLevelGap: settings } : settings;
  const { sourceDisplay = SourceDisplay.card, cardStyle = CardStyle.pc } = given;
  const { groupLevelGap = DEFAULT_GROUP_LEVEL_GAP } = given;
  const { groupToSourceGap = groupToSourceGapFor(sourceDisplay, cardStyle) } = given;
  const options = { sourceDisplay, cardStyle, groupLevelGap, groupToSourceGap };
  return rows.map((row, at) => {
    const gapBefore = gapBetween(rows[at - 1], row, options);
    return { ...row, gapBefore, totalHeight: row.height + gapBefore };
  });
}

export const layoutGroupRows = applySingleTreeRowGaps;

/** Gives the gaps that belong to a look of the list. */
export const rowLayoutOptions = ({
  sourceDisplay = SourceDisplay.card,
  cardStyle = CardStyle.pc,
}: Pick<RowLayoutOptions, 'sourceDisplay' | 'cardStyle'>): Required<RowLayoutOptions> => ({
  sourceDisplay,
  cardStyle,
  groupLevelGap: groupLevelGapFor(cardStyle),
  groupToSourceGap: groupToSourceGapFor(sourceDisplay, cardStyle),
});

/** Gives where each row begins, and at last where the list ends. */
export function rowOffsets(rows: readonly FlatGroupRow[], options?: number | RowLayoutOptions): number[] {
  const offsets = [0];
  let end = 0;
  for (const { totalHeight } of layoutGroupRows(rows, options)) {
    end += totalHeight;
    offsets.push(end);
  }
  return offsets;
}
