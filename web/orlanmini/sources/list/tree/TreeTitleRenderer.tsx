/*
 * Chooses by `isGroup` between the title of a group and the card of a source. For a source, the
 * node supplies the key and a fallback signal, while the signal shown is looked up through the
 * controller from the context. Whether the card can be dragged depends on the group in its key.
 */
import type { RefObject } from 'react';
import type { SignalDragBridge } from '../../drag/SignalDragBridge';
import { type GroupMetaMap, isCustomOrTopBuiltinGroup } from '../../model/groupSets';
import type { GroupTreeNode, TreeSource } from '../../model/groupTree';
import type { SignalRecord } from '../../model/records';
import { parseSourceTreeKey } from '../../model/sourceKeys';
import type { SourceCellOptions } from '../SourceCell';
import { useSourceGroupController } from '../SourceGroupControllerContext';
import { resolveLiveTreeNodeSignal } from './liveSignals';
import { SignalCell } from './SignalCell';
import { TreeGroupTitle, type TreeGroupTitleProps } from './TreeGroupTitle';

export interface TreeTitleOptions
  extends SourceCellOptions,
    Pick<TreeGroupTitleProps, 'customGroupIds' | 'onGroupEdit' | 'onGroupDelete'> {
  groupMetaMap: GroupMetaMap;
  isListDisplay: boolean;
  dragBridge?: SignalDragBridge;
  handleSignalSelect?(signal: SignalRecord): void;
  touchDraggingRef: RefObject<boolean>;
}

/** What a node of the tree shows: a group's name, or the card of a source as it is now. */
export function TreeTitleRenderer({ node, options }: { node: GroupTreeNode; options: TreeTitleOptions }) {
  const { customGroupIds, onGroupEdit, onGroupDelete, inputSourceListDisabled: disabled } = options;
  return node.isGroup ? (
    <TreeGroupTitle {...{ node, customGroupIds, onGroupEdit, onGroupDelete, disabled }} />
  ) : (
    <SourceTitle node={node} options={options} />
  );
}

function SourceTitle({ node, options }: { node: TreeSource; options: TreeTitleOptions }) {
  // The bridge and the select handler are taken out because the cell gets them in another form, as
  // `signalDragHandlers` and `onSelect`.
  const { customGroupIds, groupMetaMap, dragBridge, handleSignalSelect, onGroupEdit, onGroupDelete, ...cell } = options;
  const controller = useSourceGroupController();
  // Without a controller, or when the source is gone, this is the signal stored in the node.
  const signal = resolveLiveTreeNodeSignal(node, controller);
  // A key that cannot be parsed counts as group 0, and the drag check below then runs for that
  // number.
  const groupId = parseSourceTreeKey(node.key)?.groupId ?? 0;
  const canDrag = isCustomOrTopBuiltinGroup(groupId, groupMetaMap, customGroupIds);
  return (
    <SignalCell
      {...cell}
      node={node}
      signal={signal}
      groupId={groupId}
      signalDragHandlers={canDrag ? dragBridge?.getSignalDragHandlers(signal) : undefined}
      dragForbidden={!canDrag && dragBridge?.isEnabled}
      onSelect={handleSignalSelect}
    />
  );
}
