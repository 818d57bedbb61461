/*
 * Turns groups of sources into one flat array of rows and has each drawn by a row slot. Open
 * groups come from a hook and open crops from local state; both are merged into one set of keys,
 * from which every group is laid out. The slots' toggles change those keys, which leads to a new
 * layout and new rows.
 */
import { memo, useCallback, useMemo, useState } from 'react';
import { useCoarsePointer } from '../../../kit/config/providers/useCoarsePointer';
import { RowList } from '../list/RowList';
import type { SourceGroupListProps } from '../list/tree/SingleTreeGroupList';
import { collectNestedGroups } from '../model/groupSets';
import { perGroup } from '../model/perGroup';
import { type GroupNode, SourceDisplay } from '../model/records';
import { groupTreeKey } from '../model/sourceKeys';
import { layOutDoubleRow, listSections } from '../rows/doubleRowRows';
import { toggleKey, useOpenKeys } from '../rows/openKeys';
import { DoubleRowRowSlot } from './DoubleRowRowSlot';
import './sourceGroupDoubleRow.css';

const listGroupKeys = (groups: readonly GroupNode[]) =>
  collectNestedGroups(groups).map(({ groupId }) => groupTreeKey(groupId));

interface SourceGroupDoubleRowProps extends Omit<SourceGroupListProps, 'initialExpandedKeys'> {
  /** How many sources stand beside each other. */
  columns?: number;
  /**
   * Takes plain group ids, which are turned into tree keys before they reach useOpenKeys.
   */
  initialExpandedGroupIds?: readonly number[];
}

/** Shows the groups with their sources in two columns, for a large panel. */
export const SourceGroupDoubleRow = memo(function SourceGroupDoubleRow(props: SourceGroupDoubleRowProps) {
  const { groups, found, members, bulkExpandCommand, seedAllGroups, initialExpandedGroupIds, ...others } = props;
  const { sourceDisplay = SourceDisplay.card, columns = 2, ...cell } = others;
  // An empty search result still counts as a search; only undefined means that none is running.
  const isSearch = found !== undefined;
  const { openKeys, toggle } = useOpenKeys(listGroupKeys, {
    groups,
    found,
    members,
    bulkExpandCommand,
    seedAllGroups,
    initialExpandedKeys: initialExpandedGroupIds?.map(groupTreeKey),
  });
  // Crops stay open while their group is closed, or hidden by a search.
  const [openCrops, setOpenCrops] = useState<ReadonlySet<string>>(new Set());
  const toggleCrops = useCallback((unitKey: string) => setOpenCrops((old) => toggleKey(old, unitKey)), []);
  const layOut = useMemo(() => {
    // Group keys and unit keys share this set, so a key of one kind must never equal one of the
    // other.
    const allOpen = new Set([...openKeys, ...openCrops]);
    // Each group is laid out by itself. A column count of 0 or less is raised to 1.
    return perGroup((group) =>
      layOutDoubleRow(listSections([group], isSearch), allOpen, sourceDisplay, Math.max(1, columns)),
    );
  }, [openKeys, openCrops, isSearch, sourceDisplay, columns]);
  const isTouched = useCoarsePointer();
  const rows = useMemo(() => {
    // Only a copy of the first row is changed, so the laid out row keeps its full gap. A gap of 12
    // becomes 6 for touch and 0 otherwise; without groups there are no rows.
    const [first, ...others] = layOut(groups);
    // A finger needs some room above the first header too.
    return first ? [{ ...first, gapBefore: isTouched ? first.gapBefore / 2 : 0 }, ...others] : [];
  }, [layOut, groups, isTouched]);
  return (
    <RowList
      rows={rows}
      sourceDisplay={sourceDisplay}
      isSearch={isSearch}
      data-tester-id="newDoubleRow-virtuoso"
      className={`source-group-double-row source-group-double-row--${sourceDisplay}`}
      groupData={useMemo(() => ({ members, openKeys }), [members, openKeys])}
      bulkRevision={bulkExpandCommand?.revision}
    >
      {(row) => (
        <DoubleRowRowSlot
          {...cell}
          row={row}
          sourceDisplay={sourceDisplay}
          onToggle={toggle}
          onToggleCrops={toggleCrops}
        />
      )}
    </RowList>
  );
});
