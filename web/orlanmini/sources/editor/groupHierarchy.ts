// The places for a custom group: the top level, called "None", or another custom group.
import { type GroupNode, ROOT_PARENT_ID } from '../model/records';
import { HIERARCHY_NONE_KEY } from '../model/sourceKeys';

/** A place for a group. */
export interface HierarchyNode {
  /** The id of the group as text, or "none". */
  key: string;
  title: string;
  id?: number;
  /** The places inside this one. Absent when there are none. */
  children?: readonly HierarchyNode[];
}

export type CustomGroup = Pick<GroupNode, 'groupId' | 'groupName' | 'parentId'>;

interface PlacedNode {
  node: HierarchyNode;
  /** The level of the place, which is 1 at the top. */
  level: number;
}

/** Lists all places in the order in which they stand, each before those inside it. */
const listNodes = (tree: readonly HierarchyNode[], level = 1): PlacedNode[] =>
  tree.flatMap((node) => [{ node, level }, ...listNodes(node.children ?? [], level + 1)]);

/** The keys of all places that hold others. */
export const collectBranchKeys = (tree: readonly HierarchyNode[]): string[] =>
  listNodes(tree)
    .filter(({ node }) => node.children?.length)
    .map(({ node }) => node.key);

const findPlace = (tree: readonly HierarchyNode[], key: string) => listNodes(tree).find(({ node }) => node.key === key);

export const findHierarchyNodeByKey = (tree: readonly HierarchyNode[], key: string): HierarchyNode | undefined =>
  findPlace(tree, key)?.node;

/** Finds a place by its key. The id of a group is taken too. */
export const findHierarchyNodeByValue = (tree: readonly HierarchyNode[], value: string): HierarchyNode | undefined =>
  listNodes(tree).find(({ node }) => node.key === value || (value.trim() !== '' && node.id === Number(value)))?.node;

/** The level of a place. It is 0 for "None", and for a place that is gone. */
export const hierarchyNodeLevel = (tree: readonly HierarchyNode[], key: string): number =>
  key === HIERARCHY_NONE_KEY ? 0 : (findPlace(tree, key)?.level ?? 0);

export const resolveParentId = (tree: readonly HierarchyNode[], key: string): number =>
  (key === HIERARCHY_NONE_KEY ? undefined : findHierarchyNodeByValue(tree, key)?.id) ?? ROOT_PARENT_ID;

/** Takes out a place, with all that is inside it. A group cannot lie inside itself. */
export const excludePlace = (tree: readonly HierarchyNode[], key: string): HierarchyNode[] =>
  tree
    .filter((node) => node.key !== key)
    .map(({ children = [], ...node }) => {
      const kept = excludePlace(children, key);
      return kept.length > 0 ? { ...node, children: kept } : node;
    });
