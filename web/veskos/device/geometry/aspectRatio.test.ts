/*
 * Checks getAspectRatioValue for a window of 300 by 100, whose own ratio is 3.
 */
import { expect, it } from 'vitest';
import { LayerAspectRatio } from '../../foundation/enums/layer';
import { getAspectRatioValue } from './aspectRatio';

// A source width of 0 counts as unknown, so the window's ratio applies.
it.each([
  [LayerAspectRatio.SixteenToTen, 400, 1.6],
  [LayerAspectRatio.OriginalRatio, 400, 4],
  [LayerAspectRatio.OriginalRatio, 0, 3],
  [LayerAspectRatio.Custom, 400, 3],
])('mode %i with a source %i wide fixes the ratio %d', (mode, sourceWidth, ratio) => {
  expect(getAspectRatioValue(mode, 300, 100, sourceWidth, 100)).toBe(ratio);
});
