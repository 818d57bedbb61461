import { startTransition, useCallback, useEffect, useMemo, useReducer, useState } from 'react';
import type { SourceDisplay } from '../model/records';
import { DoubleRowExpansion, type DoubleRowExpansionInputs } from './DoubleRowExpansion';

/** The open groups of a mounted list with two columns. */
export function useDoubleRowExpansion(
  inputs: DoubleRowExpansionInputs & { initialExpandedGroupIds?: readonly number[] },
) {
  const { leafGroups, leafStructureSig, sourceDisplay, seedAllGroups, bulkGroupExpandCommand } = inputs;
  const { isViewFilterActive, viewportHeight } = inputs;
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [expansion] = useState(
    () =>
      new DoubleRowExpansion(inputs.initialExpandedGroupIds, (canWait) => {
        if (canWait) startTransition(redraw);
        else redraw();
      }),
  );
  // No list shows up closed at first. Before its height is known it shows nothing.
  useMemo(() => {
    if (viewportHeight > 0) expansion.follow(inputs);
  }, [
    expansion,
    leafGroups,
    leafStructureSig,
    sourceDisplay,
    seedAllGroups,
    bulkGroupExpandCommand,
    isViewFilterActive,
    viewportHeight > 0,
  ]);
  useEffect(() => () => expansion.dispose(), [expansion]);

  const { expandedSet, displayOverride, promotedSet } = expansion;
  return {
    expandedSet,
    targetSet: expansion.targetSet,
    expandedGroupIds: useMemo(() => [...expandedSet], [expandedSet]),
    isExpandStaging: expansion.isExpandStaging,
    toggleExpand: useCallback((groupId: number) => expansion.toggle(groupId), [expansion]),
    promoteViewportGroupIds: useCallback(
      (groupIds: readonly number[]) => expansion.promoteViewportGroupIds(groupIds),
      [expansion],
    ),
    /** How a group is drawn now. While many change, each keeps its old look until its turn. */
    resolveRowSourceDisplay: useCallback(
      (groupId: number, isExpanded: boolean): SourceDisplay =>
        displayOverride && isExpanded && !promotedSet.has(groupId) ? displayOverride : sourceDisplay,
      [displayOverride, promotedSet, sourceDisplay],
    ),
  };
}
