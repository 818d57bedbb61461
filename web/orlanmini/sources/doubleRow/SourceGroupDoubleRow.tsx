import { memo, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type ListRange, Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { SwipeLayer } from '../../../kit/controls/smallControls';
import type { SignalDragBridge } from '../drag/SignalDragBridge';
import { EmptySourceList } from '../list/EmptySourceList';
import type { GroupButtonsProps } from '../list/GroupButtons';
import type { SourceCellOptions } from '../list/SourceCell';
import { useSourceGroupController } from '../list/SourceGroupControllerContext';
import { readListScrollTop } from '../list/useListViewportSync';
import { useScrollKeeper } from '../list/useScrollKeeper';
import { SWIPE_DEGREE, useTouchDragDirection } from '../list/useTouchDragDirection';
import { flattenGroupSections, type GroupSection, sectionSignature } from '../model/groupSections';
import { buildGroupMetaMap, collectCustomGroupIds, isCustomOrTopBuiltinGroup } from '../model/groupSets';
import { type GroupNode, type SignalRecord, SourceDisplay } from '../model/records';
import {
  type CropHeightPatch,
  DoubleRowRows,
  headerKeyOf,
  LIST_VIEWPORT_EXTENSION,
  MIN_LIST_HEIGHT,
  type SourceUnit,
  unitKeyOf,
} from '../rows/doubleRowRows';
import { isViewFilterActive } from '../rows/filterGroups';
import type { ViewportSnapshot } from '../rows/visibleRange';
import type { SourceGroupController } from '../store/SourceGroupController';
import type { BulkGroupExpandCommand } from './DoubleRowExpansion';
import { type DoubleRowActions, DoubleRowRowSlot } from './DoubleRowRowSlot';
import { useDoubleRowExpansion } from './useDoubleRowExpansion';
import { getRowKey, useDoubleRowViewportSync } from './useDoubleRowViewportSync';
import './sourceGroupDoubleRow.css';

export interface SourceGroupDoubleRowProps extends SourceCellOptions, Omit<GroupButtonsProps, 'groupId'> {
  className?: string;
  /** Three counters. When one of them has risen, the list reads the controller again. */
  structureRevision?: number;
  groupDataRevision?: number;
  visibleRevision?: number;
  viewFilterRevision?: number;
  columns?: number;
  sourceDisplay?: SourceDisplay;
  initialExpandedGroupIds?: readonly number[];
  /** Whether every group is open at first, and not only the topmost. */
  seedAllGroups?: boolean;
  bulkGroupExpandCommand?: BulkGroupExpandCommand;
  onSyncDoubleRowViewport?(snapshot: ViewportSnapshot): void;
  onSignalSelect?(signal: SignalRecord): void;
  dragBridge?: SignalDragBridge;
}

const NO_GROUPS: readonly GroupNode[] = [];
/** The sources of a group when the groups last changed. The rows themselves show them as they are now. */
const getLeafSources = ({ sources }: GroupSection) => sources;

/** The groups as the list shows them. They are read again after each change of the groups or the filter. */
function useLeafGroups(controller: SourceGroupController | null, revisions: string) {
  return useMemo(() => {
    const groups = controller?.materializeDisplayGroups() ?? NO_GROUPS;
    const isFiltered = !!controller && isViewFilterActive(controller.getViewFilter());
    const leafGroups = flattenGroupSections(groups, { omitEmptyBranchHeaders: isFiltered });
    return {
      isFiltered,
      leafGroups,
      leafStructureSig: sectionSignature(leafGroups),
      customGroupIds: collectCustomGroupIds(groups),
      groupMetaMap: buildGroupMetaMap(groups),
    };
  }, [controller, revisions]);
}

/** Keeps which sources have their crops open, also while the list is scrolled away from them. */
function useOpenCrops() {
  const [{ unitKeys, cropHeightPatch }, setState] = useState<{
    unitKeys: ReadonlySet<string>;
    cropHeightPatch?: CropHeightPatch;
  }>({ unitKeys: new Set() });
  const toggleCrops = useCallback((unitKey: string, groupId: number, isExpanded: boolean) => {
    setState((old) => {
      if (old.unitKeys.has(unitKey) === isExpanded) return old;
      const others = [...old.unitKeys].filter((key) => key !== unitKey);
      const revision = (old.cropHeightPatch?.revision ?? 0) + 1;
      return { unitKeys: new Set(isExpanded ? [...others, unitKey] : others), cropHeightPatch: { revision, groupId } };
    });
  }, []);
  return {
    cropHeightPatch,
    toggleCrops,
    expandedUnitKeys: useMemo(() => [...unitKeys], [unitKeys]),
    isUnitCropsExpanded: useCallback(
      (groupId: number, unit: SourceUnit) => unitKeys.has(unitKeyOf(groupId, unit)),
      [unitKeys],
    ),
  };
}

/**
 * Shows the groups with their sources in two columns, for a large panel. Only the rows in view are drawn, and of these
 * only those are drawn again in which something has changed.
 */
export const SourceGroupDoubleRow = memo(function SourceGroupDoubleRow(props: SourceGroupDoubleRowProps) {
  const { className, structureRevision, groupDataRevision, visibleRevision = 0, viewFilterRevision, ...inputs } = props;
  const { columns = 2, sourceDisplay = SourceDisplay.card, initialExpandedGroupIds, seedAllGroups, ...others } = inputs;
  const { bulkGroupExpandCommand, onSyncDoubleRowViewport, onSignalSelect, dragBridge, ...options } = others;
  const { onGroupEdit, onGroupDelete, ...cell } = options;
  const controller = useSourceGroupController();
  const [root, setRoot] = useState<HTMLElement | null>(null);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  // This function stays the same. With another one in each drawing, the virtual list would follow its scroller anew.
  const takeScroller = useCallback(
    (element: HTMLElement | Window | null) => setScroller(element instanceof HTMLElement ? element : null),
    [],
  );
  const list = useRef<VirtuosoHandle>(null);

  const revisions = `${structureRevision}/${groupDataRevision}/${viewFilterRevision}`;
  const outline = useLeafGroups(controller, revisions);
  const { isFiltered, leafGroups, leafStructureSig, customGroupIds, groupMetaMap } = outline;
  const [doubleRowRows] = useState(() => new DoubleRowRows());
  const expansion = useDoubleRowExpansion({
    ...{ leafGroups, leafStructureSig, columns, sourceDisplay, getLeafSources },
    ...{ initialExpandedGroupIds, seedAllGroups, bulkGroupExpandCommand },
    isPlaced: root !== null,
    isViewFilterActive: isFiltered,
    getViewport: () => ({
      scrollTop: readListScrollTop({ root, scroller, rows: doubleRowRows.rows, getRowKey }),
      viewportHeight: Math.max(MIN_LIST_HEIGHT, root?.clientHeight ?? 0),
    }),
  });
  const { expandedSet, resolveRowSourceDisplay, promoteViewportGroupIds, toggleExpand, bulkCount } = expansion;
  const { cropHeightPatch, toggleCrops, expandedUnitKeys, isUnitCropsExpanded } = useOpenCrops();

  const layout = {
    ...{ leafGroups, leafStructureSig, expandedSet, columns, sourceDisplay, getLeafSources, cropHeightPatch },
    ...{ resolveRowSourceDisplay, isUnitCropsExpanded },
  };
  const rows = useMemo(() => doubleRowRows.update(layout), [doubleRowRows, ...Object.values(layout)]);
  const isShown = root !== null && rows.length > 0;
  const heightEstimates = useMemo(() => rows.map(({ totalHeight }) => totalHeight), [rows]);

  useScrollKeeper({
    root,
    scroller,
    groupData: useMemo(() => ({ groupDataRevision, expandedSet }), [groupDataRevision, expandedSet]),
    sourceDisplay,
    scrollToRow({ rowKey, offset }) {
      const index = rows.findIndex((row) => row.rowKey === rowKey);
      // For a source in a closed group, the list goes to the group.
      const headerIndex = index < 0 ? rows.findIndex((row) => row.rowKey === headerKeyOf(rowKey)) : -1;
      if (index >= 0) list.current?.scrollToIndex({ index, align: 'start', offset: -offset });
      else if (headerIndex >= 0) list.current?.scrollToIndex({ index: headerIndex, align: 'start' });
      return index >= 0 || headerIndex >= 0;
    },
  });
  useDoubleRowViewportSync({
    ...{ root, scroller, rows, expandedUnitKeys, columns, sourceDisplay, leafStructureSig },
    expandedGroupIds: expansion.expandedGroupIds,
    suppressExpandViewportSync: expansion.isExpandStaging,
    onSyncViewport: onSyncDoubleRowViewport,
  });
  const { touchDraggingRef, onTouchVertical, onTouchHorizontal } = useTouchDragDirection(root);
  useEffect(() => {
    dragBridge?.bindTouchScrollLock(scroller);
    return () => dragBridge?.bindTouchScrollLock(null);
  }, [dragBridge, scroller]);

  const actions = useRowActions({ toggleExpand, toggleCrops, onSignalSelect, onGroupEdit, onGroupDelete });
  const isSingleColumn = columns <= 1;
  return (
    <div
      ref={setRoot}
      className={joinClasses(
        'source-group-double-row source-group-double-row--virtuoso base-input-source-group-list',
        className,
        `source-group-double-row--${sourceDisplay}`,
        isSingleColumn && 'source-group-double-row--single-col',
      )}
    >
      {isShown && (
        <SwipeLayer
          degreeValue={SWIPE_DEGREE}
          touchAction="pan-y"
          touchDirection="horizontal"
          onVertical={onTouchVertical}
          onHorizontal={onTouchHorizontal}
        >
          <Virtuoso
            // After most rows have got another height, the list is made anew, and so knows all heights from the start.
            key={bulkCount}
            ref={list}
            scrollerRef={takeScroller}
            className="source-group-double-row-virtuoso-scroller"
            data-tester-id="newDoubleRow-virtuoso"
            data={rows}
            computeItemKey={(_, { rowKey }) => rowKey}
            heightEstimates={heightEstimates}
            increaseViewportBy={LIST_VIEWPORT_EXTENSION}
            rangeChanged={({ startIndex, endIndex }: ListRange) =>
              promoteViewportGroupIds(rows.slice(startIndex, endIndex + 1).map(({ groupId }) => groupId))
            }
            itemContent={(_, row) => {
              const { groupId } = row;
              const canDrag = isCustomOrTopBuiltinGroup(groupId, groupMetaMap, customGroupIds);
              return (
                <DoubleRowRowSlot
                  {...cell}
                  row={row}
                  uiRevision={isFiltered ? undefined : visibleRevision}
                  actions={actions}
                  sourceDisplay={resolveRowSourceDisplay(groupId, expandedSet.has(groupId))}
                  isSingleColumn={isSingleColumn}
                  isCustom={customGroupIds.has(groupId)}
                  onGroupEdit={onGroupEdit && actions.onGroupEdit}
                  onGroupDelete={onGroupDelete && actions.onGroupDelete}
                  getSignalDragHandlers={canDrag ? dragBridge?.getSignalDragHandlers : undefined}
                  touchDraggingRef={touchDraggingRef}
                />
              );
            }}
          />
        </SwipeLayer>
      )}
      {rows.length === 0 && <EmptySourceList isFiltered={isFiltered} />}
    </div>
  );
});

type RowCallbacks = Pick<DoubleRowActions, 'toggleExpand' | 'toggleCrops'> &
  Pick<SourceGroupDoubleRowProps, 'onSignalSelect' | 'onGroupEdit' | 'onGroupDelete'>;

/** Passes on what happens in the rows to the page's newest callbacks. */
function useRowActions(callbacks: RowCallbacks): DoubleRowActions {
  const latest = useRef(callbacks);
  latest.current = callbacks;
  const [actions] = useState<DoubleRowActions>(() => ({
    toggleExpand: (groupId) => latest.current.toggleExpand(groupId),
    toggleCrops: (...change) => latest.current.toggleCrops(...change),
    onSignalSelect: (signal) => latest.current.onSignalSelect?.(signal),
    onGroupEdit: (groupId) => latest.current.onGroupEdit?.(groupId),
    onGroupDelete: (groupId) => latest.current.onGroupDelete?.(groupId),
  }));
  return actions;
}
