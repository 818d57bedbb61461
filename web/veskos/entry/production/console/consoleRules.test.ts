import { expect, test } from 'vitest';
import { classifySwipeDirection, SwipeDirection } from './classifySwipeDirection';
import { isFanNormal } from './judgeFan';
import { type TrackedControl, trackControlRange } from './trackControlRange';

test.for([
  [{ speed: 900, standardSpeed: 1000 }, true],
  [{ speed: 1150, standardSpeed: 1000 }, true],
  [{ speed: 840, standardSpeed: 1000 }, false],
  [{ speed: 0, standardSpeed: 0 }, false],
  [{ speed: 0, temperature: 40 }, true],
  [{ speed: 0, temperature: 41 }, false],
  [{ speed: 1, temperature: 80 }, true],
] as const)('a fan with %o is normal: %s', ([fan, isNormal]) => {
  expect(isFanNormal({ temperature: 30, ...fan })).toBe(isNormal);
});

const { DEFAULT, up, down, previous, next } = SwipeDirection;

test.for([
  [1, 1, DEFAULT],
  [2, 0, next],
  [-2, 0, previous],
  [0, 9, down],
  [0, -9, up],
  [9, 9, next],
  [9, -9, up],
  [-9, 9, previous],
  [-9, -9, up],
  [-9, -8, previous],
] as const)('a movement by %i, %i is %s', ([x, y, direction]) => {
  expect(classifySwipeDirection({ x: 50, y: 50 }, { x: 50 + x, y: 50 + y })).toBe(direction);
});

test('a control has gone its way only from one end to the other', () => {
  const other: TrackedControl = { unique: 'other', value: 7, isLeft: false, isRight: false, startValue: 0 };
  let controls = [{ ...other, unique: 'moved', value: 0 }, other];
  const follow = (...values: number[]) => {
    for (const value of values)
      controls = trackControlRange(controls, { unique: 'moved', value }, { min: 0, max: 100 });
    return controls[0];
  };
  expect(follow(0, 60, 0)).toMatchObject({ isLeft: false, isRight: false });
  expect(follow(100)).toMatchObject({ isLeft: false, isRight: true, startValue: 100 });
  expect(follow(50, 100, 0, 30)).toMatchObject({ isLeft: true, isRight: true, startValue: 0, value: 30 });
  expect(controls[1]).toBe(other);
});
