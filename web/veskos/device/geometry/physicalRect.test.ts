import { expect, test } from 'vitest';
import { scaleLayerWindow, toUnscaledWindow } from './physicalRect';

const bySize = (width: number, height = width) => ({ enable: 1, scale: { width, height } });
const WINDOW = { x: 3, y: 0, width: 100, height: 200 };

test('a window never gets smaller in other units than a layer may be, unless it is only measured', () => {
  expect(scaleLayerWindow(WINDOW, bySize(0.5))).toEqual({ x: 2, y: 0, width: 64, height: 100 });
  expect(scaleLayerWindow(WINDOW, bySize(0.5), false)).toEqual({ x: 2, y: 0, width: 50, height: 100 });
  expect(toUnscaledWindow({ x: 10, y: 10, width: 100, height: 200 }, bySize(2))).toEqual({
    ...{ x: 5, y: 5, width: 64, height: 100 },
  });
  for (const convert of [scaleLayerWindow, toUnscaledWindow]) {
    const tiny = { ...WINDOW, width: 1 };
    expect(convert(tiny, { ...bySize(2), enable: 0 })).toEqual(tiny);
  }
});
