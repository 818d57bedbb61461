/*
 * Checks the rules of a selection without drawing a page: order, counts, marks and limits. Each
 * test builds its selection from groups that partly offer the same source, changes it through the
 * public methods, and reads back the chosen ids or the states of the boxes. The last test also
 * covers the step before, in which the members of an edited group are added to the offer.
 */
import { expect, test } from 'vitest';
import { CustomGroupSelection } from './CustomGroupSelection';
import { appendEditedGroupSources, buildSelectionBundle, type SignalLeaf } from './sourceChoices';

const leaf = (sourceId: number, sourceType = 2): SignalLeaf => ({
  key: `${sourceId}-${sourceType}`,
  label: `Input ${sourceId}`,
  sourceId,
  sourceType,
});
const [A, B, C] = [leaf(1), leaf(2), leaf(3)];
/**
 * Source 3 is in two groups, so the groups have four places but only three sources. The empty
 * group checks that a total of zero does not count as fully chosen.
 */
const OPTIONS = [
  { groupKey: 'card', title: 'Card', children: [A, B, C] },
  { groupKey: 'links', title: 'Links', children: [C] },
  { groupKey: 'empty', title: 'Empty', children: [] },
];

function select(options: ConstructorParameters<typeof CustomGroupSelection>[1] = {}) {
  const selection = new CustomGroupSelection(buildSelectionBundle(OPTIONS), options);
  const read = () => selection.collectSelectedLeaves().map(({ sourceId }) => sourceId);
  // The states come in a fixed order: the header, then card, links and empty.
  const readBoxes = () =>
    [selection.leftHeaderState, ...['card', 'links', 'empty'].map((key) => selection.getGroupCheckState(key))].map(
      ({ checked, indeterminate }) => (checked ? 'all' : indeterminate ? 'some' : 'none'),
    );
  return { selection, read, readBoxes };
}

test('sources keep the order in which they were chosen, and a group that is chosen again comes last', () => {
  const { selection, read } = select({ initialCheckedLeafKeys: [C.key] });
  selection.toggleLeaf(A.key, true);
  selection.toggleLeaf(B.key, true);
  expect(read()).toEqual([3, 1, 2]);
  // Taking source 3 out and choosing it again moves it from the front to the end.
  selection.toggleGroup('links', false);
  selection.toggleGroup('links', true);
  expect(read()).toEqual([1, 2, 3]);
  selection.toggleLeaf(B.key, false);
  // Before this the order is 1, 3. Choosing all empties the selection and fills it as offered, so
  // source 2 does not simply come last.
  selection.toggleAllLeaves(true);
  expect(read()).toEqual([1, 2, 3]);
});

test('a source that two groups offer counts once in all, and in both', () => {
  const { selection, readBoxes } = select();
  selection.toggleLeaf(C.key, true);
  expect(readBoxes()).toEqual(['some', 'some', 'all', 'none']);
  // Source 3 is already chosen and is skipped here, so no group counts it twice.
  selection.toggleGroup('card', true);
  expect([selection.checkedLeafCount, selection.totalLeafCount, ...readBoxes()]).toEqual([
    3,
    3,
    'all',
    'all',
    'all',
    'none',
  ]);
});

test('a source that leaves the selection is no longer marked', () => {
  const { selection, read } = select({ initialCheckedLeafKeys: [A.key, B.key, C.key] });
  selection.setRightCheckedSet(new Set([A.key, B.key]));
  // Source 1 loses its mark along with its place, so the batch below takes out source 2 alone.
  selection.toggleLeaf(A.key, false);
  expect([...selection.rightCheckedSet]).toEqual([B.key]);
  selection.removeRightCheckedBatch();
  expect([read(), selection.rightCheckedSet.size]).toEqual([[3], 0]);
});

test('a full selection takes no more, and a closed one only gives up', () => {
  const full = select({ maxSelectedSources: 2, initialCheckedLeafKeys: [C.key] });
  // One place is free. Source 1 takes it and source 2 is refused. The header still shows all, as
  // it compares 2 with the smaller of 3 offered and 2 allowed.
  full.selection.toggleGroup('card', true);
  expect([full.read(), full.readBoxes()]).toEqual([
    [3, 1],
    ['all', 'some', 'all', 'none'],
  ]);
  expect([A, B].map(({ key }) => full.selection.isLeafDisabled(key))).toEqual([false, true]);
  // All are taken out first, then the first two offered are chosen, so source 3 is dropped.
  full.selection.toggleAllLeaves(true);
  expect(full.read()).toEqual([1, 2]);

  // The first choice is put in without asking whether there is room, so source 3 is chosen even
  // here.
  const closed = select({ signalSelectionDisabled: true, initialCheckedLeafKeys: [C.key] });
  closed.selection.toggleAllLeaves(true);
  closed.selection.toggleLeaf(A.key, true);
  expect(closed.read()).toEqual([3]);
  closed.selection.toggleLeaf(C.key, false);
  expect(closed.read()).toEqual([]);
});

test('editing keeps members that no group offers, and finds one whose type has changed', () => {
  const logo = { sourceId: 9, sourceType: 8, name: 'Logo corner' };
  // The repeated logo is added once, and source 1 not at all, since a group already offers it.
  const options = appendEditedGroupSources(OPTIONS, { groupName: 'Mine', sourceList: [logo, { sourceId: 1 }, logo] });
  expect(options.slice(3)).toEqual([
    { groupKey: '__edit_group_sources__', title: 'Mine', children: [{ ...leaf(9, 8), label: 'Logo corner' }] },
  ]);
  // '2-7' finds source 2 under its present type, while '55-2' matches nothing and is left out.
  const initialCheckedLeafKeys = ['9-8', '2-7', '55-2'];
  const selection = new CustomGroupSelection(buildSelectionBundle(options), { initialCheckedLeafKeys });
  expect(selection.collectSelectedLeaves().map(({ key }) => key)).toEqual(['9-8', '2-2']);
  expect(appendEditedGroupSources(OPTIONS, { groupName: 'Empty' })).toBe(OPTIONS);
});
