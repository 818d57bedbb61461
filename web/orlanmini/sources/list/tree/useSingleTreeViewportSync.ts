import type { CardStyle, SourceDisplay } from '../../model/records';
import { type SyncedList, useListViewportSync } from '../useListViewportSync';
import type { LaidOutTreeRow } from './rowPlacement';

export interface SyncedTree extends Pick<SyncedList<LaidOutTreeRow>, 'root' | 'scroller' | 'rows' | 'onSyncViewport'> {
  expandedKeys: readonly string[];
  sourceDisplay: SourceDisplay;
  cardStyle: CardStyle;
  /** When this changes, the list measures its elements again. */
  treeStructureSig: string;
}

const getRowKey = ({ treeKey }: LaidOutTreeRow) => treeKey;

/** Tells the controller what of the tree is on the screen. */
export function useSingleTreeViewportSync(tree: SyncedTree): void {
  const { treeStructureSig, expandedKeys, sourceDisplay, cardStyle, ...list } = tree;
  useListViewportSync({
    ...list,
    getRowKey,
    look: { expandedKeys, sourceDisplay, cardStyle },
    structureSig: treeStructureSig,
    // The rows themselves are the mark: opening, filtering and other looks all give new ones.
    changeMark: list.rows,
  });
}
