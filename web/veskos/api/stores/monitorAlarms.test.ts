/*
 * Merges arrived alarms into a list in which device A has one alarm and device B has no record,
 * for the period from 100 to 200. The rows give only the entry expected for A, because B has to
 * come out unchanged in each of them.
 */
import { expect, test } from 'vitest';
import { mergeMonitorAlarms } from './monitorAlarms';

const entry = (sn: string, ...alarms: [id: number, timeMs: number][]) => ({
  sn,
  monitorAlarmInfo: { list: alarms.map(([id, timeMs]) => ({ id, timeMs })) },
});
/**
 * Builds new objects at each call, so the last check compares the merged input with an untouched
 * copy.
 */
const shown = () => [entry('A', [1, 110]), { sn: 'B' }];

test.for([
  [
    'newest first, both ends of the range included',
    [entry('A', [2, 100], [3, 200])],
    entry('A', [3, 200], [1, 110], [2, 100]),
  ],
  ['a repeated alarm replaces the shown one', [entry('A', [1, 150])], entry('A', [1, 150])],
  [
    'two entries of one device both count',
    [entry('A', [2, 120]), entry('A', [3, 130])],
    entry('A', [3, 130], [2, 120], [1, 110]),
  ],
  ['nothing outside the range', [entry('A', [2, 99], [3, 201])], entry('A', [1, 110])],
  [
    'nothing for a device that is not shown or has no record',
    [entry('B', [2, 150]), entry('C', [2, 150])],
    entry('A', [1, 110]),
  ],
] as const)('merging alarms: %s', ([, arrived, expected]) => {
  const monitorAlarmList = shown();
  expect(mergeMonitorAlarms(arrived, { monitorAlarmList, rangeTime: [100, 200] })).toEqual([expected, { sn: 'B' }]);
  expect(monitorAlarmList).toEqual(shown());
});
