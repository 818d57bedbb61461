import { expect, test } from 'vitest';
import { SignalState, SourceType } from '../../model/enums';
import { flattenGroupSections, sectionSignature } from '../model/groupSections';
import { buildGroupTreeData } from '../model/groupTree';
import { CardStyle, type GroupNode, ROOT_PARENT_ID, SourceDisplay, type SourceThumb } from '../model/records';
import { groupSignals } from '../model/signalRecords';
import {
  buildDoubleRowRows,
  DoubleRowRows,
  groupSourceUnits,
  unitKeyOf,
  visibleGroupIdsFromScroll,
} from './doubleRowRows';
import { filterDisplayGroups, type ViewFilter } from './filterGroups';
import { filterTreeByViewFilter } from './filterTree';
import { treeRowHeightsFor } from './rowMetrics';
import { TreeExpandedKeys } from './TreeExpandedKeys';
import { applySingleTreeRowGaps, flattenSingleTreeRows, rowLayoutOptions, rowOffsets } from './treeRows';
import { computeVisibleRows, estimateDoubleRowVisibleRange } from './visibleRange';

const crops = (...names: string[]) => names.map((name, at) => ({ cropId: at + 1, name, cropIdObj: { sourceId: 1 } }));
const camera: SourceThumb = {
  sourceId: 1,
  name: 'Camera',
  state: SignalState.haveSignal,
  crops: crops('left', 'right', 'wide'),
};
const player: SourceThumb = { sourceId: 2, name: 'Player', state: SignalState.haveSignalCopy };
const GROUPS: GroupNode[] = [
  {
    groupId: 1,
    groupName: 'Stage',
    parentId: ROOT_PARENT_ID,
    sourceList: [player],
    children: [{ groupId: 2, groupName: 'Left', parentId: 1, sourceList: [camera, player] }],
  },
];
const TREE = buildGroupTreeData(GROUPS, { nestCrops: true });
const ALL_OPEN = ['group-1', 'group-2', 'source-2-1-2'];

test.for([
  ['nothing', {}, ['Player', 'Camera', 'left', 'right', 'wide', 'Player']],
  ['the name of a source', { searchKeyword: 'camera' }, ['Camera', 'left', 'right', 'wide']],
  ['the name of a crop', { searchKeyword: ' RIGHT ' }, ['Camera', 'right']],
  ['the name of a group', { searchKeyword: 'stage' }, []],
  ['a signal', { signalOnly: true }, ['Camera', 'left', 'right', 'wide']],
] as const)('groups and tree are narrowed alike by %s', ([, change, expected]) => {
  const filter: ViewFilter = { searchKeyword: '', signalOnly: false, ...change };
  const tree = filterTreeByViewFilter(TREE, filter, (_, fallback) => fallback);
  const rows = flattenSingleTreeRows(tree, ALL_OPEN, treeRowHeightsFor());
  expect(rows.flatMap(({ node }) => (node.isGroup ? [] : node.signal.general.name))).toEqual(expected);

  const groups = filterDisplayGroups(GROUPS, filter);
  const signals = flattenGroupSections(groups).flatMap(({ sources }) => sources);
  expect(signals.map(({ general }) => general.name)).toEqual(expected);
});

test('a source that is found keeps a crop that its group also lists by itself', () => {
  const [left] = camera.crops ?? [];
  const alone = { sourceId: 1, sourceType: SourceType.crop, name: 'left', ownCrop: left };
  const tree = buildGroupTreeData(
    [{ groupId: 3, groupName: 'Both', parentId: ROOT_PARENT_ID, sourceList: [alone, camera] }],
    { nestCrops: true },
  );
  const find = (searchKeyword: string) =>
    flattenSingleTreeRows(
      filterTreeByViewFilter(tree, { searchKeyword, signalOnly: false }, (_, fallback) => fallback),
      ['group-3', 'source-3-1-2'],
      treeRowHeightsFor(),
    ).flatMap(({ node }) => (node.isGroup ? [] : node.signal.general.name));
  expect(find('camera')).toEqual(['Camera', 'left', 'right', 'wide']);
  expect(find('left')).toEqual(['left', 'Camera', 'left']);
});

test('a search goes by the names that sources have now', () => {
  const filter = { searchKeyword: 'tower', signalOnly: false };
  const renamed = { ...camera, crops: [{ ...camera.crops?.[0], cropId: 1, name: 'Tower' }] };
  const tree = filterTreeByViewFilter(TREE, filter, (key, fallback) => (key === '1-2' ? renamed : fallback));
  expect(flattenSingleTreeRows(tree, ALL_OPEN, treeRowHeightsFor()).map(({ treeKey }) => treeKey)).toEqual([
    'group-1',
    'group-2',
    'source-2-1-2',
    'source-2-1-8',
  ]);
});

test.for([
  [SourceDisplay.card, CardStyle.pc, [36, 180, 36, 172, 136, 136, 136, 180]],
  [SourceDisplay.list, CardStyle.pc, [36, 72, 36, 72, 72, 72, 72, 80]],
  [SourceDisplay.list, CardStyle.console, [44, 80, 44, 80, 80, 80, 80, 88]],
] as const)('rows of the %s on the %s have fixed heights', ([sourceDisplay, cardStyle, expected]) => {
  const look = { sourceDisplay, cardStyle };
  const rows = flattenSingleTreeRows(TREE, ALL_OPEN, treeRowHeightsFor(sourceDisplay, cardStyle));
  expect(applySingleTreeRowGaps(rows, rowLayoutOptions(look)).map(({ totalHeight }) => totalHeight)).toEqual(expected);

  const offsets = rowOffsets(rows, rowLayoutOptions(look));
  const visible = computeVisibleRows({ rows, offsets, scrollTop: 0, viewportHeight: 1, bufferRows: 1 });
  expect([visible.rowStart, visible.rowEnd, [...visible.sourceKeys]]).toEqual([0, 1 - Number(expected[0] > 33), []]);
});

test('a source counts as visible while only its crops are on the screen', () => {
  const rows = flattenSingleTreeRows(TREE, ALL_OPEN, treeRowHeightsFor());
  const offsets = rowOffsets(rows);
  const last = rows.findLastIndex(({ node }) => !node.isGroup && node.signal.general.name === 'wide');
  const scrollTop = (offsets[last] ?? 0) + 1;
  const visible = computeVisibleRows({ rows, offsets, scrollTop, viewportHeight: 1, bufferRows: 0 });
  expect([visible.rowStart, visible.rowEnd, [...visible.sourceKeys]]).toEqual([last, last, ['1-2']]);
});

test('an input and its crop can both be members of a group', () => {
  const sourceList = [camera, { sourceId: 3, sourceType: 8, name: 'wide' }];
  const tree = buildGroupTreeData([{ groupId: 2, groupName: '', parentId: -1, sourceList }], { nestCrops: true });
  const keys = flattenSingleTreeRows(tree, ALL_OPEN, treeRowHeightsFor()).map(({ treeKey }) => treeKey);
  expect(new Set(keys).size).toBe(6);
});

test('what is open follows commands, the tree and a search', () => {
  const keys = new TreeExpandedKeys();
  expect(keys.follow({ treeData: [] })).toEqual([]);
  expect(keys.follow({ treeData: TREE })).toEqual(['group-1']);
  const all = keys.follow({ treeData: TREE, isViewFilterActive: true });
  expect(all).toEqual(ALL_OPEN);
  keys.handleExpand(['group-1']);
  expect(keys.follow({ treeData: TREE, isViewFilterActive: true })).toEqual(['group-1']);

  const bulkExpandCommand = { revision: 1, keys: [] };
  expect(keys.follow({ treeData: TREE, bulkExpandCommand })).toEqual([]);
  keys.handleExpand(['group-1', 'group-9']);
  expect(keys.follow({ treeData: TREE, bulkExpandCommand })).toEqual(['group-1']);
  expect(new TreeExpandedKeys().follow({ treeData: TREE, seedAllGroups: true })).toEqual(['group-1', 'group-2']);
});

const LEAVES = flattenGroupSections(GROUPS);
const list = {
  leafGroups: LEAVES,
  leafStructureSig: sectionSignature(LEAVES),
  expandedSet: new Set([1, 2]),
  columns: 2,
  sourceDisplay: SourceDisplay.card,
  getLeafSources: ({ sources }: (typeof LEAVES)[number]) => sources,
};

test('two columns show each source with its crops, and only the rows of a change are new', () => {
  const rows = new DoubleRowRows();
  const closed = rows.update(list);
  expect(closed.map(({ rowKey, totalHeight }) => [rowKey, totalHeight])).toEqual([
    ['header-1', 32],
    ['grid-1-0', 84],
    ['header-2', 44],
    ['grid-2-0', 84],
  ]);
  const cropHeightPatch = { revision: 1, groupId: 2 };
  const open = rows.update({ ...list, cropHeightPatch, isUnitCropsExpanded: () => true });
  expect(open[3]).toMatchObject({ height: 76 + 8 + 3 * 76 + 2 * 8, cropLayoutSig: '10' });
  expect(open.slice(0, 3)).toEqual(closed.slice(0, 3));
  expect(open.findIndex((row, at) => row !== closed[at])).toBe(3);

  const renamed = groupSignals({ sourceList: [{ ...player, name: 'Other' }] });
  const next = rows.update({
    ...list,
    isUnitCropsExpanded: () => true,
    getLeafSources: (leaf) => (leaf.groupId === 1 ? renamed : leaf.sources),
  });
  expect(next.map((row, at) => row === open[at])).toEqual([true, false, true, true]);
});

test('a crop without its source stands by itself', () => {
  const [main, ...own] = groupSignals({ sourceList: [camera] });
  expect(groupSourceUnits(own)).toHaveLength(3);
  expect(groupSourceUnits(main ? [main, ...own] : [])).toMatchObject([{ crops: own }]);
});

test('what two columns show is where their rows stand', () => {
  const many = Array.from({ length: 30 }, (_, at) => ({ ...GROUPS[0], groupId: at + 10, children: [] }) as GroupNode);
  const groups = [{ ...many[0], groupId: 1, sourceList: [camera] } as GroupNode, ...many];
  const leafGroups = flattenGroupSections(groups);
  const [unit] = groupSourceUnits(leafGroups[0]?.sources ?? []);
  const expandedSet = new Set([1, 12]);
  const isUnitCropsExpanded = () => true;
  const rows = buildDoubleRowRows({ ...list, leafGroups, expandedSet, isUnitCropsExpanded });
  const at = rows.findIndex(({ rowKey }) => rowKey === 'grid-12-0');
  const scrollTop = rows.slice(0, at + 1).reduce((sum, { totalHeight }) => sum + totalHeight, 0) - 1;
  const snapshot = {
    scrollTop,
    viewportHeight: 20,
    expandedGroupIds: [...expandedSet],
    expandedUnitKeys: unit ? [unitKeyOf(1, unit)] : [],
  };
  expect([...estimateDoubleRowVisibleRange(groups, snapshot, (group) => group).groupIds]).toEqual([12, 13]);

  const position = { scrollTop: 440, viewportHeight: 44, overscanPx: 0, getSourceCount: () => 1 };
  expect(visibleGroupIdsFromScroll({ ...list, ...position, leafGroups, expandedSet: new Set() })).toEqual([19, 20]);
  expect(visibleGroupIdsFromScroll({ ...list, ...position, leafGroups, viewportHeight: 0 })).toEqual([]);
});
