import type { Size } from '../../../../web/common/geometry/shapes';
import { encodePng } from './codecs';
import { type Motif, paintSmall } from './raster';

const painted = new Map<Motif, Map<string, Uint8Array>>();

/** Paints a motif as a PNG file, once for all who show it: painting takes most of the simulator's start. */
export function paintPng({ width, height }: Size, motif: Motif): Uint8Array {
  const bySize = painted.get(motif) ?? new Map<string, Uint8Array>();
  painted.set(motif, bySize);
  const name = `${width}:${height}`;
  const png = bySize.get(name) ?? encodePng(paintSmall({ width, height }, motif));
  bySize.set(name, png);
  return png;
}
