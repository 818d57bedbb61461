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

/** Shows the groups with their sources in two columns, for a large panel. */
export const SourceGroupDoubleRow = memo(function SourceGroupDoubleRow(props: SourceGroupListProps) {
  const { groups, found, members, bulkExpandCommand, ...others } = props;
  const { sourceDisplay = SourceDisplay.card, ...cell } = others;
  const isSearch = found !== undefined;
  const { openKeys, toggle } = useOpenKeys(listGroupKeys, props);
  // Crops stay open while their group is closed, or hidden by a search.
  const [openCrops, setOpenCrops] = useState<ReadonlySet<string>>(new Set());
  const toggleCrops = useCallback((unitKey: string) => setOpenCrops((old) => toggleKey(old, unitKey)), []);
  const layOut = useMemo(() => {
    const allOpen = new Set([...openKeys, ...openCrops]);
    return perGroup((group) => layOutDoubleRow(listSections([group], isSearch), allOpen, sourceDisplay));
  }, [openKeys, openCrops, isSearch, sourceDisplay]);
  const isTouched = useCoarsePointer();
  const rows = useMemo(() => {
    const [first, ...others] = layOut(groups);
    // A finger needs some room above the first header too.
    return first ? [{ ...first, gapBefore: isTouched ? first.gapBefore / 2 : 0 }, ...others] : [];
  }, [layOut, groups, isTouched]);
  return (
    <RowList
      {...{ rows, sourceDisplay, isSearch }}
      data-tester-id="newDoubleRow-virtuoso"
      className={`source-group-double-row source-group-double-row--${sourceDisplay}`}
      groupData={useMemo(() => ({ members, openKeys }), [members, openKeys])}
      bulkRevision={bulkExpandCommand?.revision}
    >
      {(row) => (
        <DoubleRowRowSlot {...cell} {...{ row, sourceDisplay }} onToggle={toggle} onToggleCrops={toggleCrops} />
      )}
    </RowList>
  );
});
