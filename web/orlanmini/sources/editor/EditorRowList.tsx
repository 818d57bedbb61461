import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { restoreScrollTop } from '../rows/listViewport';
import type { SourceGroupController } from '../store/SourceGroupController';
import { useModalPaneViewport } from './useModalPaneViewport';

export const DEFAULT_MODAL_ROW_HEIGHT = 32;
/** So many rows are drawn beyond each edge. */
const SPARE_ROWS = 8;

function readRowHeight(): number {
  const text = getComputedStyle(document.documentElement).getPropertyValue('--customGroupModalRowHeight');
  return Number.parseFloat(text) || DEFAULT_MODAL_ROW_HEIGHT;
}

interface EditorRowListProps<Row> {
  side: 'left' | 'right';
  rows: readonly Row[];
  keyOf(row: Row): string;
  /** The key of the source that a row shows. */
  sourceKeyOf(row: Row): string | undefined;
  children(row: Row): ReactNode;
  label: string;
  store?: SourceGroupController;
}

/** The rows of one pane of the group editor. All have one height, and only those in view are drawn. */
export function EditorRowList<Row>(props: EditorRowListProps<Row>) {
  const { side, rows, keyOf, sourceKeyOf, children, label, store } = props;
  const [rowHeight] = useState(readRowHeight);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const reportShown = useModalPaneViewport(store, side);
  const scrollTop = useRef(0);

  // Rows that come or go leave the list where it stands.
  useLayoutEffect(() => {
    if (scroller) scrollTop.current = restoreScrollTop(scroller, scrollTop.current);
  }, [scroller, rows]);

  return (
    <Virtuoso
      className="editor-rows"
      role="group"
      aria-label={label}
      tabIndex={-1}
      data={rows}
      fixedItemHeight={rowHeight}
      increaseViewportBy={SPARE_ROWS * rowHeight}
      computeItemKey={(_, row) => keyOf(row)}
      scrollerRef={(element) => setScroller(element instanceof HTMLElement ? element : null)}
      onScroll={({ currentTarget }) => {
        scrollTop.current = currentTarget.scrollTop;
      }}
      itemsRendered={(items) => reportShown(items.flatMap(({ data }) => (data && sourceKeyOf(data)) ?? []))}
      itemContent={(_, row) => children(row)}
    />
  );
}
