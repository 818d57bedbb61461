/*
 * Checks how a window is moved or shrunk into its screen, and which outputs or canvases lie under
 * it.
 */
import { describe, expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { ScreenType } from '../../foundation/enums/screen';
import { fitWindowIntoScreen, getCoveredOutputsWindow } from './layerWindow';
import { getWindowCoveredOutputIds } from './outputGeometry';

const HD = rect(0, 0, 1920, 1080);

// For 4000 by 3000 in HD, the height is further over (2.78 times against 2.08), so it becomes 1080
// and the width 1080 * 4000 / 3000 = 1440. In the last case the shape would give a height of 10,
// but the minimum of 64 wins, even over the screen's 50.
it.each([
  ['moves it left', HD, rect(1800, 100, 400, 300), rect(1520, 100, 400, 300)],
  ['moves it both ways in whole pixels', HD, rect(1700, 900, 400.9, 300.9), rect(1520, 780, 400, 300)],
  ['fits the width', HD, rect(0, 0, 3840, 1080.7), rect(0, 0, 1920, 540)],
  ['fits the side that is further over', HD, rect(100, 100, 4000, 3000), rect(0, 0, 1440, 1080)],
  ['does so away from the origin', rect(1920, 0, 1920, 1080), rect(2000, 100, 4000, 3000), rect(1920, 0, 1440, 1080)],
  ['leaves what sticks out on the left', HD, rect(-50, 0, 1950, 300), rect(-50, 0, 1950, 300)],
  ['keeps the least height', rect(0, 0, 100, 50), rect(0, 0, 200, 20), rect(0, 0, 100, 64)],
])('fitting a window into its screen %s', (_, screen, window, fitted) => {
  expect(fitWindowIntoScreen(screen, window)).toEqual(fitted);
});

describe('the outputs under a window', () => {
  // The visible parts span 10 to 1000, 1010 to 2000 and 2010 to 3000 across, and 20 to 520 down.
  const outputs = [0, 1, 2].map((n) => ({ interfaceId: n, pos: { x: n * 1000, y: 0 }, crop: rect(10, 20, 990, 500) }));

  it('are filled by their visible parts', () => {
    expect(getCoveredOutputsWindow(rect(900, 100, 200, 100), outputs)).toMatchObject(rect(10, 20, 1990, 500));
    // This window starts at 520, where the visible parts end. Touching an edge does not count as
    // covering.
    expect(getCoveredOutputsWindow(rect(0, 520, 200, 100), outputs)).toBeUndefined();
  });

  it('are canvases on an LED screen', () => {
    const canvas = { canvasID: 9, canvasPosition: { x: 0, y: 0 }, canvasSize: { canvasWidth: 50, canvasHeight: 50 } };
    const covered = (type: ScreenType) =>
      getWindowCoveredOutputIds(HD, { screenIdObj: { type }, mosaic: { outputs }, canvasInfoList: [canvas] });
    expect(covered(ScreenType.LED)).toEqual([9]);
    expect(covered(ScreenType.normal)).toEqual([0, 1]);
  });
});
