/*
 * Draws the pane from which sources are chosen, as groups that fold with their sources below them.
 * Groups and sources are flattened into one list of rows, which depends on the search text and the
 * unfolded keys, both held here. Whether something is checked or disabled is asked of `selection`
 * while drawing, and each change of a checkbox goes back to it.
 */
import { Checkbox } from 'antd';
import { memo, useMemo, useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { SearchInput } from '../../../kit/controls/textInputs';
import { useFormatMessage } from '../../messages/lookup';
import type { SourceListStore } from '../model/sourceListStore';
import type { CustomGroupSelection } from './CustomGroupSelection';
import { EditorRowList } from './EditorRowList';
import { LeafName } from './LeafName';
import type { SignalGroupOption, SignalLeaf } from './sourceChoices';

export interface SourcePaneProps {
  selection: CustomGroupSelection;
  /** The number of the newest selection. It has the pane drawn anew, since the selection stays the same object. */
  selectionRevision: number;
  /** Knows the present names of the sources. */
  store: SourceListStore;
}

interface SignalSourcePaneProps extends SourcePaneProps {
  defaultExpandedGroupKeys: readonly string[];
}

/**
 * One row of the flat list. Without `leaf` it is the heading of the group; with it, a source
 * inside that group.
 */
type Row = { group: SignalGroupOption; leaf?: SignalLeaf };

/** The groups that offer a source whose name contains the text, with these sources only. */
function filterGroups(groups: readonly SignalGroupOption[], search: string): readonly SignalGroupOption[] {
  const wanted = search.trim().toLowerCase();
  if (!wanted) return groups;
  // Builds new group objects, so the groups in the bundle keep their full children. Only the names
  // of sources are compared: a group whose own title matches is still dropped if none of its
  // sources do.
  return groups
    .map((group) => ({
      ...group,
      children: group.children.filter(({ label }) => label.toLowerCase().includes(wanted)),
    }))
    .filter(({ children }) => children.length > 0);
}

/** Lists all sources that can be chosen for a group, below the groups of the device. */
export const SignalSourcePane = memo(function SignalSourcePane(props: SignalSourcePaneProps) {
  const { selection, defaultExpandedGroupKeys, store } = props;
  const { bundle, checkedLeafCount, totalLeafCount, leftHeaderState, signalSelectionDisabled } = selection;
  const formatMessage = useFormatMessage();
  const [search, setSearch] = useState('');
  // The default keys are read on the first render only. Later changes to that prop do not fold or
  // unfold anything.
  const [expandedKeys, setExpandedKeys] = useState<ReadonlySet<string>>(() => new Set(defaultExpandedGroupKeys));
  const title = formatMessage({ id: 'custom-group-modal.left-title' });
  const isSearching = search.trim() !== '';

  // A search shows the sources of each remaining group, folded or not. Without one, an unfolded
  // group with 3 sources and a folded one with 2 give 5 rows: two headings and three sources.
  const rows = useMemo(
    () =>
      filterGroups(bundle.treeData, search).flatMap((group): Row[] => [
        { group },
        ...(isSearching || expandedKeys.has(group.groupKey) ? group.children.map((leaf) => ({ group, leaf })) : []),
      ]),
    [bundle, search, isSearching, expandedKeys],
  );

  function searchFor(text: string): void {
    setSearch(text);
    // Hidden groups are forgotten here, so that they come back folded.
    const shown = new Set(filterGroups(bundle.treeData, text).map(({ groupKey }) => groupKey));
    // With A and B unfolded, a text found only in A leaves just A in the set, so B is folded once
    // the search is cleared. A blank text keeps all groups and so changes nothing.
    setExpandedKeys(new Set([...expandedKeys].filter((key) => shown.has(key))));
  }

  function fold(groupKey: string): void {
    const others = new Set(expandedKeys);
    if (!others.delete(groupKey)) others.add(groupKey);
    setExpandedKeys(others);
  }

  function drawGroup({ groupKey, title: name }: SignalGroupOption) {
    const isExpanded = isSearching || expandedKeys.has(groupKey);
    // Counted from the bundle and not from the filtered children, so the number stays the same
    // during a search. A group without an entry shows 0.
    const count = bundle.leafKeysByGroup.get(groupKey)?.length ?? 0;
    return (
      <>
        <button
          type="button"
          className="fold"
          aria-label={name}
          aria-expanded={isExpanded}
          onClick={() => fold(groupKey)}
        >
          <KitIcon type={isExpanded ? 'icon-arrow-down-s-line' : 'icon-arrow-right-s-line'} />
        </button>
        <Checkbox
          {...selection.getGroupCheckState(groupKey)}
          disabled={selection.isGroupSelectionDisabled(groupKey)}
          onChange={({ target }) => selection.toggleGroup(groupKey, target.checked)}
        >
          <span className="group-title">
            <KitIcon type="icon-wenjianjia" />{' '}
            <span className="ellipsis" title={name}>
              {name}
            </span>
            <span>{` (${count})`}</span>
          </span>
        </Checkbox>
      </>
    );
  }

  // State is looked up by the key of the source alone, so a source that stands in two groups looks
  // the same in both.
  function drawLeaf(leaf: SignalLeaf) {
    return (
      <Checkbox
        className="in-group"
        checked={selection.isChecked(leaf.key)}
        disabled={selection.isLeafDisabled(leaf.key)}
        onChange={({ target }) => selection.toggleLeaf(leaf.key, target.checked)}
      >
        <LeafName leaf={leaf} store={store} />
      </Checkbox>
    );
  }

  // The header checkbox stays usable while anything is chosen, even when `signalSelectionDisabled`
  // is set. Row keys of sources start with the group key: source `s` in groups `a` and `b` gives
  // `a/s` and `b/s`, which keeps the keys distinct.
  return (
    <section className="editor-pane" aria-label={title}>
      <header>
        <Checkbox
          {...leftHeaderState}
          disabled={signalSelectionDisabled && checkedLeafCount === 0}
          onChange={({ target }) => selection.toggleAllLeaves(target.checked)}
        >
          {checkedLeafCount} / {totalLeafCount}
        </Checkbox>
        <span className="ellipsis">{title}</span>
      </header>
      <SearchInput
        placeholder={formatMessage({ id: 'custom-group-modal.search-placeholder' })}
        value={search}
        onChange={searchFor}
      />
      <EditorRowList<Row>
        label={title}
        emptyText={formatMessage({ id: isSearching ? 'search-data-empty' : 'live-bkg-serial-list-empty' })}
        rows={rows}
        keyOf={({ group, leaf }) => (leaf ? `${group.groupKey}/${leaf.key}` : group.groupKey)}
      >
        {({ group, leaf }) => (leaf ? drawLeaf(leaf) : drawGroup(group))}
      </EditorRowList>
    </section>
  );
});
