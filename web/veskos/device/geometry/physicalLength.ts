/** Gives a length in physical units. Rounded down, so that the greatest that can be chosen is not beyond the device's. */
export const toPhysicalLength = (pixels: number, unitsPerPixel: number) =>
  Math.floor(Number((pixels * unitsPerPixel).toFixed(6)));

export const toPixelLength = (length: number, unitsPerPixel: number) => Math.round(length / unitsPerPixel);
