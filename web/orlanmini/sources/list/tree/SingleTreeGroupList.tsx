/*
 * Turns the groups into flat rows and hands them to `RowList`, which asks for a `SingleTreeRow`
 * per row. `useOpenKeys` holds which keys are open; a toggle in a row changes them, which leads to
 * a new layout and new rows.
 */
import { memo, useMemo } from 'react';
import { useCoarsePointer } from '../../../../kit/config/providers/useCoarsePointer';
import { perGroup } from '../../model/perGroup';
import { CardStyle, SourceDisplay } from '../../model/records';
import { type ShownList, useOpenKeys } from '../../rows/openKeys';
import { layOutTree, listTreeFolds } from '../../rows/treeRows';
import type { GroupButtonsProps } from '../GroupButtons';
import { RowList } from '../RowList';
import type { SourceCellOptions } from '../SourceCell';
import { SingleTreeRow } from './SingleTreeRow';

/** What both looks of the source list are told. */
export interface SourceGroupListProps extends ShownList, SourceCellOptions, Omit<GroupButtonsProps, 'groupId'> {
  sourceDisplay?: SourceDisplay;
}

interface SingleTreeGroupListProps extends SourceGroupListProps {
  cardStyle?: CardStyle;
  /** Whether the list scrolls with a container of the page, together with other lists. */
  outerScroll?: boolean;
}

/** Shows the groups, their sources and the crops of these as one tree that folds. */
export const SingleTreeGroupList = memo(function SingleTreeGroupList(props: SingleTreeGroupListProps) {
  // The names up to `seedAllGroups` are taken out so that they are not spread onto each row.
  // `useOpenKeys` still gets them, since it reads the whole `props`.
  const { groups, found, members, bulkExpandCommand, initialExpandedKeys, seedAllGroups, ...others } = props;
  const { sourceDisplay = SourceDisplay.card, cardStyle = CardStyle.pc, outerScroll, ...cell } = others;
  const { openKeys, toggle } = useOpenKeys(listTreeFolds, props);
  const isTouched = useCoarsePointer();
  // Lays out one group at a time. A change of the open keys, the look or the kind of pointer makes
  // a new function, and with it all groups are laid out again.
  const layOut = useMemo(
    () => perGroup((group) => layOutTree([group], openKeys, { sourceDisplay, cardStyle, isTouched })),
    [openKeys, sourceDisplay, cardStyle, isTouched],
  );
  const rows = useMemo(() => layOut(groups), [layOut, groups]);
  // Only the number goes on, so a new command object with the same revision leaves `groupData` as
  // it was.
  const bulkRevision = bulkExpandCommand?.revision;
  return (
    <RowList
      rows={rows}
      sourceDisplay={sourceDisplay}
      bulkRevision={bulkRevision}
      outerScroll={outerScroll}
      className="single-tree-group-list"
      groupData={useMemo(() => ({ members, bulkRevision }), [members, bulkRevision])}
      isSearch={found !== undefined}
    >
      {(row) => (
        <SingleTreeRow {...cell} sourceDisplay={sourceDisplay} cardStyle={cardStyle} row={row} onToggle={toggle} />
      )}
    </RowList>
  );
});
