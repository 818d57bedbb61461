import { useEffect, useEffectEvent, useRef } from 'react';
import { createScrollSyncScheduler, measureVisibleListKeys, type ScrollSyncScheduler } from '../rows/listViewport';
import type { ViewportSnapshot } from '../rows/visibleRange';
import { findTopRowAnchor } from './useScrollKeeper';

export interface SyncedList<Row extends { totalHeight: number }> {
  /** The element around the rows. */
  root: HTMLElement | null;
  scroller: HTMLElement | null;
  rows: readonly Row[];
  getRowKey(row: Row): string;
  /** What is open in the list, and how it looks. */
  look: Omit<ViewportSnapshot, 'scrollTop' | 'viewportHeight' | 'domMeasured' | 'domGroupIds' | 'domSourceKeys'>;
  /** When this changes, the list measures its elements again. */
  structureSig: string;
  /** When this changes, other rows may be in view. Without it, nothing is reported of them for now. */
  changeMark: unknown;
  onSyncViewport?(snapshot: ViewportSnapshot): void;
}

/**
 * Gives how far a list is scrolled, by the heights of its rows. The scroller only estimates those that it has not drawn
 * yet, and may scroll other things as well.
 */
export function readListScrollTop<Row extends { totalHeight: number }>({
  root,
  scroller,
  rows,
  getRowKey,
}: Pick<SyncedList<Row>, 'root' | 'scroller' | 'rows' | 'getRowKey'>): number {
  if (!root || !scroller) return 0;
  const anchor = findTopRowAnchor(root, scroller);
  if (!anchor) return scroller.scrollTop;
  let top = 0;
  for (const row of rows) {
    if (getRowKey(row) === anchor.rowKey) return top - anchor.offset;
    top += row.totalHeight;
  }
  return scroller.scrollTop;
}

/** Tells the controller what of a list is on the screen. */
export function useListViewportSync<Row extends { totalHeight: number }>(list: SyncedList<Row>): void {
  const { root, scroller, structureSig, changeMark, onSyncViewport } = list;
  const scheduler = useRef<ScrollSyncScheduler>(undefined);

  const report = useEffectEvent(({ measureDom }: { measureDom: boolean }) => {
    if (!root || !scroller) return;
    const measured = measureDom ? measureVisibleListKeys(scroller, root) : undefined;
    onSyncViewport?.({
      ...list.look,
      scrollTop: readListScrollTop(list),
      viewportHeight: scroller.clientHeight,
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
    // The elements do not say when only the crops of a source are in view, so this is computed.
    syncing.scheduleScrollSync();
    scroller.addEventListener('scroll', syncing.scheduleScrollSync, { passive: true });
    const sizes = new ResizeObserver(syncing.scheduleScrollSync);
    sizes.observe(scroller);
    return () => {
      sizes.disconnect();
      scroller.removeEventListener('scroll', syncing.scheduleScrollSync);
      syncing.dispose();
    };
  }, [isSynced, root, scroller, structureSig]);

  useEffect(() => {
    if (changeMark !== undefined) scheduler.current?.scheduleScrollSync();
  }, [changeMark]);
}
