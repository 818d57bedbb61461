// Blends the edges of outputs by bands, which are called feathers. Left and right are bounded by the width of the area
// in which they lie, top and bottom by its height.
import { clamp } from '../../../common/clamp';
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { EdgeSide } from '../../foundation/enums/screen';
import type { Feather, MosaicOutput, StoredArea } from '../../foundation/types/screen';

const UPRIGHT_SIDES = [EdgeSide.left, EdgeSide.right];
const LEVEL_SIDES = [EdgeSide.top, EdgeSide.bottom];

/** Cuts the bands that are wider than their area. */
export const fitFeathers = (feathers: readonly Feather[], { width, height }: Size): Feather[] =>
  feathers.map((feather) => {
    const room = UPRIGHT_SIDES.includes(feather.type) ? width : LEVEL_SIDES.includes(feather.type) ? height : Infinity;
    return feather.width > room ? { ...feather, width: room } : feather;
  });

/** Keeps an area within what its output shows. One that covered all of that still does. */
function fitArea(area: StoredArea, old: Size, crop: Size): StoredArea {
  const isWhole = area.x <= 0 && area.y <= 0 && area.width >= old.width && area.height >= old.height;
  const { width, height } = isWhole
    ? crop
    : { width: Math.min(area.width, crop.width), height: Math.min(area.height, crop.height) };
  return {
    ...area,
    width,
    height,
    x: clamp(area.x, 0, crop.width - width),
    y: clamp(area.y, 0, crop.height - height),
    ...(area.feather && { feather: fitFeathers(area.feather, { width, height }) }),
  };
}

/** Has an output show another part of its frame. Its blending lies within that part, so it is fitted into it. */
export const withCrop = <Output extends Pick<MosaicOutput, 'crop' | 'feather' | 'area'>>(
  output: Output,
  crop: Rectangle,
): Output => ({
  ...output,
  crop,
  feather: fitFeathers(output.feather, crop),
  area: output.area.map((area) => fitArea(area, output.crop, crop)),
});
