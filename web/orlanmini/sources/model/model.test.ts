import { expect, test } from 'vitest';
import { SignalState, SourceType } from '../../model/enums';
import { flattenGroupSections, sectionSignature } from './groupSections';
import {
  collectBuiltinGroupIds,
  collectCustomDescendantIds,
  collectCustomGroupIds,
  findCustomParentId,
} from './groupSets';
import { buildGroupTreeData, collectExpandableKeys } from './groupTree';
import { BUILTIN_PARENT_ID, type GroupNode, ROOT_PARENT_ID } from './records';
import { flattenSignals } from './signalRecords';
import { makeSourceKey, parseSourceKey, parseSourceTreeKey, signalTreeKey, sourceKeyOfTreeKey } from './sourceKeys';

const group = (groupId: number, parentId: number, rest: Partial<GroupNode> = {}): GroupNode => ({
  groupId,
  parentId,
  groupName: `G${groupId}`,
  ...rest,
});

test.for([
  ['12-2', { sourceId: 12, sourceType: 2 }],
  ['-3-2', undefined],
  ['3-2-1', undefined],
  ['3-', undefined],
  ['3', undefined],
] as const)('the source key %s is read as %o', ([key, expected]) => {
  expect(parseSourceKey(key)).toEqual(expected);
});

test('an input and a camera of one id are two sources in every key', () => {
  const [input, camera] = flattenSignals([{ sourceId: 5 }, { sourceId: 5, sourceType: SourceType.IPC }]);
  const keys = [input, camera].map((signal) => signal && signalTreeKey(7, signal));
  expect(keys).toEqual(['source-7-5-2', 'source-7-5-7']);
  expect(keys.map((key) => key && sourceKeyOfTreeKey(key))).toEqual(['5-2', '5-7']);
  expect(makeSourceKey({ sourceId: 5 })).toBe('5-2');
  expect(parseSourceTreeKey('group-7')).toBeUndefined();
});

test('a source keeps its record until it changes, and lists each crop once', () => {
  const source = { sourceId: 1, state: SignalState.haveSignal, crops: [{ cropId: 4 }, { cropId: '4' }, {}, {}] };
  const signals = flattenSignals([source]);
  expect(signals.map(({ cropId, sourceType }) => [cropId, sourceType])).toEqual([
    [undefined, 2],
    [4, 8],
    [undefined, 8],
    [undefined, 8],
  ]);
  expect(flattenSignals([source])[1]).toBe(signals[1]);
  expect(flattenSignals([{ ...source, state: SignalState.noSignal }])[1]?.auxiliaryInfo.online).toBe(0);
});

test('only the top of a group says whether the operator has made it', () => {
  const groups = [
    group(3, 2),
    group(1, ROOT_PARENT_ID, { children: [group(2, 1)] }),
    group(8, BUILTIN_PARENT_ID, { children: [group(9, 8)] }),
    group(5, 77),
  ];
  expect([...collectCustomGroupIds(groups)].sort()).toEqual([1, 2, 3]);
  expect([...collectBuiltinGroupIds(groups)]).toEqual([8, 9]);
  expect([...collectCustomDescendantIds(groups, 1)]).toEqual([2, 3]);
  expect([findCustomParentId(groups, 3), findCustomParentId(groups, 1), findCustomParentId(groups, 9)]).toEqual([
    2,
    undefined,
    undefined,
  ]);
});

test('the tree and the sections list the sources of a group before its child groups', () => {
  const groups = [
    group(1, ROOT_PARENT_ID, { children: [group(2, 1, { sourceList: [{ sourceId: 3, crops: [{ cropId: 9 }] }] })] }),
  ];
  const tree = buildGroupTreeData(groups, { nestCrops: true });
  expect(collectExpandableKeys(tree)).toEqual(['group-1', 'group-2', 'source-2-3-2']);
  expect(tree[0]?.children?.[0]?.children?.[0]?.children?.[0]).toMatchObject({
    key: 'source-2-9-8',
    cropTreeMeta: { cropIndex: 0, cropCount: 1, parentStoreKey: '3-2' },
  });

  const sections = flattenGroupSections(groups, { omitEmptyBranchHeaders: true });
  expect(sections.map(({ pathTitles, level }) => [...pathTitles, level])).toEqual([['G1', 'G2', 1]]);
  expect(sectionSignature(sections)).toBe('2:source-2-3-2,source-2-9-8');
});
