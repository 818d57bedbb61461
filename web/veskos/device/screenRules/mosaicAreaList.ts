import type { Rectangle } from '../../foundation/types/geometry';

type MosaicArea = Rectangle & { index: number; enable: boolean | number };

/** The areas as a mosaic request carries them. An empty list is left out of it. */
export function mosaicAreaList(areas: readonly MosaicArea[] | undefined) {
  if (!areas?.length) return undefined;
  return areas.map(({ x, y, width, height, index, enable }) => ({
    x,
    y,
    width,
    height,
    index,
    enable: Number(enable),
  }));
}
