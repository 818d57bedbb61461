import { expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { AspectLock, LayerAspectRatio } from '../../foundation/enums/layer';
import { getAspectRatioValue, getLockedAspectRatioRange } from './aspectRatio';

it.each([
  [LayerAspectRatio.SixteenToTen, 400, 1.6],
  [LayerAspectRatio.OriginalRatio, 400, 4],
  [LayerAspectRatio.OriginalRatio, 0, 3],
  [LayerAspectRatio.Custom, 400, 3],
])('mode %i with a source %i wide fixes the ratio %d', (mode, sourceWidth, ratio) => {
  expect(getAspectRatioValue(mode, 300, 100, sourceWidth, 100)).toBe(ratio);
});

it('finds the range of the locked shapes, each with the source of its own device', () => {
  const layer = (sn: string, aspectRatio: LayerAspectRatio, locked: AspectLock) => ({
    sn,
    layerId: 1,
    window: rect(0, 0, 900, 100),
    aspectRatio: { aspectRatio, locked },
  });
  const free = layer('A', LayerAspectRatio.Custom, AspectLock.unlock);
  const locked = [
    layer('B', LayerAspectRatio.OriginalRatio, AspectLock.lock),
    layer('C', LayerAspectRatio.FiveToFour, AspectLock.lock),
  ];
  const sizes = ['A', 'B'].map((sn, n) => ({ sn, layerId: 1, sourceWidth: 100 * (n + 1), sourceHeight: 100 }));
  expect(getLockedAspectRatioRange([free, ...locked], sizes)).toEqual({ min: 1.25, max: 2 });
  expect(getLockedAspectRatioRange([free], sizes)).toBeUndefined();
});
