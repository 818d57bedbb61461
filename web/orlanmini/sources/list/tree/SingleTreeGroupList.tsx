import { memo, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import { SwipeLayer } from '../../../../kit/controls/smallControls';
import type { SignalDragBridge } from '../../drag/SignalDragBridge';
import { buildGroupMetaMap, collectCustomGroupIds } from '../../model/groupSets';
import type { GroupTreeNode } from '../../model/groupTree';
import { CardStyle, type SignalRecord, SourceDisplay } from '../../model/records';
import { groupTreeKey, parseSourceTreeKey } from '../../model/sourceKeys';
import { LIST_VIEWPORT_EXTENSION, MIN_LIST_HEIGHT } from '../../rows/doubleRowRows';
import { isViewFilterActive } from '../../rows/filterGroups';
import { filterTreeByViewFilter } from '../../rows/filterTree';
import { findOuterScroller } from '../../rows/listViewport';
import { treeRowHeightsFor } from '../../rows/rowMetrics';
import { type BulkExpandCommand, useTreeExpandedKeys } from '../../rows/TreeExpandedKeys';
import { applySingleTreeRowGaps, flattenSingleTreeRows, rowLayoutOptions } from '../../rows/treeRows';
import type { ViewportSnapshot } from '../../rows/visibleRange';
import type { SourceGroupController } from '../../store/SourceGroupController';
import { EmptySourceList } from '../EmptySourceList';
import type { SourceCellOptions } from '../SourceCell';
import { useSourceGroupController } from '../SourceGroupControllerContext';
import { type RowAnchor, useScrollKeeper } from '../useScrollKeeper';
import { SWIPE_DEGREE, useTouchDragDirection } from '../useTouchDragDirection';
import { SingleTreeRow } from './SingleTreeRow';
import { TreeTitleRenderer } from './TreeTitleRenderer';
import { useSingleTreeViewportSync } from './useSingleTreeViewportSync';

export interface SingleTreeGroupListProps extends SourceCellOptions {
  /** Three counters. When one of them has risen, the list reads the controller again. */
  structureRevision?: number;
  groupDataRevision?: number;
  visibleRevision?: number;
  viewFilterRevision?: number;
  onSyncSingleTreeViewport?(snapshot: ViewportSnapshot): void;
  defaultExpandedKeys?: readonly string[];
  /** Whether every group is open at first, and not only the topmost. */
  seedAllGroups?: boolean;
  bulkTreeExpandCommand?: BulkExpandCommand;
  sourceDisplay?: SourceDisplay;
  cardStyle?: CardStyle;
  onSignalSelect?(signal: SignalRecord): void;
  onGroupEdit?(groupId: number): void;
  onGroupDelete?(groupId: number): void;
  dragBridge?: SignalDragBridge;
  /** Whether the list scrolls with a container of the page, together with other lists. */
  outerScroll?: boolean;
}

/** Gives the tree that the controller keeps for the list while that is mounted. */
function useTreeData(controller: SourceGroupController | null): readonly GroupTreeNode[] {
  const [treeData, setTreeData] = useState<readonly GroupTreeNode[]>([]);
  const current = useRef(treeData);
  useLayoutEffect(() => {
    if (!controller) return undefined;
    controller.registerTreeHost({
      getTreeData: () => current.current,
      setTreeData(tree) {
        current.current = tree;
        setTreeData(tree);
      },
      getNestCrops: () => true,
    });
    controller.resetTreeFromStore();
    return () => controller.unregisterTreeHost();
  }, [controller]);
  return treeData;
}

/** Gives what titles and drags need to know of the groups. It is read again whenever these change. */
function useGroupOutline(controller: SourceGroupController | null, treeData: unknown, revisions: string) {
  return useMemo(() => {
    const groups = controller?.materializeNestedGroups({ sourceLimitByGroup: () => 0 }) ?? [];
    return { groupMetaMap: buildGroupMetaMap(groups), customGroupIds: collectCustomGroupIds(groups) };
  }, [controller, treeData, revisions]);
}

/** Shows the groups, their sources and the crops of these as one tree that folds. Only the rows in view are drawn. */
export const SingleTreeGroupList = memo(function SingleTreeGroupList(props: SingleTreeGroupListProps) {
  const { structureRevision = 0, groupDataRevision, visibleRevision: _, viewFilterRevision, ...inputs } = props;
  const { onSyncSingleTreeViewport, defaultExpandedKeys, seedAllGroups, bulkTreeExpandCommand, ...others } = inputs;
  const { sourceDisplay = SourceDisplay.card, cardStyle = CardStyle.pc, outerScroll, ...looks } = others;
  const { onSignalSelect, onGroupEdit, onGroupDelete, dragBridge, ...cell } = looks;
  const controller = useSourceGroupController();
  const [root, setRoot] = useState<HTMLElement | null>(null);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  // This function stays the same. With another one in each drawing, the virtual list would follow its scroller anew.
  const takeScroller = useCallback(
    (element: unknown) => setScroller(element instanceof HTMLElement ? element : null),
    [],
  );
  const list = useRef<VirtuosoHandle>(null);

  const treeData = useTreeData(controller);
  const [filter, shownTree] = useMemo(() => {
    const viewFilter = controller?.getViewFilter();
    if (!viewFilter) return [undefined, treeData];
    const toLive = (key: string) => controller?.getSource(key);
    return [viewFilter, filterTreeByViewFilter(treeData, viewFilter, (key, fallback) => toLive(key) ?? fallback)];
  }, [controller, treeData, viewFilterRevision]);
  const isFiltered = filter !== undefined && isViewFilterActive(filter);
  const outline = useGroupOutline(controller, treeData, `${structureRevision}/${groupDataRevision}`);
  const { expandedKeys, handleExpand } = useTreeExpandedKeys({
    treeData: shownTree,
    initialExpandedKeys: defaultExpandedKeys,
    seedAllGroups,
    bulkExpandCommand: bulkTreeExpandCommand,
    isViewFilterActive: isFiltered,
  });
  const expanded = useMemo(() => new Set(expandedKeys), [expandedKeys]);
  const rows = useMemo(() => {
    const heights = treeRowHeightsFor(sourceDisplay, cardStyle);
    const gaps = rowLayoutOptions({ sourceDisplay, cardStyle });
    return applySingleTreeRowGaps(flattenSingleTreeRows(shownTree, expandedKeys, heights), gaps);
  }, [shownTree, expandedKeys, sourceDisplay, cardStyle]);
  const rowHeights = useMemo(() => rows.map(({ totalHeight }) => totalHeight), [rows]);

  const bulkRevision = bulkTreeExpandCommand?.revision;
  useScrollKeeper({
    root,
    scroller,
    groupData: useMemo(() => ({ treeData, bulkRevision }), [treeData, bulkRevision]),
    sourceDisplay,
    scrollToRow({ rowKey, offset }: RowAnchor) {
      // For a source in a closed group, the list goes to the group.
      const groupKey = groupTreeKey(parseSourceTreeKey(rowKey)?.groupId ?? 0);
      const isHidden = !expanded.has(groupKey);
      const index = rows.findIndex(({ treeKey }) => treeKey === rowKey || (isHidden && treeKey === groupKey));
      const isItself = rows[index]?.treeKey === rowKey;
      if (index >= 0) list.current?.scrollToIndex({ index, align: 'start', offset: isItself ? -offset : 0 });
      return index >= 0;
    },
  });
  useSingleTreeViewportSync({
    root,
    scroller,
    rows,
    expandedKeys,
    sourceDisplay,
    cardStyle,
    treeStructureSig: `s-${structureRevision}`,
    onSyncViewport: onSyncSingleTreeViewport,
  });
  // This is also needed on desktops, which may have touch screens: a finger that scrolls must not drag a source along.
  const { touchDraggingRef, onTouchVertical, onTouchHorizontal } = useTouchDragDirection(root);
  useEffect(() => {
    dragBridge?.bindTouchScrollLock(scroller);
    return () => dragBridge?.bindTouchScrollLock(null);
  }, [dragBridge, scroller]);

  const toggle = (key: string) =>
    handleExpand(expanded.has(key) ? expandedKeys.filter((one) => one !== key) : [...expandedKeys, key]);
  const options = {
    ...cell,
    ...outline,
    onGroupEdit,
    onGroupDelete,
    dragBridge,
    isListDisplay: sourceDisplay === SourceDisplay.list,
    handleSignalSelect: onSignalSelect,
    touchDraggingRef,
  };
  const outerScroller = outerScroll ? findOuterScroller(root) : undefined;

  return (
    <div ref={setRoot} className="single-tree-group-list">
      {root && rows.length > 0 && (
        <SwipeLayer
          degreeValue={SWIPE_DEGREE}
          touchAction="pan-y"
          touchDirection="horizontal"
          onVertical={onTouchVertical}
          onHorizontal={onTouchHorizontal}
        >
          <Virtuoso
            // These change the height of nearly every row. A list that is made anew knows all heights from the start.
            key={`${sourceDisplay}-${bulkRevision}`}
            ref={list}
            scrollerRef={takeScroller}
            style={outerScroller ? undefined : { height: '100%', minHeight: MIN_LIST_HEIGHT }}
            customScrollParent={outerScroller}
            data={rows}
            computeItemKey={(_, { treeKey }) => treeKey}
            heightEstimates={rowHeights}
            increaseViewportBy={LIST_VIEWPORT_EXTENSION}
            itemContent={(_, row) => (
              <SingleTreeRow
                row={row}
                isExpanded={expanded.has(row.node.key)}
                sourceDisplay={sourceDisplay}
                cardStyle={cardStyle}
                onToggleExpand={toggle}
                renderTitle={(node) => <TreeTitleRenderer node={node} options={options} />}
              />
            )}
          />
        </SwipeLayer>
      )}
      {rows.length === 0 && <EmptySourceList isFiltered={isFiltered} />}
    </div>
  );
});
