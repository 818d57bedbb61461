import type { Size } from '../../../../web/common/geometry/shapes';
import type { Files } from '../../machine';
import { encodePng } from './codecs';
import { aurora, dusk, emblem, lowerThird } from './motifs';
import { paintSmall } from './raster';

const MOTIFS = { aurora, dusk, emblem, lowerThird };
export type PaintedMotif = keyof typeof MOTIFS;

const painted = new Map<string, Uint8Array>();

/** Keeps a motif as a PNG file. It is painted when it is first looked at, because that would take most of a start. */
export function keepPainting(files: Files, { width, height }: Size, motif: PaintedMotif): string {
  const name = `${motif} ${width}:${height}`;
  return files.keepUnmade(name, 'png', () => {
    const png = painted.get(name) ?? encodePng(paintSmall({ width, height }, MOTIFS[motif]));
    painted.set(name, png);
    return png;
  });
}
