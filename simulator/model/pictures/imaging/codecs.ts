import jpeg from 'jpeg-js';
import { PNG } from 'pngjs';
import { refuse } from '../../Refusal';
import type { Raster } from './raster';

/** The filter that writes differences to the row above, small in smooth pictures. To try all takes much longer. */
const FILTER_ABOVE = 2;

export const encodePng = ({ width, height, pixels }: Raster): Uint8Array =>
  PNG.sync.write(Object.assign(new PNG({ width, height }), { data: pixels }), { filterType: FILTER_ABOVE });

export const decodePng = (bytes: Uint8Array) => decode(() => PNG.sync.read(Buffer.from(bytes)));

export const decodeJpeg = (bytes: Uint8Array) => decode(() => jpeg.decode(bytes, { useTArray: true }));

function decode(read: () => { width: number; height: number; data: Uint8Array }): Raster {
  try {
    const { width, height, data } = read();
    return { width, height, pixels: data };
  } catch {
    return refuse('the picture is damaged');
  }
}
