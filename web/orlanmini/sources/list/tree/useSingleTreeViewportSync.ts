import { useEffect, useEffectEvent, useRef } from 'react';
import type { CardStyle, SourceDisplay } from '../../model/records';
import { createScrollSyncScheduler, measureVisibleListKeys, type ScrollSyncScheduler } from '../../rows/listViewport';
import type { ViewportSnapshot } from '../../rows/visibleRange';
import { findTopRowAnchor } from '../useScrollKeeper';
import type { LaidOutTreeRow } from './rowPlacement';

export interface SyncedTree {
  /** Around the rows. */
  root: HTMLElement | null;
  scroller: HTMLElement | null;
  rows: readonly LaidOutTreeRow[];
  expandedKeys: readonly string[];
  sourceDisplay: SourceDisplay;
  cardStyle: CardStyle;
  /** Another one makes the list measure its elements again. */
  treeStructureSig: string;
  onSyncViewport?(snapshot: ViewportSnapshot): void;
}

/**
 * How far the list is scrolled by the heights of its rows. The scroller itself only estimates those that it has not drawn
 * yet, and may scroll other things as well.
 */
function readListScrollTop(root: HTMLElement, scroller: HTMLElement, rows: readonly LaidOutTreeRow[]): number {
  const anchor = findTopRowAnchor(root, scroller);
  if (!anchor) return scroller.scrollTop;
  let top = 0;
  for (const { treeKey, totalHeight } of rows) {
    if (treeKey === anchor.rowKey) return top - anchor.offset;
    top += totalHeight;
  }
  return scroller.scrollTop;
}

/** Tells the controller what of the tree is on the screen. */
export function useSingleTreeViewportSync(tree: SyncedTree): void {
  const { root, scroller, rows, treeStructureSig, onSyncViewport } = tree;
  const scheduler = useRef<ScrollSyncScheduler>(undefined);

  const report = useEffectEvent(({ measureDom }: { measureDom: boolean }) => {
    if (!root || !scroller) return;
    const { sourceDisplay, cardStyle, expandedKeys } = tree;
    const measured = measureDom ? measureVisibleListKeys(scroller, root) : undefined;
    onSyncViewport?.({
      scrollTop: readListScrollTop(root, scroller, rows),
      viewportHeight: scroller.clientHeight,
      expandedKeys,
      sourceDisplay,
      cardStyle,
      domMeasured: measureDom,
      ...(measured && { domGroupIds: measured.groupIds, domSourceKeys: measured.sourceKeys }),
    });
  });

  const isSynced = Boolean(root && scroller && onSyncViewport);
  useEffect(() => {
    if (!isSynced || !scroller) return undefined;
    const syncing = createScrollSyncScheduler(report);
    scheduler.current = syncing;
    syncing.emitInitial();
    // The elements do not tell of a source of which only crops are in view.
    syncing.scheduleScrollSync();
    scroller.addEventListener('scroll', syncing.scheduleScrollSync, { passive: true });
    const sizes = new ResizeObserver(syncing.scheduleScrollSync);
    sizes.observe(scroller);
    return () => {
      sizes.disconnect();
      scroller.removeEventListener('scroll', syncing.scheduleScrollSync);
      syncing.dispose();
    };
  }, [isSynced, root, scroller, treeStructureSig]);

  // Whatever is opened, filtered or drawn in another way gives other rows.
  useEffect(() => {
    if (rows) scheduler.current?.scheduleScrollSync();
  }, [rows]);
}
