import { useMemo } from 'react';
import { useStore } from 'zustand';
import { useSteady } from '../../../kit/form/useSteady';
import { SourceGroupDoubleRow } from '../doubleRow/SourceGroupDoubleRow';
import { describeMembers } from '../model/groupSets';
import { perGroup } from '../model/perGroup';
import { CardStyle } from '../model/records';
import { groupTreeKey } from '../model/sourceKeys';
import type { SourceListStore } from '../model/sourceListStore';
import { filterDisplayGroups, isViewFilterActive, type ViewFilter } from '../rows/filterGroups';
import { SingleTreeGroupList, type SourceGroupListProps } from './tree/SingleTreeGroupList';

/** The panel style whose list has two columns. In all others the list has one. */
export const DOUBLE_ROW_PANEL_STYLE = 'big';
export const CONSOLE_PANEL_STYLE = 'console';

interface ShownGroupsProps
  extends Omit<SourceGroupListProps, 'groups' | 'found' | 'members' | 'initialExpandedKeys'>,
    ViewFilter {
  store: SourceListStore;
  panelStyle: string;
  initialExpandedGroupIds?: readonly number[];
  outerScroll?: boolean;
}

/** Shows what the search and the filter leave of the groups. Only this is drawn when the switcher tells something. */
export function ShownGroups({ store, panelStyle, searchKeyword, signalOnly, ...others }: ShownGroupsProps) {
  const { initialExpandedGroupIds, outerScroll, ...view } = others;
  // A group in which nothing has changed stays the same record, so that nothing is laid out anew for it.
  const all = useSteady(useStore(store, ({ groups }) => groups));
  const isSearch = isViewFilterActive({ searchKeyword, signalOnly });
  const filter = useMemo(
    () => perGroup((group) => filterDisplayGroups([group], { searchKeyword, signalOnly })),
    [searchKeyword, signalOnly],
  );
  const groups = useMemo(() => filter(all), [all, filter]);
  const members = useMemo(() => describeMembers(all), [all]);
  const found = useMemo(() => (isSearch ? describeMembers(groups) : undefined), [groups, isSearch]);
  const initialExpandedKeys = useMemo(() => initialExpandedGroupIds?.map(groupTreeKey), [initialExpandedGroupIds]);

  const shown = { ...view, groups, members, found };
  if (panelStyle === DOUBLE_ROW_PANEL_STYLE)
    return <SourceGroupDoubleRow {...shown} initialExpandedGroupIds={initialExpandedGroupIds} />;
  const cardStyle = panelStyle === CONSOLE_PANEL_STYLE ? CardStyle.console : CardStyle.pc;
  return (
    <SingleTreeGroupList
      {...shown}
      cardStyle={cardStyle}
      outerScroll={outerScroll}
      initialExpandedKeys={initialExpandedKeys}
    />
  );
}
