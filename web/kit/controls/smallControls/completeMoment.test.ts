/*
 * Checks `completeMoment` with two tables: typed texts that become a whole date or time in the
 * given format, and texts that must give undefined.
 */
import { expect, test } from 'vitest';
import { completeMoment } from './completeMoment';

const TIME = 'HH:mm:ss';
const DATE = 'YYYY-MM-DD';

// "800" has an odd number of digits, so it becomes "0800", splits into 08 and 00, and the missing
// seconds are filled with 00.
test.each([
  ['22:00', TIME, '22:00:00'],
  ['8', TIME, '08:00:00'],
  ['8：30', TIME, '08:30:00'],
  ['800', TIME, '08:00:00'],
  ['2230', TIME, '22:30:00'],
  ['7:5:9', TIME, '07:05:09'],
  ['２２：３０', TIME, '22:30:00'],
  ['10 pm', TIME, '22:00:00'],
  ['12:30 a.m.', TIME, '00:30:00'],
  ['下午3点20分', TIME, '15:20:00'],
  ['18h30', TIME, '18:30:00'],
  ['24:00', TIME, '23:59:59'],
  ['10:00:00:00', TIME, '10:00:00'],
  ['2026/1/5', DATE, '2026-01-05'],
  ['20260105', DATE, '2026-01-05'],
  ['2026年1月5日', DATE, '2026-01-05'],
  ['2026-1-5 22:00', `${DATE} ${TIME}`, '2026-01-05 22:00:00'],
  ['2026-1-5', `${DATE} ${TIME}`, '2026-01-05 00:00:00'],
])('"%s" is completed for %s', (typed, format, whole) => expect(completeMoment(typed, format)).toBe(whole));

// "12345678" splits into four parts, and the last, 78, is not zero, so it cannot be dropped as
// frames.
test.each([
  ['25:00', TIME],
  ['8 o', TIME],
  ['14 pm', TIME],
  ['24:01', TIME],
  ['2026-1-5 pm', DATE],
  ['8:00:00:30', TIME],
  ['12345678', TIME],
  ['2026-02-30', DATE],
  ['5.1.2026', DATE],
  ['2026-1', DATE],
  [':', TIME],
])('"%s" is nothing for %s', (typed, format) => expect(completeMoment(typed, format)).toBeUndefined());
