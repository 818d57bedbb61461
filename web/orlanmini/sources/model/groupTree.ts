// The tree that the list shows in one column: groups, their sources, and below a source its crops.
import type { GroupNode, SignalRecord, SourceThumb } from './records';
import { cropsOf, toCropSignalRecord, toSignalRecord } from './signalRecords';
import { cropIdOf, cropTreeKey, groupTreeKey, isCropSignal, makeSourceKey, sourceTreeKeyOf } from './sourceKeys';

interface TreeNodeBase {
  key: string;
  /** The sources of a group, and then its child groups. Absent when there are none. */
  children?: readonly GroupTreeNode[];
  isLeaf?: boolean;
  /** Whether this is a mark that is never shown. */
  isSentinel?: boolean;
}

export interface TreeGroup extends TreeNodeBase {
  isGroup: true;
  groupId: number;
  groupName: string;
  parentId: number;
  selectable: false;
}

export interface TreeSource extends TreeNodeBase {
  isGroup: false;
  signal: SignalRecord;
  /** The source. A crop has none. */
  sourceRef?: SourceThumb;
  cropTreeMeta?: {
    cropIndex: number;
    cropCount: number;
    /** The source key of the input. */
    parentStoreKey: string;
  };
}

export type GroupTreeNode = TreeGroup | TreeSource;

export const isCropNode = (node: GroupTreeNode): node is TreeSource => !node.isGroup && isCropSignal(node.signal);

/** The list of children for a node, or nothing when it is empty. */
export const withChildren = (children: readonly GroupTreeNode[]) => (children.length > 0 ? { children } : {});

function buildCropNodes(groupId: number, thumb: SourceThumb): TreeSource[] {
  const crops = cropsOf(thumb);
  return crops.map((crop, cropIndex) => {
    const id = cropIdOf(crop);
    return {
      key: cropTreeKey(groupId, id < 0 ? (thumb.crops ?? []).indexOf(crop) : id),
      isGroup: false,
      signal: toCropSignalRecord(crop, thumb),
      isLeaf: true,
      cropTreeMeta: { cropIndex, cropCount: crops.length, parentStoreKey: makeSourceKey(thumb) },
    };
  });
}

export const buildSourceNodes = (
  groupId: number,
  thumbs: readonly SourceThumb[] = [],
  nestCrops = false,
): TreeSource[] =>
  thumbs.map((thumb) => {
    const crops = nestCrops ? buildCropNodes(groupId, thumb) : [];
    return {
      key: sourceTreeKeyOf(groupId, thumb),
      isGroup: false,
      signal: toSignalRecord(thumb),
      sourceRef: thumb,
      isLeaf: crops.length === 0,
      ...withChildren(crops),
    };
  });

export const buildSourceTreeNodes = (groupId: number, thumbs?: readonly SourceThumb[], nestCrops = true) =>
  buildSourceNodes(groupId, thumbs, nestCrops);

export const buildGroupTreeData = (groups: readonly GroupNode[], options: { nestCrops?: boolean } = {}): TreeGroup[] =>
  groups.map(({ groupId, groupName, parentId, sourceList, children = [] }) => ({
    key: groupTreeKey(groupId),
    isGroup: true,
    groupId,
    groupName,
    parentId,
    selectable: false,
    ...withChildren([
      ...buildSourceNodes(groupId, sourceList, options.nestCrops),
      ...buildGroupTreeData(children, options),
    ]),
  }));

/** Goes through the nodes in the order in which they stand. `enter` decides whose children are visited. */
function* walkTree(nodes: readonly GroupTreeNode[], enter: (node: GroupTreeNode) => boolean): Generator<GroupTreeNode> {
  for (const node of nodes) {
    yield node;
    if (node.children && enter(node)) yield* walkTree(node.children, enter);
  }
}

const isGroupNode = (node: GroupTreeNode): node is TreeGroup => node.isGroup;

const walkGroups = (nodes: readonly GroupTreeNode[]): GroupTreeNode[] => [...walkTree(nodes, isGroupNode)];

export function firstGroupKeys(nodes: readonly GroupTreeNode[]): string[] {
  const first = nodes.find(isGroupNode);
  return first ? [first.key] : [];
}

export const collectGroupKeys = (nodes: readonly GroupTreeNode[]): string[] =>
  walkGroups(nodes)
    .filter(isGroupNode)
    .map(({ key }) => key);

export const collectSourceKeysWithCrops = (nodes: readonly GroupTreeNode[]): string[] =>
  walkGroups(nodes)
    .filter((node) => !node.isGroup && node.children?.some(isCropNode))
    .map(({ key }) => key);

export const collectExpandableKeys = (nodes: readonly GroupTreeNode[]): string[] => [
  ...new Set([...collectGroupKeys(nodes), ...collectSourceKeysWithCrops(nodes)]),
];

export const collectTreeKeys = (nodes: readonly GroupTreeNode[]): Set<string> =>
  new Set([...walkTree(nodes, () => true)].map(({ key }) => key));

const SEPARATOR = '\u0001';

/** Two trees with the same nodes have the same signature. */
export const treeKeySignature = (nodes: readonly GroupTreeNode[]): string =>
  [...collectTreeKeys(nodes)].sort().join(SEPARATOR);

export function keepKeysInTree(keys: readonly string[], nodes: readonly GroupTreeNode[]): string[] {
  const known = collectTreeKeys(nodes);
  return keys.filter((key) => known.has(key));
}
