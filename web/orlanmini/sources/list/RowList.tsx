import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import type { TesterIdProps } from '../../../kit/controls/testerId';
import { useSteady } from '../../../kit/form/useSteady';
import { hostListDrags } from '../../../kit/gestures/trackListDrag';
import type { SourceDisplay } from '../model/records';
import { groupTreeKey } from '../model/sourceKeys';
import { type ListRow, totalHeightOf } from '../rows/listRow';
import { EmptySourceList } from './EmptySourceList';
import { useScrollKeeper } from './useScrollKeeper';

/** How far beyond both edges rows are drawn ahead. */
export const LIST_VIEWPORT_EXTENSION = 240;
const MIN_LIST_HEIGHT = 120;
/** The container of the page with which lists may scroll. */
export const OUTER_SCROLLER = '.source-list-container.video-source-list';

interface RowListProps<Row extends ListRow> extends TesterIdProps {
  rows: readonly Row[];
  className: string;
  sourceDisplay: SourceDisplay;
  /** Something that is another one after each change for which the rows in view are kept in their place. */
  groupData: unknown;
  /** The number of the last command that has opened or closed all groups. */
  bulkRevision?: number;
  isSearch: boolean;
  /** Whether the rows scroll with the page's container, and not in a view of their own. */
  outerScroll?: boolean;
  /** Draws a row. */
  children(row: Row): ReactNode;
}

/** Draws those rows of a source list that are in view. */
export function RowList<Row extends ListRow>(props: RowListProps<Row>) {
  const { rows, className, sourceDisplay, groupData, bulkRevision, isSearch, outerScroll, children } = props;
  const [root, setRoot] = useState<HTMLElement | null>(null);
  const [ownScroller, setScroller] = useState<HTMLElement | null>(null);
  const outer = outerScroll ? root?.closest<HTMLElement>(OUTER_SCROLLER) : undefined;
  const scroller = outer ?? ownScroller;
  // This function stays the same. With another one in each drawing, the virtual list would follow its scroller anew.
  const takeScroller = useCallback(
    (element: unknown) => setScroller(element instanceof HTMLElement ? element : null),
    [],
  );
  const list = useRef<VirtuosoHandle>(null);
  const heights = useSteady(rows.map(totalHeightOf));

  useScrollKeeper({
    root,
    scroller,
    groupData,
    sourceDisplay,
    scrollToRow({ rowKey, offset }) {
      // For a source in a closed group, the list goes to the group.
      const groupKey = groupTreeKey(Number(rowKey.split(/[-/]/)[1]));
      const index = rows.findIndex((row) => row.rowKey === rowKey || (row.rowKey === groupKey && !row.isOpen));
      const isItself = rows[index]?.rowKey === rowKey;
      if (index >= 0) list.current?.scrollToIndex({ index, align: 'start', offset: isItself ? -offset : 0 });
      return index >= 0;
    },
  });
  useEffect(() => (root ? hostListDrags(root) : undefined), [root]);

  return (
    <div ref={setRoot} className={className}>
      {root && rows.length > 0 && (
        <Virtuoso
          // These change the height of nearly every row. A list that is made anew knows all heights from the start.
          key={`${sourceDisplay}-${bulkRevision}`}
          ref={list}
          scrollerRef={takeScroller}
          customScrollParent={outer ?? undefined}
          style={outer ? undefined : { height: '100%', minHeight: MIN_LIST_HEIGHT }}
          data-tester-id={props['data-tester-id']}
          data={rows}
          computeItemKey={(_, { rowKey }) => rowKey}
          heightEstimates={heights as number[]}
          increaseViewportBy={LIST_VIEWPORT_EXTENSION}
          itemContent={(_, row) => children(row)}
        />
      )}
      {rows.length === 0 && <EmptySourceList isFiltered={isSearch} />}
    </div>
  );
}
