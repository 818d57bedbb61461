/*
 * Checks with four runs in order of their start that overlapping ones get lanes side by side, that
 * the lane freed at 10:00 serves the run beginning then, and that the run at 12:00 stands alone.
 */
import { expect, test } from 'vitest';
import type { SchedulePlan } from '../../../foundation/types/schedule';
import { placeEvents } from './placeEvents';

const event = (start: string, end: string) => ({
  id: start,
  start: new Date(`2030-01-01T${start}Z`),
  end: new Date(`2030-01-01T${end}Z`),
  allDay: false,
  date: '2030-01-01',
  plan: {} as SchedulePlan,
});

test('entries share the width while they overlap, and a free lane is used again', () => {
  const placed = placeEvents([
    event('08:00', '12:00'),
    event('09:00', '10:00'),
    event('10:00', '11:00'),
    event('12:00', '13:00'),
  ]);
  expect(placed.map(({ lane, lanes }) => [lane, lanes.length])).toEqual([
    [0, 2],
    [1, 2],
    [1, 2],
    [0, 1],
  ]);
});
