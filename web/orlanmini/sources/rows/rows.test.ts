/*
 * Runs the list in one column and the list in two columns over the same small set of groups, and
 * compares their rows with fixed names, keys, heights and indents. The groups first pass through
 * the filter, then through one of the two layouts, which are told by a set of keys what is open.
 * Two further tests follow those open keys by themselves, through seeding, toggles, searches and
 * commands. The fixtures are shared between the tests, so a test makes altered copies and leaves
 * them as they are.
 */
import { expect, test } from 'vitest';
import { SignalState, SourceType } from '../../model/enums';
import { CardStyle, type GroupNode, ROOT_PARENT_ID, SourceDisplay, type SourceThumb } from '../model/records';
import { layOutDoubleRow, listSections } from './doubleRowRows';
import { filterDisplayGroups, type ViewFilter } from './filterGroups';
import { totalHeightOf } from './listRow';
import { type FoldedList, followList, type OpenKeys, toggleKey } from './openKeys';
import { layOutTree, listTreeFolds, type TreeLook } from './treeRows';

const crops = (...names: string[]) => names.map((name, at) => ({ cropId: at + 1, name, cropIdObj: { sourceId: 1 } }));
const camera: SourceThumb = {
  sourceId: 1,
  name: 'Camera',
  state: SignalState.haveSignal,
  crops: crops('left', 'right', 'wide'),
};
const player: SourceThumb = { sourceId: 2, name: 'Player', state: SignalState.haveSignalCopy };
/**
 * Player is a member of both groups, so its rows need keys that also name the group.
 */
const GROUPS: GroupNode[] = [
  {
    groupId: 1,
    groupName: 'Stage',
    parentId: ROOT_PARENT_ID,
    sourceList: [player],
    children: [{ groupId: 2, groupName: 'Left', parentId: 1, sourceList: [camera, player] }],
  },
];
/**
 * Group 3 is not in `GROUPS`. Its two keys serve the test that builds the group 'Both'.
 */
const ALL_OPEN = new Set(['group-1', 'group-2', 'group-3', 'source-2-1-2', 'source-3-1-2']);

const LOOK: TreeLook = { sourceDisplay: SourceDisplay.card, cardStyle: CardStyle.pc };
const nameSources = (groups: readonly GroupNode[]) =>
  layOutTree(groups, ALL_OPEN, LOOK).flatMap((row) => (row.kind === 'group' ? [] : row.signal.general.name));

// Group names are not searched, so 'stage' finds nothing. Spaces and case do not matter, and a
// crop that is found keeps its source but not its sister crops. Player, with `haveSignalCopy`,
// does not pass as a signal.
test.for([
  ['nothing', {}, ['Player', 'Camera', 'left', 'right', 'wide', 'Player']],
  ['the name of a source', { searchKeyword: 'camera' }, ['Camera', 'left', 'right', 'wide']],
  ['the name of a crop', { searchKeyword: ' RIGHT ' }, ['Camera', 'right']],
  ['the name of a group', { searchKeyword: 'stage' }, []],
  ['a signal', { signalOnly: true }, ['Camera', 'left', 'right', 'wide']],
] as const)('both looks of the list are narrowed alike by %s', ([, change, expected]) => {
  const filter: ViewFilter = { searchKeyword: '', signalOnly: false, ...change };
  const groups = filterDisplayGroups(GROUPS, filter);
  expect(nameSources(groups)).toEqual(expected);
  // A slot can be empty when a row is not full. The crops are read from the unit, whether they are
  // open or not.
  const inColumns = layOutDoubleRow(listSections(groups, true), ALL_OPEN, SourceDisplay.card).flatMap((row) =>
    row.kind === 'header' ? [] : row.slots.flatMap((unit) => (unit ? [unit.main, ...unit.crops] : [])),
  );
  expect(inColumns.map(({ general }) => general.name)).toEqual(expected);
});

test('a source that is found keeps a crop that its group also lists by itself, in a row of its own', () => {
  const [left] = camera.crops ?? [];
  const alone = { sourceId: 1, sourceType: SourceType.crop, name: 'left', ownCrop: left };
  const groups = [{ groupId: 3, groupName: 'Both', parentId: ROOT_PARENT_ID, sourceList: [alone, camera] }];
  const find = (searchKeyword: string) =>
    nameSources(filterDisplayGroups(groups, { searchKeyword, signalOnly: false }));
  expect(find('camera')).toEqual(['Camera', 'left', 'right', 'wide']);
  expect(find('left')).toEqual(['left', 'Camera', 'left']);
  // One group, the lone crop, Camera and its three crops make 6 rows. A key used twice would make
  // the set smaller.
  expect(new Set(layOutTree(groups, ALL_OPEN, LOOK).map(({ rowKey }) => rowKey)).size).toBe(6);
});

// Heights include the gap before a row. In cards on the pc, a group takes 32 + 4 = 36, the first
// source 172 + 8 = 180, and open Camera 164 + 8 = 172. Its crops stand in 16 + 12 = 28.
test.for([
  [SourceDisplay.card, CardStyle.pc, [36, 180, 36, 172, 136, 136, 136, 180], [0, 12, 16, 16, 28, 28, 28, 28]],
  [SourceDisplay.list, CardStyle.pc, [36, 72, 36, 72, 72, 72, 72, 80], [0, 0, 16, 16, 16, 16, 16, 16]],
  [SourceDisplay.list, CardStyle.console, [44, 80, 44, 80, 80, 80, 80, 88], [0, 2, 16, 18, 18, 18, 18, 18]],
] as const)('rows of the %s on the %s have fixed places', ([sourceDisplay, cardStyle, heights, indents]) => {
  const rows = layOutTree(GROUPS, ALL_OPEN, { sourceDisplay, cardStyle });
  expect(rows.map(totalHeightOf)).toEqual(heights);
  expect(rows.map(({ indent }) => indent)).toEqual(indents);
});

test('what is open follows commands, the groups and a search', () => {
  const all = listTreeFolds(GROUPS);
  const groupKeys = ['group-1', 'group-2'];
  let open: OpenKeys = { keys: new Set() };
  // Each result is the start of the next step, so the steps below depend on their order.
  const follow = (list: Partial<FoldedList>) => {
    open = followList(open, { folds: all, seedAllGroups: true, ...list });
    return [...open.keys];
  };
  const toggle = (key: string) => {
    open = { ...open, keys: toggleKey(open.keys, key) };
  };
  // An empty list does not use up the seeding: the groups that come next still open.
  expect(follow({ folds: [] })).toEqual([]);
  expect(follow({})).toEqual(groupKeys);
  toggle('group-2');
  const found = all.slice(0, -1);
  expect(follow({ folds: found, isSearch: true })).toEqual(expect.arrayContaining([...groupKeys, 'source-2-1-2']));
  toggle('group-2');
  expect(follow({ folds: found, isSearch: true })).not.toContain('group-2');
  // The same keys in a new array count as a new search result, which opens `group-2` again.
  expect(follow({ folds: [...found], isSearch: true })).toContain('group-2');

  const bulkExpandCommand = { revision: 1, keys: groupKeys };
  expect(follow({ folds: open.folds, isSearch: true, bulkExpandCommand })).toEqual(groupKeys);
  expect(follow({ bulkExpandCommand })).toEqual(groupKeys);
  toggle('source-2-1-2');
  const withoutCrops = GROUPS.flatMap(({ children = [] }) => children).map((group) => ({
    ...group,
    sourceList: [{ ...camera, crops: [] }],
  }));
  // The command with revision 1 has been followed already, so it does not close the source again.
  // `group-1` is dropped because it is gone.
  expect(follow({ folds: listTreeFolds(withoutCrops), bulkExpandCommand })).toEqual(['group-2', 'source-2-1-2']);
  expect(followList(open, { folds: open.folds ?? [], bulkExpandCommand })).toBe(open);
});

test.for([
  [{}, ['group-1']],
  [{ seedAllGroups: true }, ['group-1', 'group-2']],
  [{ seedAllGroups: true, initialExpandedKeys: ['group-2', 'group-9'] }, ['group-2']],
] as const)('with %o, a list begins with %o open', ([first, keys]) => {
  expect([...followList({ keys: new Set() }, { folds: listTreeFolds(GROUPS), ...first }).keys]).toEqual(keys);
});

test('two columns show each group with its path, and make room for open crops', () => {
  const lay = (groups: GroupNode[], isSearch: boolean, ...keys: string[]) =>
    layOutDoubleRow(listSections(groups, isSearch), new Set(['group-1', 'group-2', ...keys]), SourceDisplay.card);
  const read = (rows: ReturnType<typeof lay>) => rows.map((row) => [row.rowKey, totalHeightOf(row)]);
  const closed = lay(GROUPS, false);
  expect(read(closed)).toEqual([
    ['group-1', 44],
    ['grid-1-0', 84],
    ['group-2', 44],
    ['grid-2-0', 84],
  ]);
  expect(closed[2]).toMatchObject({ titles: ['Stage', 'Left'], isCustom: true });
  // Camera with three open crops sets the height of the whole row: 76 + 3 × 84 = 328.
  expect(lay(GROUPS, false, 'source-2-1-2')[3]).toMatchObject({
    height: 76 + 3 * (8 + 76),
    openSlots: [true, false],
  });
  const outer = GROUPS.map((group) => ({ ...group, sourceList: [] }));
  // Without a search there are two headers and one grid. A search drops the header of Stage, which
  // has no sources of its own.
  expect([lay(outer, false).length, lay(outer, true).length]).toEqual([3, 2]);
});
