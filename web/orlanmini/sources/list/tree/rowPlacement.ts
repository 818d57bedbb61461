import type { TreeGroup } from '../../model/groupTree';
import { CardStyle, SourceDisplay } from '../../model/records';
import { isCropRowKey } from '../../model/sourceKeys';
import { sourceRowInsetFor, TREE_INDENT_PX } from '../../rows/rowMetrics';
import type { LaidOut, SingleTreeRow } from '../../rows/treeRows';

export type LaidOutTreeRow = LaidOut<SingleTreeRow>;

/** Divides the gap of a row. A group stands in the middle of it, and all others at its end. */
export function splitRowGap({ kind, gapBefore }: Pick<LaidOutTreeRow, 'kind' | 'gapBefore'>) {
  const below = kind === 'group' && gapBefore > 0 ? gapBefore / 2 : 0;
  return { above: gapBefore - below, below };
}

/** How far a row stands in. Sources stand below the name of their group, and crops below that of their source. */
export function computeRowIndent(
  { kind, depth, sourceKey, node }: Pick<SingleTreeRow, 'kind' | 'depth' | 'sourceKey' | 'node'>,
  { sourceDisplay, cardStyle }: { sourceDisplay: SourceDisplay; cardStyle: CardStyle },
): number {
  if (kind === 'group') return depth * TREE_INDENT_PX;
  const isCrop = sourceKey !== undefined && isCropRowKey(sourceKey);
  const levels = Math.max(0, depth - (isCrop ? 2 : 1));
  // A source with crops has an arrow in place of the inset.
  const isInsetOff = cardStyle === CardStyle.pc && (sourceDisplay === SourceDisplay.list || isExpandable(node));
  return levels * TREE_INDENT_PX + sourceRowInsetFor(cardStyle, isInsetOff);
}

export const isExpandable = ({ children = [] }: Pick<TreeGroup, 'children'>): boolean => children.length > 0;
