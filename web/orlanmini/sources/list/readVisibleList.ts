import { collectNestedGroups } from '../model/groupSets';
import type { GroupNode } from '../model/records';
import { OUTER_SCROLLER } from './RowList';
import { ROW_KEY_ATTRIBUTE } from './useScrollKeeper';

/** The groups and sources of which the operator sees something. */
export interface VisibleListData {
  groupIds: readonly number[];
  /** Crops do not count as sources. */
  sourceKeys: readonly string[];
  visibleGroups: readonly Required<Pick<GroupNode, 'groupId' | 'groupName' | 'parentId' | 'sourceList'>>[];
}

/** Finds what is in view of a source list. It is read from the page when somebody asks, so that scrolling stays light. */
export function readVisibleList(
  body: HTMLElement | null,
  groups: readonly GroupNode[],
  outerScroll = false,
): VisibleListData {
  const scroller = outerScroll ? body?.closest(OUTER_SCROLLER) : body?.querySelector('[data-virtuoso-scroller]');
  const view = scroller?.getBoundingClientRect();
  const rows = [...(body?.querySelectorAll<HTMLElement>(`[${ROW_KEY_ATTRIBUTE}]`) ?? [])].filter((row) => {
    const { top, bottom } = row.getBoundingClientRect();
    return view && bottom > view.top && top < view.bottom;
  });
  // The first number in the key of a row is that of its group.
  const groupIds = new Set(rows.map((row) => Number(row.getAttribute(ROW_KEY_ATTRIBUTE)?.split(/[-/]/)[1])));
  const cells = rows.flatMap((row) => [...row.querySelectorAll<HTMLElement>('[data-islg-source-key]')]);
  return {
    groupIds: [...groupIds],
    sourceKeys: [...new Set(cells.flatMap(({ dataset }) => dataset.islgSourceKey ?? []))],
    visibleGroups: collectNestedGroups(groups)
      .filter(({ groupId }) => groupIds.has(groupId))
      .map(({ groupId, groupName, parentId, sourceList = [] }) => ({ groupId, groupName, parentId, sourceList })),
  };
}
