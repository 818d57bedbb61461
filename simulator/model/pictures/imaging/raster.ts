import type { Size } from '../../../../web/common/geometry/shapes';

export interface Raster extends Size {
  /** Red, green, blue and alpha of each pixel, row by row from the top. */
  pixels: Uint8Array;
}

export type Colour = readonly [red: number, green: number, blue: number, alpha: number];

/** The colour at a place. Both coordinates run from 0 to 1, from the top left corner. */
export type Motif = (x: number, y: number) => Colour;

export const CHANNELS = 4;
export const BLACK: Colour = [0, 0, 0, 255];

/** The longest side that is painted. It is enough for a thumbnail, and quick to paint. */
const PAINTED_MAX_SIDE = 480;

/** Paints a small picture in the proportions of the size. */
export function paintSmall(size: Size, motif: Motif): Raster {
  const scale = Math.min(1, PAINTED_MAX_SIDE / Math.max(size.width, size.height));
  const width = Math.ceil(size.width * scale);
  const height = Math.ceil(size.height * scale);
  const pixels = new Uint8Array(width * height * CHANNELS);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++)
      pixels.set(motif((x + 0.5) / width, (y + 0.5) / height), (y * width + x) * CHANNELS);
  }
  return { width, height, pixels };
}
