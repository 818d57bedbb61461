// Filters the displayed tree, by the same rules as nested groups. The store is asked for the name and the signal of
// each source, since the tree is not built anew when these change.
import { type GroupTreeNode, isCropNode, type TreeSource, withChildren } from '../model/groupTree';
import type { SourceThumb } from '../model/records';
import { isOnlineSource } from '../model/signalRecords';
import { cropIdOf, makeSourceKey, sourceKeyOfTreeKey } from '../model/sourceKeys';
import { hasKeyword, isViewFilterActive, normalizeKeyword, type ViewFilter } from './filterGroups';

/** Finds a source as it is now, or as the tree has it if the store does not. */
export type LiveSourceLookup = (sourceKey: string, fallback?: SourceThumb) => SourceThumb | undefined;

interface Judge {
  signalOnly: boolean;
  isFound(name: string | undefined): boolean;
  toLive: LiveSourceLookup;
}

/**
 * The key by which a crop below its source is hidden. Its own key will not do, since the group may also list the crop by
 * itself, where it is found by its own name only.
 */
const hiddenCropKey = (source: GroupTreeNode, crop: GroupTreeNode): string => `${source.key}/${crop.key}`;

/** Lists the keys of a source and its crops that the filter hides. */
export function evaluateSourceNodeFilter(node: TreeSource, { signalOnly, isFound, toLive }: Judge): string[] {
  const sourceKey = node.sourceRef ? makeSourceKey(node.sourceRef) : sourceKeyOfTreeKey(node.key);
  const live = sourceKey === undefined ? node.sourceRef : toLive(sourceKey, node.sourceRef);
  const isNameFound = isFound(live?.name ?? node.signal.general.name);
  const crops = (node.children ?? []).filter(isCropNode);
  const toKeys = (hidden: readonly TreeSource[]) => hidden.map((crop) => hiddenCropKey(node, crop));
  if (signalOnly && !isOnlineSource(live ?? node.signal)) return [node.key, ...toKeys(crops)];

  const liveCrops = live?.crops ?? [];
  const nameOf = ({ signal }: TreeSource) =>
    liveCrops.find((crop) => cropIdOf(crop) === cropIdOf(signal))?.name ?? signal.general.name;
  const hidden = toKeys(crops.filter((crop) => !isNameFound && !isFound(nameOf(crop))));
  const isShown = isNameFound || hidden.length < crops.length || liveCrops.some(({ name }) => isFound(name));
  return isShown ? hidden : [node.key, ...hidden];
}

/** Lists the keys of all nodes that the filter hides. A group is hidden when all that is in it is. */
export function collectHiddenTreeKeys(
  nodes: readonly GroupTreeNode[],
  judge: Judge,
  hidden = new Set<string>(),
): Set<string> {
  for (const node of nodes) {
    if (node.isGroup) {
      const children = node.children ?? [];
      collectHiddenTreeKeys(children, judge, hidden);
      if (children.every(({ key }) => hidden.has(key))) hidden.add(node.key);
    } else {
      for (const key of evaluateSourceNodeFilter(node, judge)) hidden.add(key);
    }
  }
  return hidden;
}

export const pruneHiddenTreeNodes = (nodes: readonly GroupTreeNode[], hidden: ReadonlySet<string>): GroupTreeNode[] =>
  nodes.flatMap((node) => {
    if (hidden.has(node.key)) return [];
    const { children: all = [], ...own } = node;
    if (node.isGroup) {
      const children = pruneHiddenTreeNodes(all, hidden);
      return children.length > 0 ? [{ ...own, children } as GroupTreeNode] : [];
    }
    const children = all.filter((crop) => !hidden.has(hiddenCropKey(node, crop)));
    const isLeaf = children.length > 0 ? false : (node.isLeaf ?? true);
    return [{ ...own, ...withChildren(children), isLeaf } as GroupTreeNode];
  });

/** Gives what the filter leaves of the tree. Without a filter that is the very same tree. */
export function filterTreeByViewFilter(
  tree: readonly GroupTreeNode[],
  filter: ViewFilter,
  toLive: LiveSourceLookup,
): readonly GroupTreeNode[] {
  if (tree.length === 0 || !isViewFilterActive(filter)) return tree;
  const keyword = normalizeKeyword(filter.searchKeyword);
  const judge = { signalOnly: filter.signalOnly, isFound: (name?: string) => hasKeyword(name, keyword), toLive };
  return pruneHiddenTreeNodes(tree, collectHiddenTreeKeys(tree, judge));
}
