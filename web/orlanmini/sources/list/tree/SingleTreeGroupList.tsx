import { memo, useMemo } from 'react';
import type { SignalDragBridge } from '../../drag/SignalDragBridge';
import { perGroup } from '../../model/perGroup';
import { CardStyle, type GroupNode, type SignalRecord, SourceDisplay } from '../../model/records';
import { type BulkExpandCommand, useOpenKeys } from '../../rows/openKeys';
import { layOutTree, listTreeFolds } from '../../rows/treeRows';
import type { GroupButtonsProps } from '../GroupButtons';
import { RowList } from '../RowList';
import type { SourceCellOptions } from '../SourceCell';
import { SingleTreeRow } from './SingleTreeRow';

/** What both looks of the source list are told. */
export interface SourceGroupListProps extends SourceCellOptions, Omit<GroupButtonsProps, 'groupId'> {
  /** The groups that the list shows. A search leaves only some of them. */
  groups: readonly GroupNode[];
  /** What a search has found, as a text that is another one for other sources. Absent without a search. */
  found?: string;
  /** All groups and their members, as a text that is another one once something comes, goes or moves. */
  members: string;
  defaultExpandedKeys?: readonly string[];
  /** Whether every group is open at first, and not only the topmost. */
  seedAllGroups?: boolean;
  bulkExpandCommand?: BulkExpandCommand;
  sourceDisplay?: SourceDisplay;
  onSignalSelect?(signal: SignalRecord): void;
  dragBridge?: SignalDragBridge;
}

interface SingleTreeGroupListProps extends SourceGroupListProps {
  cardStyle?: CardStyle;
  /** Whether the list scrolls with a container of the page, together with other lists. */
  outerScroll?: boolean;
}

/** Shows the groups, their sources and the crops of these as one tree that folds. */
export const SingleTreeGroupList = memo(function SingleTreeGroupList(props: SingleTreeGroupListProps) {
  const { groups, found, members, defaultExpandedKeys, seedAllGroups, bulkExpandCommand, ...others } = props;
  const { sourceDisplay = SourceDisplay.card, cardStyle = CardStyle.pc, outerScroll, ...cell } = others;
  const folds = useMemo(() => listTreeFolds(groups), [found ?? members]);
  const { openKeys, toggle } = useOpenKeys({ folds, seedAllGroups, bulkExpandCommand, found }, defaultExpandedKeys);
  const layOut = useMemo(
    () => perGroup((group) => layOutTree([group], openKeys, { sourceDisplay, cardStyle })),
    [openKeys, sourceDisplay, cardStyle],
  );
  const rows = useMemo(() => layOut(groups), [layOut, groups]);
  const bulkRevision = bulkExpandCommand?.revision;
  return (
    <RowList
      {...{ rows, sourceDisplay, bulkRevision, outerScroll, dragBridge: cell.dragBridge }}
      className="single-tree-group-list"
      groupData={useMemo(() => ({ members, bulkRevision }), [members, bulkRevision])}
      isSearch={found !== undefined}
    >
      {(row, touchDraggingRef) => (
        <SingleTreeRow
          {...cell}
          {...{ sourceDisplay, cardStyle }}
          row={row}
          onToggle={toggle}
          touchDraggingRef={touchDraggingRef}
        />
      )}
    </RowList>
  );
});
