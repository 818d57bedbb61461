import { expect, test } from 'vitest';
import { fromWallTime, toWallTime } from './consoleClock';

test.for([
  ['Asia/Shanghai', '2026-01-01', '07:30:00', '2025-12-31T23:30:00Z'],
  ['Europe/Berlin', '2026-07-01', '00:15:00', '2026-06-30T22:15:00Z'],
  ['America/New_York', '2026-11-01', '12:00:00', '2026-11-01T17:00:00Z'],
] as const)('a clock in %s shows %s %s', ([zone, date, time, moment]) => {
  expect(toWallTime(Date.parse(moment), zone)).toEqual({ date, time });
  expect(fromWallTime({ date, time }, zone)).toBe(Date.parse(moment));
});

test('an hour that summer time leaves out is an hour later', () => {
  const moment = fromWallTime({ date: '2026-03-29', time: '02:30:00' }, 'Europe/Berlin');
  expect(toWallTime(moment, 'Europe/Berlin').time).toBe('03:30:00');
});
