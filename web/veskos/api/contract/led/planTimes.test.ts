/*
 * Checks on which days plans act, when two plans first meet, and what a device's clock shows, all
 * with fixed dates.
 */
import { expect, test } from 'vitest';
import type { PlanRepeat } from '../../../foundation/types/schedule';
import { actsOn, findCommonDay, toDate, toDay, toDeviceTime } from './planTimes';

/**
 * Asks about `count` days in a row, starting with `from` itself.
 */
const listDays = (startDate: string, repeat: PlanRepeat | undefined, from: string, count: number) =>
  Array.from({ length: count }, (_, index) => toDay(from) + index)
    .filter((day) => actsOn({ startDate, repeat }, day))
    .map(toDate);

test.each<[string, PlanRepeat | undefined, string[]]>([
  ['once', undefined, ['2030-01-30']],
  ['every 20 days', { everyDays: 20 }, ['2030-01-30', '2030-02-19', '2030-03-11', '2030-03-31']],
  [
    'monthly, where the month has the day',
    { monthDays: [30, 31] },
    ['2030-01-30', '2030-01-31', '2030-03-30', '2030-03-31'],
  ],
  ['on Sundays until the last day', { weekdays: [0], endDate: '2030-02-10' }, ['2030-02-03', '2030-02-10']],
  ['but not on the excepted days', { everyDays: 40, exceptDates: ['2030-01-30'] }, ['2030-03-11']],
])('a plan acts %s', (_, repeat, days) => {
  // The 90 days run from 1 January to 31 March, so February shows that a missing 30th is skipped,
  // not moved.
  expect(listDays('2030-01-30', repeat, '2030-01-01', 90)).toEqual(days);
});

// 255 is one more than 254, so the second plan needs 253 steps to meet the first: 1 + 255 * 253 =
// 254 * 254. Two steps of 2, begun a day apart, never meet.
test.each([
  [{ everyDays: 254 }, { everyDays: 255 }, 1 + 255 * 253],
  [{ everyDays: 2 }, { everyDays: 2 }, undefined],
  [{ monthDays: [31] }, { everyDays: 1, endDate: '2030-01-30' }, undefined],
])('two plans of which one begins a day later share a day, however late: %o, %o', (a, b, daysLater) => {
  const day = findCommonDay([
    { startDate: '2030-01-01', repeat: a },
    { startDate: '2030-01-02', repeat: b },
  ]);
  expect(day === undefined ? undefined : day - toDay('2030-01-01')).toBe(daysLater);
});

test('the time of a device is that of its own zone', () => {
  const timestamp = Date.parse('2030-06-30T20:30:00Z');
  // The UTC fields carry the local clock: 20:30 plus 8 hours is 04:30 on the next day.
  expect(toDeviceTime(timestamp, 'Asia/Shanghai').toISOString()).toBe('2030-07-01T04:30:00.000Z');
  expect(toDeviceTime(timestamp, 'nowhere').toISOString()).toBe('2030-06-30T20:30:00.000Z');
});
