/*
 * Checks that blending bands shrink to the area around them and that a new crop moves and narrows
 * the areas of an output.
 */
import { expect, test } from 'vitest';
import { EdgeSide } from '../../foundation/enums/screen';
import { fitFeathers, withCrop } from './feathers';

const feather = (type: EdgeSide, width = 120, gamma = 2.2) => ({ type, width, gamma, enable: 1 });

test('bands are cut to their area', () => {
  const feathers = [EdgeSide.top, EdgeSide.bottom, EdgeSide.left, EdgeSide.right].map((type) => feather(type));
  // The height of 100 bounds the first two, the width of 50 the others.
  expect(fitFeathers(feathers, { width: 50, height: 100 }).map(({ width }) => width)).toEqual([100, 100, 50, 50]);
});

test('the blending of an output stays within what it shows, and an area over all of that still covers it', () => {
  const area = (index: number, x: number, width: number) => ({
    index,
    enable: 1 as const,
    x,
    y: 0,
    width,
    height: 1000,
    feather: [feather(EdgeSide.left, 700)],
  });
  const output = {
    crop: { x: 0, y: 0, width: 2000, height: 1000 },
    feather: [feather(EdgeSide.right, 900)],
    area: [area(0, 0, 2000), area(1, 1200, 800)],
  };
  const describe = (wide: number) => {
    const { crop, feather: own, area: areas } = withCrop(output, { x: 50, y: 0, width: wide, height: 1000 });
    return [crop.x, own[0]?.width, ...areas.map(({ x, width, feather: [first] }) => [x, width, first?.width])];
  };
  expect(describe(600)).toEqual([50, 600, [0, 600, 600], [0, 600, 600]]);
  // At 1500 wide, the second area keeps its width of 800, so its x falls from 1200 to 1500 - 800 =
  // 700. The first one covered the old 2000 and takes the full new width.
  expect(describe(1500)).toEqual([50, 900, [0, 1500, 700], [700, 800, 700]]);
  expect(describe(3000)).toEqual([50, 900, [0, 3000, 700], [1200, 800, 700]]);
});
