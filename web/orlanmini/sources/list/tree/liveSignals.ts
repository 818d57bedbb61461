// Gives what a node of the tree shows at this moment. Each title asks the store, because the tree is not built anew
// when a source changes.
import type { GroupTreeNode, TreeSource } from '../../model/groupTree';
import type { SignalRecord } from '../../model/records';
import { cropsOf, toCropSignalRecord, toSignalRecord } from '../../model/signalRecords';
import { cropIdOf, isCropSignal, joinSourceKey, sourceKeyOfTreeKey } from '../../model/sourceKeys';
import type { SourceGroupController } from '../../store/SourceGroupController';

type Store = Pick<SourceGroupController, 'getSource' | 'getGroupRecord'> | null;

/** Gives the signal of a source as it is now. For a source that is gone, the one in the tree stands in. */
export function resolveLiveTreeNodeSignal(node: TreeSource, store: Store): SignalRecord {
  // A crop that a group lists by itself is a source of its own.
  const isBelowSource = isCropSignal(node.signal) && !node.sourceRef;
  return isBelowSource ? resolveLiveCropSignal(node, store) : resolveLiveSourceSignal(node, store);
}

export function resolveLiveSourceSignal({ key, signal }: TreeSource, store: Store): SignalRecord {
  const sourceKey = sourceKeyOfTreeKey(key);
  const live = sourceKey === undefined ? undefined : store?.getSource(sourceKey);
  return live ? toSignalRecord(live) : signal;
}

export function resolveLiveCropSignal({ signal, cropTreeMeta }: TreeSource, store: Store): SignalRecord {
  const { cropIdObj, interfaceId } = signal;
  const parentKey =
    cropTreeMeta?.parentStoreKey ?? joinSourceKey(cropIdObj?.sourceId ?? interfaceId, cropIdObj?.sourceType);
  const parent = store?.getSource(parentKey);
  const crop = parent && cropsOf(parent).find((one) => cropIdOf(one) === cropIdOf(signal));
  return crop && cropIdOf(crop) >= 0 ? toCropSignalRecord(crop, parent) : signal;
}

export const resolveLiveGroupName = (node: GroupTreeNode & { isGroup: true }, store: Store): string =>
  store?.getGroupRecord(node.groupId)?.groupName || node.groupName;
