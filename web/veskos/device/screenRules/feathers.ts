// Blends the edges of outputs by bands, which are called feathers. Left and right are bounded by the width of the area
// in which they lie, top and bottom by its height.
import { clamp } from '../../../common/clamp';
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { EdgeSide } from '../../foundation/enums/screen';
import type { Feather, MosaicOutput, StoredArea } from '../../foundation/types/screen';

const UPRIGHT_SIDES = [EdgeSide.left, EdgeSide.right];
const LEVEL_SIDES = [EdgeSide.top, EdgeSide.bottom];

export interface FittedFeathers {
  featherValue: Feather[];
  /** Whether a band was wider than its area. */
  isUpdateValue: boolean;
}

/** Cuts the bands that are wider than their area, in the directions that are asked for. */
export function fitFeathers(
  feathers: readonly Feather[],
  { width, height }: Size,
  directions = { horizontal: true, vertical: true },
): FittedFeathers {
  const featherValue = feathers.map((feather) => {
    const isCut = UPRIGHT_SIDES.includes(feather.type)
      ? directions.horizontal && feather.width > width
      : LEVEL_SIDES.includes(feather.type) && directions.vertical && feather.width > height;
    return isCut ? { ...feather, width: UPRIGHT_SIDES.includes(feather.type) ? width : height } : feather;
  });
  return { featherValue, isUpdateValue: featherValue.some((feather, at) => feather !== feathers[at]) };
}

/** Keeps an area within what its output shows. One that covered all of that still does. */
function fitArea(area: StoredArea, old: Size, crop: Size): StoredArea {
  const isWhole = area.x <= 0 && area.y <= 0 && area.width >= old.width && area.height >= old.height;
  const { width, height } = isWhole
    ? crop
    : { width: Math.min(area.width, crop.width), height: Math.min(area.height, crop.height) };
  return {
    ...{ ...area, width, height },
    x: clamp(area.x, 0, crop.width - width),
    y: clamp(area.y, 0, crop.height - height),
    ...(area.feather && { feather: fitFeathers(area.feather, { width, height }).featherValue }),
  };
}

/** Has an output show another part of its frame. Its blending lies within that part, so it is fitted into it. */
export const withCrop = <Output extends Pick<MosaicOutput, 'crop' | 'feather' | 'area'>>(
  output: Output,
  crop: Rectangle,
): Output => ({
  ...output,
  crop,
  feather: fitFeathers(output.feather, crop).featherValue,
  area: output.area.map((area) => fitArea(area, output.crop, crop)),
});

interface OutputWithAreas<Area> {
  feather?: readonly Feather[];
  area?: readonly Area[];
}

/**
 * Gives each area of the outputs the feathers that name it, with their gamma scaled. An area with its own keeps them.
 */
export const toFeatheredAreas = <
  Area extends { index: number; feather?: readonly Feather[] },
  Output extends OutputWithAreas<Area>,
>(
  outputs: readonly (Output & OutputWithAreas<Area>)[],
  gammaFactor: number,
): (Omit<Output, 'area'> & { area?: readonly (Area & { feather: readonly Feather[] })[] })[] =>
  outputs.map((output) => {
    const scale = (gamma: number) => Number((gamma * gammaFactor).toFixed(2));
    const listFeathers = (index: number) =>
      (output.feather ?? [])
        .filter(({ areaIndex }) => areaIndex === index)
        .map((feather) => ({ ...feather, gamma: scale(feather.gamma) }));
    const area = output.area?.map((one) => ({ ...one, feather: one.feather ?? listFeathers(one.index) }));
    return { ...output, area };
  });
