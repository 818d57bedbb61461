import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { TOUCH_AREA_PX } from '../../../kit/theme/sizes';

const DEFAULT_MODAL_ROW_HEIGHT = 32;
/** How many rows are drawn beyond each edge. */
const SPARE_ROWS = 8;

/** The height of a row. A finger needs more than the size for a mouse may give. */
function readRowHeight(): number {
  const page = document.documentElement;
  const text = getComputedStyle(page).getPropertyValue('--customGroupModalRowHeight');
  const height = Number.parseFloat(text) || DEFAULT_MODAL_ROW_HEIGHT;
  return page.classList.contains('fenn-touch') ? Math.max(height, TOUCH_AREA_PX) : height;
}

const COMPONENTS = { EmptyPlaceholder: ({ context }: { context?: string }) => <p className="quiet">{context}</p> };

interface EditorRowListProps<Row> {
  rows: readonly Row[];
  keyOf(row: Row): string;
  children(row: Row): ReactNode;
  label: string;
  /** The text that is shown when there are no rows. */
  emptyText: string;
}

/** The rows of one pane of the group editor. All have one height, and only those in view are drawn. */
export function EditorRowList<Row>(props: EditorRowListProps<Row>) {
  const { rows, keyOf, children, label, emptyText } = props;
  const [rowHeight] = useState(readRowHeight);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const scrollTop = useRef(0);

  // The list stays where it stands when rows come or go.
  useLayoutEffect(() => {
    if (scroller) scroller.scrollTop = scrollTop.current;
  }, [scroller, rows]);

  return (
    <Virtuoso
      className="editor-rows"
      role="group"
      aria-label={label}
      tabIndex={-1}
      data={rows}
      context={emptyText}
      components={COMPONENTS}
      fixedItemHeight={rowHeight}
      increaseViewportBy={SPARE_ROWS * rowHeight}
      computeItemKey={(_, row) => keyOf(row)}
      scrollerRef={(element) => setScroller(element instanceof HTMLElement ? element : null)}
      onScroll={({ currentTarget }) => {
        scrollTop.current = currentTarget.scrollTop;
      }}
      itemContent={(_, row) => (
        <div className="editor-row" style={{ height: rowHeight }}>
          {children(row)}
        </div>
      )}
    />
  );
}
