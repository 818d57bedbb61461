/** Gives a length in physical units, rounded down so that the greatest choice is not beyond the device's. */
export const toPhysicalLength = (pixels: number, unitsPerPixel: number) =>
  Math.floor(Number((pixels * unitsPerPixel).toFixed(6)));

/** Gives the length in pixels that is shown as this one or, where a pixel is longer than a unit, the nearest to it. */
export function toPixelLength(length: number, unitsPerPixel: number): number {
  const nearest = Math.round(length / unitsPerPixel);
  return toPhysicalLength(nearest, unitsPerPixel) < length && toPhysicalLength(nearest + 1, unitsPerPixel) === length
    ? nearest + 1
    : nearest;
}
