/** A colour with channels from 0 to 255 and alpha from 0 to 1. */
export interface Rgba {
  r: number;
  g: number;
  b: number;
  a: number;
}

/** A colour as devices take it. */
export interface RgbaValue {
  R: number;
  G: number;
  B: number;
  A: number;
}

export interface ColorResult {
  hex: string;
  rgb: Rgba;
}

export type GivenColor = string | (Omit<RgbaValue, 'A'> & { A?: number; a?: number });

export const OPAQUE_BLACK: Rgba = { r: 0, g: 0, b: 0, a: 1 };
export const NO_FILL: Rgba = { r: 0, g: 0, b: 0, a: 0 };

const CHANNEL_MAX = 255;
const HEX_COLOR = /^#?([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i;

/** Reads a colour. Gives nothing for an absent value and for a text that is no hex colour. */
export function readColor(value: GivenColor | null | undefined): Rgba | undefined {
  if (!value) return undefined;
  if (typeof value !== 'string') return { r: value.R, g: value.G, b: value.B, a: value.A ?? value.a ?? 1 };

  const digits = HEX_COLOR.exec(value)?.[1];
  if (!digits) return undefined;
  const pairs = digits.length <= 4 ? [...digits].map((digit) => digit + digit) : (digits.match(/../g) ?? []);
  const [r = 0, g = 0, b = 0, alpha = CHANNEL_MAX] = pairs.map((pair) => Number.parseInt(pair, 16));
  return { r, g, b, a: Number((alpha / CHANNEL_MAX).toFixed(2)) };
}

/** The colour as "#RRGGBB", with two more digits when it is not opaque. */
export function toHex({ r, g, b, a }: Rgba): string {
  const channels = a < 1 ? [r, g, b, a * CHANNEL_MAX] : [r, g, b];
  return `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`.toUpperCase();
}

export function toRgbaValue({ r, g, b, a }: Rgba): RgbaValue {
  return { R: r, G: g, B: b, A: a };
}
