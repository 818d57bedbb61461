import { expect, test } from 'vitest';
import { toUnscaledWindow } from './physicalRect';

test('a window never gets smaller in pixels than a layer may be, unless the screen has no physical size', () => {
  const size = { enable: 1, scale: { width: 2, height: 2 } };
  expect(toUnscaledWindow({ x: 10, y: 10, width: 100, height: 200 }, size)).toEqual({
    ...{ x: 5, y: 5, width: 64, height: 100 },
  });
  const tiny = { x: 3, y: 0, width: 1, height: 200 };
  expect(toUnscaledWindow(tiny, { ...size, enable: 0 })).toEqual(tiny);
});
