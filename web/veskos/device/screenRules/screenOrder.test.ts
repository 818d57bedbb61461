import { expect, it } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import { compareScreens } from './screenOrder';

const aux = (id: number, createTime: number) => ({
  screenIdObj: { id, type: ScreenType.AUX },
  screenId: 9 - id,
  createTime,
});

it.each([
  ['the older', { createTime: 1, screenId: 5 }, { createTime: 2, screenId: 3 }, true],
  ['the lower id at the same age', { createTime: 1, screenId: 0, id: 9 }, { createTime: 1, screenId: 3 }, false],
  ['the lower id when an age is unknown', { createTime: 5, id: '9' }, { createTime: 0, id: '10' }, false],
  ['an id that is no number', { id: 'wall' }, { id: 1 }, false],
  ['the older AUX screen', aux(5, 1), aux(3, 2), false],
  ['the lower AUX id when asked to', aux(3, 2), aux(5, 1), true],
  ['the older of two AUX screens with one id', aux(3, 1), aux(3, 2), true],
  ['a screen of layers before an older wall', { createTime: 2 }, { createTime: 1, type: ScreenType.LED }, false],
  ['a wall before a multiviewer', { type: ScreenType.LED, id: 2 }, { type: ScreenType.MVR, id: 1 }, false],
])('puts %s first', (_, first, second, auxById) => {
  expect(compareScreens(first, second, auxById)).toBeLessThan(0);
  expect(compareScreens(second, first, auxById)).toBeGreaterThan(0);
});
