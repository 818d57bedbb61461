// Changes the displayed tree where a group has changed, so that a long list need not be built anew. No function here
// changes the tree that it is given.

import { SourceType } from '../../model/enums';
import { buildSourceTreeNodes, type GroupTreeNode, type TreeGroup, withChildren } from '../model/groupTree';
import type { SourceThumb } from '../model/records';
import { joinSourceKey, parseSourceTreeKey } from '../model/sourceKeys';

export type TreePatch =
  | { op: 'addGroup'; groupNode: GroupTreeNode; insertIndex?: number }
  | { op: 'addChildGroup'; parentGroupId: number; groupNode: GroupTreeNode; insertIndex?: number }
  | { op: 'updateGroup'; groupId: number; groupName: string }
  | { op: 'addSources'; groupId: number; sources: readonly SourceThumb[] }
  | { op: 'removeSource'; groupId: number; sourceKey: string }
  | { op: 'removeGroup'; groupId: number };

type Nodes = readonly GroupTreeNode[];

/** Copies a tree, with every node and every list. */
export const cloneTree = (nodes: Nodes): GroupTreeNode[] =>
  nodes.map((node) => ({ ...node, ...(node.children ? { children: cloneTree(node.children) } : {}) }));

/** Gives a node other children. Without any it has no list of them, and is a leaf. */
function replaceChildren<Node extends GroupTreeNode>({ children: _, ...node }: Node, children: Nodes): Node {
  return { ...node, ...withChildren(children), isLeaf: children.length === 0 } as Node;
}

/** Puts each node through `change`, and then its children. A node for which that gives nothing is dropped. */
export const mapTree = (nodes: Nodes, change: (node: GroupTreeNode) => GroupTreeNode | undefined): GroupTreeNode[] =>
  nodes.flatMap((node): GroupTreeNode[] => {
    const changed = change(node);
    if (!changed?.children?.length) return changed ? [changed] : [];
    const children = mapTree(changed.children, change);
    const isSame =
      children.length === changed.children.length && children.every((child, at) => child === changed.children?.[at]);
    // A node that did not change stays the same record, and is not drawn anew.
    if (isSame) return [changed];
    if (children.length > 0) return [{ ...changed, children } as GroupTreeNode];
    const { children: _, ...bare } = changed;
    return [(changed.isGroup ? { ...bare, isLeaf: true } : bare) as GroupTreeNode];
  });

export const replaceGroupNode = (
  tree: Nodes,
  groupId: number,
  change: (group: TreeGroup) => GroupTreeNode | undefined,
): GroupTreeNode[] => mapTree(tree, (node) => (node.isGroup && node.groupId === groupId ? change(node) : node));

/** Removes the nodes of a source, but no crops or child groups. */
export const removeSourceNodes = (nodes: Nodes, sourceKey: string): GroupTreeNode[] =>
  nodes.flatMap((node): GroupTreeNode[] => {
    if (node.isGroup) return [node];
    const parsed = parseSourceTreeKey(node.key);
    const isCrop = parsed?.sourceType === SourceType.crop;
    if (parsed && !isCrop && joinSourceKey(parsed.sourceId, parsed.sourceType) === sourceKey) return [];
    const children = removeSourceNodes(node.children ?? [], sourceKey);
    return [children.length === (node.children ?? []).length ? node : replaceChildren(node, children)];
  });

export const removeGroupNode = (tree: Nodes, groupId: number): GroupTreeNode[] =>
  replaceGroupNode(tree, groupId, () => undefined);

/** Gives a group other sources, and leaves its child groups. */
export const replaceGroupSources = (
  tree: Nodes,
  groupId: number,
  thumbs: readonly SourceThumb[],
  nestCrops: boolean,
): GroupTreeNode[] =>
  replaceGroupNode(tree, groupId, (group) =>
    replaceChildren(group, [
      ...buildSourceTreeNodes(groupId, thumbs, nestCrops),
      ...(group.children ?? []).filter(({ isGroup }) => isGroup),
    ]),
  );

const insertNode = (nodes: Nodes, node: GroupTreeNode, at = nodes.length): GroupTreeNode[] =>
  nodes.toSpliced(at, 0, ...cloneTree([node]));

function applyPatch(tree: Nodes, patch: TreePatch, nestCrops: boolean): Nodes {
  switch (patch.op) {
    case 'addGroup':
      return insertNode(tree, patch.groupNode, patch.insertIndex);
    case 'addChildGroup':
      return replaceGroupNode(tree, patch.parentGroupId, (group) =>
        replaceChildren(group, insertNode(group.children ?? [], patch.groupNode, patch.insertIndex)),
      );
    case 'updateGroup':
      return replaceGroupNode(tree, patch.groupId, (group) => ({ ...group, groupName: patch.groupName }));
    case 'addSources':
      if (patch.sources.length === 0) return tree;
      return replaceGroupNode(tree, patch.groupId, (group) => {
        const { children = [] } = group;
        const added = buildSourceTreeNodes(patch.groupId, patch.sources, nestCrops);
        return replaceChildren(group, [
          ...children.filter(({ isGroup }) => !isGroup),
          ...added,
          ...children.filter(({ isGroup }) => isGroup),
        ]);
      });
    case 'removeSource':
      return replaceGroupNode(tree, patch.groupId, (group) =>
        replaceChildren(group, removeSourceNodes(group.children ?? [], patch.sourceKey)),
      );
    case 'removeGroup':
      return removeGroupNode(tree, patch.groupId);
  }
}

export const patchDisplayTree = (tree: Nodes, patches: readonly TreePatch[], nestCrops: boolean): Nodes =>
  patches.reduce<Nodes>((patched, patch) => applyPatch(patched, patch, nestCrops), tree);
