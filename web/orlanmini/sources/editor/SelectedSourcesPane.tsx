/*
 * Draws the pane of chosen sources, with a search, marks for removing several at once, and a
 * remove button on each row. The choice and the marks belong to `selection`, and each action calls
 * one of its methods; only the search text is local. The rows are collected from `selection` again
 * when its revision or the search changes.
 */
import { Checkbox } from 'antd';
import { memo, useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { SearchInput } from '../../../kit/controls/textInputs';
import { useFormatMessage } from '../../messages/lookup';
import { EditorRowList } from './EditorRowList';
import { LeafName } from './LeafName';
import type { SourcePaneProps } from './SignalSourcePane';
import type { SignalLeaf } from './sourceChoices';

interface SelectedSourcesPaneProps extends SourcePaneProps {
  /** The sources that are marked to be taken out. */
  rightCheckedSet: ReadonlySet<string>;
}

/** Lists the sources that are chosen for a group, in the order that they will have in it. */
export const SelectedSourcesPane = memo(function SelectedSourcesPane(props: SelectedSourcesPaneProps) {
  const { selection, selectionRevision, rightCheckedSet, store } = props;
  const formatMessage = useFormatMessage();
  const [search, setSearch] = useState('');
  const title = formatMessage({ id: 'custom-group-modal.right-title' });
  const wanted = search.trim().toLowerCase();

  // `selection` stays the same object when its content changes, so `selectionRevision` has to be a
  // dependency although the callback does not read it. Without it the rows would go stale.
  const rows = useMemo(
    () => selection.collectSelectedLeaves().filter(({ label }) => label.toLowerCase().includes(wanted)),
    [selection, selectionRevision, wanted],
  );
  // During a search only marks on visible rows count. With 5 marks, of which 2 are among 3 found
  // rows, this gives 2, and the header checkbox is drawn as partly checked.
  const markedCount = wanted ? rows.filter(({ key }) => rightCheckedSet.has(key)).length : rightCheckedSet.size;
  // An empty list must not count as fully marked, since 0 >= 0 would hold.
  const isAllMarked = rows.length > 0 && markedCount >= rows.length;

  function mark(key: string): void {
    // Works on a copy, because the set in the props is read-only. `delete` returns false when the
    // key was not marked, and then it is added.
    const marked = new Set(rightCheckedSet);
    if (!marked.delete(key)) marked.add(key);
    selection.setRightCheckedSet(marked);
  }

  // The header checkbox replaces the whole set of marks: checking it marks just the rows in view,
  // and unchecking it clears the marks on hidden rows too. The number beside it counts all marks,
  // whatever the search shows.
  return (
    <section className="editor-pane" aria-label={title}>
      <header>
        <Checkbox
          checked={isAllMarked}
          indeterminate={markedCount > 0 && !isAllMarked}
          disabled={rows.length === 0}
          onChange={({ target }) =>
            selection.setRightCheckedSet(new Set(target.checked ? rows.map(({ key }) => key) : []))
          }
        >
          {rightCheckedSet.size} / {selection.checkedLeafCount}
        </Checkbox>
        {rightCheckedSet.size > 0 && (
          <KitButton size="small" onClick={() => selection.removeRightCheckedBatch()}>
            {formatMessage({ id: 'custom-group-modal.batch-remove' })}
          </KitButton>
        )}
        <span className="ellipsis">{title}</span>
      </header>
      <SearchInput
        placeholder={formatMessage({ id: 'custom-group-modal.search-placeholder' })}
        value={search}
        onChange={setSearch}
      />
      <EditorRowList<SignalLeaf>
        label={title}
        emptyText={formatMessage({ id: wanted ? 'search-data-empty' : 'custom-group-modal.right-empty' })}
        rows={rows}
        keyOf={({ key }) => key}
      >
        {(leaf) => (
          <>
            <Checkbox checked={rightCheckedSet.has(leaf.key)} onChange={() => mark(leaf.key)}>
              <LeafName leaf={leaf} store={store} />
            </Checkbox>
            <button
              type="button"
              className="remove"
              title={formatMessage({ id: 'common.remove' })}
              aria-label={formatMessage({ id: 'common.remove' })}
              onClick={() => selection.removeFromSelected(leaf.key)}
            >
              <KitIcon type="icon-close-line" />
            </button>
          </>
        )}
      </EditorRowList>
    </section>
  );
});
