import { useMemo, useReducer, useState } from 'react';
import {
  collectExpandableKeys,
  collectGroupKeys,
  firstGroupKeys,
  type GroupTreeNode,
  keepKeysInTree,
  treeKeySignature,
} from '../model/groupTree';

/** A command to open exactly these nodes. It is carried out once for each revision. */
export interface BulkExpandCommand {
  revision: number;
  keys: readonly string[];
}

export interface TreeExpansionInputs {
  /** The tree that the filter has left. */
  treeData: readonly GroupTreeNode[];
  initialExpandedKeys?: readonly string[];
  /** Whether every group is open at first, and not only the topmost. */
  seedAllGroups?: boolean;
  bulkExpandCommand?: BulkExpandCommand;
  isViewFilterActive?: boolean;
}

/** Knows which groups of the tree are open, and which sources show their crops. It lives as long as the list. */
export class TreeExpandedKeys {
  expandedKeys: readonly string[];
  private isSeeded: boolean;
  private bulkRevision: number | undefined;
  /** The signature of the tree that was last seen under the filter. */
  private filterSignature: string | undefined;

  constructor(initialExpandedKeys?: readonly string[]) {
    this.expandedKeys = initialExpandedKeys ?? [];
    this.isSeeded = initialExpandedKeys !== undefined;
  }

  /** Takes in a new tree or a command, and gives the open nodes. Without a change this stays the same object. */
  follow(inputs: TreeExpansionInputs): readonly string[] {
    this.followTree(inputs);
    this.followFilter(inputs);
    return this.expandedKeys;
  }

  setExpandedKeys(keys: readonly string[]): void {
    this.expandedKeys = keys;
  }

  handleExpand(keys: readonly string[]): void {
    this.setExpandedKeys(keys);
  }

  private followTree({ treeData, initialExpandedKeys, seedAllGroups, bulkExpandCommand }: TreeExpansionInputs): void {
    if (bulkExpandCommand && bulkExpandCommand.revision !== this.bulkRevision) {
      this.bulkRevision = bulkExpandCommand.revision;
      this.isSeeded = true;
      this.expandedKeys = bulkExpandCommand.keys;
    } else if (treeData.length > 0 && !this.isSeeded) {
      this.isSeeded = true;
      this.expandedKeys =
        initialExpandedKeys ?? (seedAllGroups ? collectGroupKeys(treeData) : firstGroupKeys(treeData));
    } else if (treeData.length > 0) {
      const kept = keepKeysInTree(this.expandedKeys, treeData);
      if (kept.length < this.expandedKeys.length) this.expandedKeys = kept;
    }
  }

  /** Opens whatever a search finds, so that it can be seen. */
  private followFilter({ treeData, isViewFilterActive }: TreeExpansionInputs): void {
    const signature = isViewFilterActive ? treeKeySignature(treeData) : undefined;
    const isNew = signature !== undefined && signature !== this.filterSignature;
    this.filterSignature = signature;
    if (!isNew) return;
    const all = [...new Set([...this.expandedKeys, ...collectExpandableKeys(treeData)])];
    if (all.length > this.expandedKeys.length) this.expandedKeys = all;
  }
}

/** Gives the open nodes of a mounted list. They follow a new tree before that is drawn, so no list shows up closed. */
export function useTreeExpandedKeys(inputs: TreeExpansionInputs) {
  const { treeData, initialExpandedKeys, seedAllGroups, bulkExpandCommand, isViewFilterActive } = inputs;
  const [keys] = useState(() => new TreeExpandedKeys(initialExpandedKeys));
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useMemo(
    () => keys.follow({ treeData, initialExpandedKeys, seedAllGroups, bulkExpandCommand, isViewFilterActive }),
    [keys, treeData, initialExpandedKeys, seedAllGroups, bulkExpandCommand, isViewFilterActive],
  );

  const setExpandedKeys = (next: readonly string[]) => {
    keys.setExpandedKeys(next);
    redraw();
  };
  return { expandedKeys: keys.expandedKeys, setExpandedKeys, handleExpand: setExpandedKeys };
}
