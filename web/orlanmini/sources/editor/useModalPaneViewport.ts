import { useCallback, useEffect, useRef } from 'react';
import { createScrollSyncScheduler, type ScrollSyncScheduler } from '../rows/listViewport';
import type { SourceGroupController } from '../store/SourceGroupController';

/**
 * Tells the controller which sources a pane of the group editor shows, so that the editor is drawn anew when one of
 * these gets another name. Gives the function that takes their keys, for every change of the rows.
 */
export function useModalPaneViewport(store: SourceGroupController | undefined, side: 'left' | 'right') {
  const shownKeys = useRef<readonly string[]>([]);
  const scheduler = useRef<ScrollSyncScheduler>(undefined);

  useEffect(() => {
    if (!store) return;
    let reported = '';
    const reporting = createScrollSyncScheduler(() => {
      const signature = shownKeys.current.toSorted().join('\u0001');
      if (signature === reported) return;
      reported = signature;
      store.setModalPanelViewport(side, shownKeys.current);
    });
    scheduler.current = reporting;
    reporting.emitInitial();
    return reporting.dispose;
  }, [store, side]);

  return useCallback((keys: readonly string[]) => {
    shownKeys.current = keys;
    scheduler.current?.scheduleScrollSync();
  }, []);
}
