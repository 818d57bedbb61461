/*
 * Runs one case or more for each placement rule. The expected steps are plain numbers, so
 * reordering BoundsStep breaks these cases.
 */
import { expect, test } from 'vitest';
import { display } from '../tests/support/FakePlatform';
import { reviseBounds } from './reviseBounds';

/**
 * From left to right: OTHER at 0, MAIN at 1280, KEYS at 3200.
 */
const MAIN = display('MAIN_HDMI-2', 1280);
const KEYS = display('SUB_HDMI-1', 3200, 1920, 720);
const OTHER = display('HDMI-1', 0, 1280, 1024);

// For the fixed width, 3200 + 1920 - 1280 gives 3840. In the first case OTHER is second in the
// list and still wins, as the primary display.
test.for([
  ['the desktop takes the primary display', false, [MAIN, OTHER], { area: 1 }, { boundsStep: 7, ...OTHER.bounds }],
  ['no key screen', true, [OTHER, MAIN], { area: 1 }, { boundsStep: 0 }],
  ['no display', true, [], {}, { boundsStep: 0 }],
  ['only the key screen, main area', true, [KEYS], {}, { boundsStep: 1, ...KEYS.bounds }],
  ['only an external display', true, [OTHER], {}, { boundsStep: 2, ...OTHER.bounds }],
  [
    "only the main screen, at the first display's size",
    true,
    [OTHER, MAIN],
    {},
    { boundsStep: 3, ...OTHER.bounds, x: 1280 },
  ],
  ['only the key screen', true, [KEYS], { area: 1 }, { boundsStep: 4, x: 3200, y: 0 }],
  [
    'a fixed width sits at the right edge',
    true,
    [MAIN, KEYS],
    { area: 1, width: 1280 },
    { boundsStep: 5, x: 3840, y: 0 },
  ],
  ['both screens, main area', true, [MAIN, KEYS], {}, { boundsStep: 6, ...MAIN.bounds }],
] as const)('%s', ([, isConsole, displays, record, placement]) => {
  expect(reviseBounds(displays, record, isConsole)).toEqual(placement);
});
