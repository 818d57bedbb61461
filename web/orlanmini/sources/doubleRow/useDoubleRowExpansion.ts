import { useCallback, useEffect, useMemo, useReducer, useState } from 'react';
import type { SourceDisplay } from '../model/records';
import { DoubleRowExpansion, type DoubleRowExpansionInputs } from './DoubleRowExpansion';

/** Gives the open groups of a mounted list with two columns. */
export function useDoubleRowExpansion(
  inputs: DoubleRowExpansionInputs & {
    initialExpandedGroupIds?: readonly number[];
    /** Whether the list has its place on the page. Before that it draws no rows, and opens no groups. */
    isPlaced: boolean;
  },
) {
  const { leafGroups, leafStructureSig, sourceDisplay, seedAllGroups, bulkGroupExpandCommand } = inputs;
  const { isViewFilterActive, isPlaced } = inputs;
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [expansion] = useState(() => new DoubleRowExpansion(inputs.initialExpandedGroupIds, redraw));
  // This comes before anything is drawn, so that no list shows up closed at first.
  useMemo(() => {
    if (isPlaced) expansion.follow(inputs);
  }, [
    expansion,
    leafGroups,
    leafStructureSig,
    sourceDisplay,
    seedAllGroups,
    bulkGroupExpandCommand,
    isViewFilterActive,
    isPlaced,
  ]);
  useEffect(() => () => expansion.dispose(), [expansion]);

  const { expandedSet, displayOverride, promotedSet } = expansion;
  return {
    expandedSet,
    bulkCount: expansion.bulkCount,
    expandedGroupIds: useMemo(() => [...expandedSet], [expandedSet]),
    isExpandStaging: expansion.isExpandStaging,
    toggleExpand: useCallback((groupId: number) => expansion.toggle(groupId), [expansion]),
    promoteViewportGroupIds: useCallback(
      (groupIds: readonly number[]) => expansion.promoteViewportGroupIds(groupIds),
      [expansion],
    ),
    /** Gives the look of a group. While many groups change, each keeps its old look until its turn. */
    resolveRowSourceDisplay: useCallback(
      (groupId: number, isExpanded: boolean): SourceDisplay =>
        displayOverride && isExpanded && !promotedSet.has(groupId) ? displayOverride : sourceDisplay,
      [displayOverride, promotedSet, sourceDisplay],
    ),
  };
}
