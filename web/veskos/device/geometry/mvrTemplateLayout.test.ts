/*
 * Checks the drawing of multiviewer templates at a smaller scale, and the choice of the size to
 * draw.
 */
import { expect, test } from 'vitest';
import { LayerTemplateType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import { computeTemplateCellLayout, getMvrThumbnailSize } from './mvrTemplateLayout';

const layout = [{ type: LayerTemplateType.ALL, row: 1, column: 2 }];
const cell = (column: number, sourceType?: LayerSourceType) => ({
  row: 0,
  column,
  rowSpan: 1,
  columnSpan: 1,
  sourceType,
});

test('a template is drawn in proportion, and cells beyond its edge end there', () => {
  const cells = [
    cell(0, LayerSourceType.PGM),
    cell(1),
    { xCoefficient: 180, yCoefficient: 50, widthCoefficient: 100, heightCoefficient: 100 },
  ];
  // Across, the scale is 62 / 200 = 0.31, so padding and gap are 3.1 each. That leaves 62 - 6.2 -
  // 3.1 = 52.7 for two cells of 26.35. The third cell starts at 180 * 0.31 = 55.8 and would be 31
  // wide, but is cut to the remaining 6.2.
  const template = { layout, cells, padding: 10, cellGap: 10 };
  const drawn = computeTemplateCellLayout(template, { width: 62, height: 38 }, { width: 200, height: 100 });
  // Rounds to two places, since the scaled lengths are not exact in floating point.
  const [first, second, third] = drawn.map(({ x, y, width, height }) =>
    [x, y, width, height].map((n) => +n.toFixed(2)),
  );
  expect(first).toEqual([3.1, 3.8, 26.35, 30.4]);
  expect(second).toEqual([32.55, 3.8, 26.35, 30.4]);
  expect(third).toEqual([55.8, 19, 6.2, 19]);
  expect(drawn.map(({ borderColor }) => borderColor)).toEqual(['r05', 'wt20', 'wt20']);
});

test('a multiviewer that sends nothing is drawn in the size that it was set to', () => {
  const [actualThumbTiming, presetThumbTiming] = [
    { width: 1280, height: 720, frame: 0 },
    { width: 3840, height: 2160 },
  ];
  // A frame of 0 means that nothing is sent, so the preset size is used despite the actual width
  // and height.
  expect(getMvrThumbnailSize({ actualThumbTiming, presetThumbTiming })).toEqual(presetThumbTiming);
  expect(getMvrThumbnailSize({ actualThumbTiming: { ...actualThumbTiming, frame: 50 }, presetThumbTiming })).toEqual({
    width: 1280,
    height: 720,
  });
  expect(getMvrThumbnailSize(undefined)).toEqual({ width: 1920, height: 1080 });
});
