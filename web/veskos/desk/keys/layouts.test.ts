/*
 * Compares the panel layouts with literal numbers: which keys each area holds, where the areas
 * lie, and how many areas a type of desk has. The geometry is also checked as a whole, by placing
 * the keys of a layout in common coordinates and looking for pairs that overlap.
 */
import { expect, test } from 'vitest';
import { getModelPanelLayout, getPanelLayout, LARGE_PANEL_LAYOUT, layoutKeyLists, SMALL_PANEL_LAYOUT } from './layouts';

/**
 * Both ends are included, so run(0, 7) gives eight numbers.
 */
const run = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, offset) => first + offset);

// Areas 1 to 8 have sixteen consecutive-style numbers and one from 1000 on, which stands last in
// odd areas and first in even ones.
test('the keys of the large panel have the numbers by which the service knows them', () => {
  expect(layoutKeyLists(LARGE_PANEL_LAYOUT)).toEqual([
    { screenId: 1, keys: [...run(0, 7), ...run(16, 23), 1000] },
    { screenId: 2, keys: [1001, ...run(32, 39), ...run(48, 55)] },
    { screenId: 3, keys: [...run(64, 71), ...run(80, 87), 1002] },
    { screenId: 4, keys: [1003, ...run(96, 103), ...run(112, 119)] },
    { screenId: 5, keys: [...run(8, 15), ...run(24, 31), 1004] },
    { screenId: 6, keys: [1005, ...run(40, 47), ...run(56, 63)] },
    { screenId: 7, keys: [...run(72, 79), ...run(88, 95), 1006] },
    { screenId: 8, keys: [1007, ...run(104, 111), ...run(120, 127)] },
    { screenId: 9, keys: [128, 130, 132, 134, 144, 146, 148, 150, ...run(160, 167), ...run(176, 183)] },
    { screenId: 10, keys: [193, 209, 225, 241].flatMap((first) => run(first, first + 6)) },
    { screenId: 11, keys: [...run(201, 204), ...run(217, 220), ...run(233, 235), ...run(249, 252)] },
    { screenId: 12, keys: [...run(205, 207), ...run(221, 223)] },
    { screenId: 13, keys: [253, 255] },
  ]);
});

test('areas lie where the panel has them, and no two keys overlap', () => {
  const places = (layout: typeof SMALL_PANEL_LAYOUT) =>
    layout.map(({ screenId, x, y, width, height, pageSize }) => [screenId, x, y, width, height, pageSize]);
  // Four areas below each other with ascending numbers: column(666, 5) gives areas 5 to 8 at x
  // 666.
  const column = (x: number, first: number) => [0, 199.5, 441.5, 641].map((y, at) => [first + at, x, y, 592, 142, 16]);
  expect(places(SMALL_PANEL_LAYOUT)).toEqual([
    ...column(0, 1),
    [10, 666, 501, 288, 134, 15],
    [11, 666, 649, 288, 134, 15],
    [12, 1000, 501, 212, 134, 6],
    [13, 1000, 723, 229, 46, 2],
  ]);
  expect(places(LARGE_PANEL_LAYOUT)).toEqual([
    ...column(0, 1),
    ...column(666, 5),
    [9, 1332, 0, 592, 341.5, 24],
    [10, 1332, 501, 592, 282, 28],
    [11, 1998, 501, 288, 282, 15],
    [12, 2332, 501, 212, 134, 6],
    [13, 2302, 723, 229, 46, 2],
  ]);

  // A key without a size of its own counts as 60 pixels.
  const length = (size: string | undefined) => Number.parseFloat(size ?? '60');
  for (const layout of [SMALL_PANEL_LAYOUT, LARGE_PANEL_LAYOUT, getPanelLayout('orlanmini')]) {
    // The offsets of keys are relative to their area, so the position of the area is added before
    // keys of different areas are compared. Bars are left out.
    const keys = layout.flatMap((area) =>
      area.children
        .filter(({ isBar }) => !isBar)
        .map((key) => ({
          key: key.key,
          left: area.x + key.x,
          top: area.y + key.y,
          right: area.x + key.x + length(key.width),
          bottom: area.y + key.y + length(key.height),
        })),
    );
    // Each pair is compared once, from the earlier key on. The comparisons are strict, so keys may
    // share an edge.
    const overlaps = keys.flatMap((a, at) =>
      keys
        .slice(at + 1)
        .filter((b) => a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom)
        .map((b) => [a.key, b.key]),
    );
    expect(overlaps).toEqual([]);
  }
});

test.for([
  ['pc', 13, 8],
  ['orlanmini', 5, 5],
  ['skelda', 8, 8],
  ['orlanpro', 13, 13],
] as const)('a desk of the type %s', ([type, ofModel, inUse]) => {
  // The layout of the model and the one in use can differ: pc has 13 areas in the first and 8 in
  // the second.
  expect(getModelPanelLayout(type)).toHaveLength(ofModel);
  expect(getPanelLayout(type)).toHaveLength(inUse);
});

test('two areas of the small panel count their keys as one run', () => {
  // Skips areas 1 to 4, which leaves 10 and 11.
  const [, , , , first, second] = SMALL_PANEL_LAYOUT;
  expect([first, second].flatMap((area) => area?.children.map(({ index }) => index))).toEqual(run(1, 15));
  expect(second?.children.at(-1)).toMatchObject({ key: 124, x: 228, y: 14, height: '120px', bgShape: 'vertical' });
});
