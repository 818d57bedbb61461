import type { Colour, Motif } from './raster';

const rgb = (hex: number, alpha = 255): Colour => [hex >> 16, (hex >> 8) & 255, hex & 255, alpha];
const clamp = (share: number) => Math.min(1, Math.max(0, share));

function mix(from: Colour, to: Colour, share: number): Colour {
  const part = clamp(share);
  const channel = (index: 0 | 1 | 2 | 3) => Math.round(from[index] + (to[index] - from[index]) * part);
  return [channel(0), channel(1), channel(2), channel(3)];
}

/** How much a shape covers: 1 inside, 0 outside, and something between over about a pixel at its edge. */
const cover = (depth: number) => clamp(0.5 + depth * 250);
const withCover = ([red, green, blue, alpha]: Colour, share: number) =>
  mix([red, green, blue, 0], [red, green, blue, alpha], share);

const WIDE = 16 / 9;
const WHITE = rgb(0xffffff);
const RIDGES = [0xa8506e, 0x6c3566, 0x3a2250, 0x191333].map((hex) => rgb(hex));

const ridgeLine = (x: number, row: number) =>
  0.6 + row * 0.1 + 0.045 * Math.sin(x * (7 - row) + row * 2.1) + 0.014 * Math.sin(x * 23 + row * 5);

/** A low sun behind rows of hills. */
export const dusk: Motif = (x, y) => {
  const fromSun = Math.hypot((x - 0.66) * WIDE, y - 0.5);
  let colour = mix(mix(rgb(0x1b1f4e), rgb(0xb8467c), y / 0.42), rgb(0xffa85c), (y - 0.36) / 0.28);
  colour = mix(colour, rgb(0xffe9b8), 0.6 * Math.exp(-7 * fromSun) + cover(0.09 - fromSun));
  return RIDGES.reduce((behind, ridge, row) => mix(behind, ridge, cover(y - ridgeLine(x, row))), colour);
};

/** Curtains of light in a night sky. */
export const aurora: Motif = (x, y) => {
  const curtain = (height: number, phase: number) => {
    const above = height + 0.13 * Math.sin(x * 5 + phase) + 0.03 * Math.sin(x * 13 + phase * 3) - y;
    const folds = 0.8 + 0.12 * Math.sin(x * 31 + phase) + 0.08 * Math.sin(x * 83);
    return folds * Math.exp(above > 0 ? -6 * above : -900 * above * above);
  };
  const night = mix(rgb(0x040818), rgb(0x0b2f4a), y);
  const sky = mix(mix(night, rgb(0x8a5cf6), 0.7 * curtain(0.36, 2.4)), rgb(0x3df5b0), curtain(0.56, 0.3));
  return mix(sky, rgb(0x030610), cover(y - ridgeLine(x, 3)));
};

/** A ring and a diamond on a disc, clear around it. */
export const emblem: Motif = (x, y) => {
  const radius = Math.hypot(x - 0.5, y - 0.5);
  const ring = cover(0.018 - Math.abs(radius - 0.36));
  const diamond = cover(0.2 - Math.abs(x - 0.5) - Math.abs(y - 0.5));
  return withCover(mix(mix(rgb(0x22d3ee), rgb(0x4f46e5), (x + y) / 2), WHITE, ring + diamond), cover(0.47 - radius));
};

/** A slanted bar to put a name on. */
export const lowerThird: Motif = (x, y) => {
  const along = x + 0.05 * y;
  const bar = mix(rgb(0x1e2a5a, 245), rgb(0x4f46e5, 200), along);
  const accent = y > 0.88 ? 1 : cover(0.1 - along);
  return withCover(mix(bar, rgb(0xffa85c), accent), cover(along - 0.055) * cover(0.99 - along));
};

/** What a source shows: a glow in a colour of its own. */
export function sourceMotif(sourceId: number): Motif {
  const channel = (offset: number) => Math.round(140 + 100 * Math.cos(sourceId * 2.4 + offset));
  const tint: Colour = [channel(0), channel(2.1), channel(4.2), 255];
  return (x, y) => mix(tint, rgb(0x0b1020), Math.hypot(x - 0.5, y - 0.4));
}
