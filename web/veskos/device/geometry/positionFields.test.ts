/*
 * Runs the position fields in both directions: from layer windows to the values and limits shown,
 * and from a typed number to new windows in pixels. The screen's corner lies at x 1000, so a
 * conversion that forgets to subtract or add it fails at once. The round-trip test joins both
 * directions by feeding a changed window back into the fields.
 */
import { expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import type { Rectangle } from '../../../common/geometry/shapes';
import { OnOff } from '../../foundation/enums/screen';
import {
  buildLayerWindowChange,
  type FormLayer,
  type FormScreen,
  getFixedWindowRange,
  getLayerPositionFields,
} from './positionFields';

const SCREEN: FormScreen = { mosaic: { window: rect(1000, 0, 1920, 1000) } };
/**
 * The two scales differ, so mixing up the axes shows: a unit is two pixels across but half a pixel
 * down.
 */
const MEASURED: FormScreen = { ...SCREEN, physicalSize: { enable: OnOff.on, scale: { width: 0.5, height: 2 } } };

const layer = (window: Rectangle, more?: Partial<FormLayer>) => ({
  sn: 'A',
  layerId: 1,
  window,
  mayLeaveScreen: true,
  ...more,
});
const confined = { mayLeaveScreen: false };

// A roaming layer is limited by a reach of 250,000 pixels around the origin, less the corner and
// its own width: 250,000 - 1000 - 300 = 248,700. A selection moves as one block, so the two
// layers, spanning 600 pixels together, leave 1920 - 600 = 1320 for x. Different x values do not
// count as mixed; different widths do.
it.each([
  [
    'a layer that may roam',
    [layer(rect(1100, 0, 300, 100))],
    SCREEN,
    { x: { value: 100, min: -251_000, max: 248_700 }, width: { min: 64, max: 131_070 } },
  ],
  [
    'one that may not',
    [layer(rect(1100, 0, 300, 100), confined)],
    SCREEN,
    { x: { min: 0, max: 1620 }, width: { max: 1820 } },
  ],
  [
    'one that is outside all the same',
    [layer(rect(900, 0, 300, 100), confined)],
    SCREEN,
    { x: { value: -100, min: -100 } },
  ],
  [
    'several',
    [layer(rect(1500, 0, 200, 100), confined), layer(rect(1100, 0, 100, 100), confined)],
    SCREEN,
    { x: { value: 100, max: 1320, mixed: false }, width: { value: 100, mixed: true }, height: { mixed: false } },
  ],
  [
    'physical units',
    [layer(rect(1100, 10, 300, 100), confined)],
    MEASURED,
    { x: { value: 50, max: 810 }, y: { value: 20 }, width: { min: 32 }, height: { value: 200, min: 128 } },
  ],
])('shows %s', (_, layers, screen, fields) => {
  expect(getLayerPositionFields(layers, screen)).toMatchObject(fields);
});

const SMALL = rect(1000, 0, 160, 90);
const wide = { lockedRatio: 16 / 9 };

// With a locked shape the other side can limit the typed one: the height stops at 1000, which
// gives a width of 1778, and it may not fall below 64, which gives 114. The ratio holds in field
// units, so 320 by 180 units become 640 by 90 pixels.
it.each([
  ['a free width', layer(SMALL), SCREEN, 'width', 500, rect(1000, 0, 500, 90)],
  ['a locked width', layer(SMALL, wide), SCREEN, 'width', 1920, rect(1000, 0, 1920, 1080)],
  [
    'a locked width without room',
    layer(SMALL, { ...wide, ...confined }),
    SCREEN,
    'width',
    1920,
    rect(1000, 0, 1778, 1000),
  ],
  ['a locked width that is too small', layer(SMALL, wide), SCREEN, 'width', 64, rect(1000, 0, 114, 64)],
  ['a locked height', layer(SMALL, wide), SCREEN, 'height', 900, rect(1000, 0, 1600, 900)],
  ['a physical width', layer(SMALL, wide), MEASURED, 'width', 320, rect(1000, 0, 640, 90)],
  ['a physical y, and nothing else', layer(rect(1001, 0, 161, 90)), MEASURED, 'y', 50, rect(1001, 25, 161, 90)],
] as const)('takes %s', (_, typedFor, screen, field, value, window) => {
  expect(buildLayerWindowChange([typedFor], screen, field, value)).toEqual([{ sn: 'A', layerId: 1, window }]);
});

// A shown width lies between two rounded edges, so it depends on x. At scale 0.52 and x 1001,
// typing 203 gives 390 pixels by plain division, which would show as 202; 391 pixels are needed.
it.each([0.3, 0.52, 0.9])('shows the very number that was typed, with %f units in a pixel', (scale) => {
  const screen = { ...SCREEN, physicalSize: { enable: OnOff.on, scale: { width: scale, height: 1 } } };
  for (let at = 0; at < 10; at++) {
    const before = layer(rect(1000 + at, 0, 400 + at, 100), confined);
    for (let typed = 0; typed < 10; typed++) {
      for (const [field, value] of [
        ['x', typed],
        ['width', 200 + typed],
      ] as const) {
        const [after] = buildLayerWindowChange([before], screen, field, value);
        const shown = getLayerPositionFields([{ ...before, ...after }], screen);
        expect([at, field, shown[field].value, shown.x.value >= 0]).toEqual([at, field, value, true]);
      }
    }
  }
});

// The typed number applies to the leftmost layer, not the first in the list: 1100 goes to 1150,
// and the same step of 50 moves the other.
it('moves several layers by the same distance', () => {
  const layers = [layer(rect(1500, 0, 200, 100)), layer(rect(1100, 0, 100, 100))];
  expect(buildLayerWindowChange(layers, SCREEN, 'x', 150).map(({ window }) => window.x)).toEqual([1550, 1150]);
});

// Here the first layer in the list counts, even though the second lies further left.
it('shows the window of the first layer, without any room, where nothing can be placed', () => {
  const fixed = getFixedWindowRange([layer(rect(1300, 5, 300, 200)), layer(rect(1100, 0, 100, 100))], SCREEN);
  expect(fixed.x).toEqual({ value: 300, min: 300, max: 300, mixed: false });
  expect(getFixedWindowRange([], SCREEN).width).toEqual({ value: 0, min: 0, max: 0, mixed: false });
});
