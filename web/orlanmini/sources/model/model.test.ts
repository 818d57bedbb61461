import { expect, test } from 'vitest';
import { SignalState, SourceType } from '../../model/enums';
import { describeMembers } from './groupSets';
import { type GroupNode, ROOT_PARENT_ID } from './records';
import { toSignalRecord, toSourceUnit } from './signalRecords';
import { makeSourceKey, parseSourceKey, signalTreeKey } from './sourceKeys';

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
  const signals = [{ sourceId: 5 }, { sourceId: 5, sourceType: SourceType.IPC }].map(toSignalRecord);
  expect(signals.map((signal) => signalTreeKey(7, signal))).toEqual(['source-7-5-2', 'source-7-5-7']);
  expect(makeSourceKey({ sourceId: 5 })).toBe('5-2');
});

test('a source keeps its record until it changes, and lists each crop once', () => {
  const source = { sourceId: 1, state: SignalState.haveSignal, crops: [{ cropId: 4 }, { cropId: '4' }, {}, {}] };
  const unit = toSourceUnit(source);
  expect(unit.crops.map(({ cropId, sourceType }) => [cropId, sourceType])).toEqual([
    [4, 8],
    [undefined, 8],
    [undefined, 8],
  ]);
  expect(toSourceUnit(source)).toBe(unit);
  expect(toSourceUnit({ ...source, state: SignalState.noSignal }).crops[0]?.auxiliaryInfo.online).toBe(0);
});

test('the members of groups are described anew when sources or crops come, go or move, and not for a signal', () => {
  const list = (...sourceList: GroupNode['sourceList'] & {}) => [
    group(1, ROOT_PARENT_ID, { children: [group(2, 1, { sourceList })] }),
  ];
  const [camera, player] = [{ sourceId: 3, crops: [{ cropId: 9 }] }, { sourceId: 4 }];
  const before = describeMembers(list(camera, player));
  expect(describeMembers(list({ ...camera, state: SignalState.noSignal, name: 'Tower' }, player))).toBe(before);
  const others = [list(player, camera), list(camera), list({ ...camera, crops: [] }, player)].map(describeMembers);
  expect(new Set([before, ...others]).size).toBe(4);
});
