/** Gives a length in physical units, rounded down so that the greatest choice is not beyond the device's. */
export const toPhysicalLength = (pixels: number, unitsPerPixel: number) =>
  Math.floor(Number((pixels * unitsPerPixel).toFixed(6)));

export const toPixelLength = (length: number, unitsPerPixel: number) => Math.round(length / unitsPerPixel);
