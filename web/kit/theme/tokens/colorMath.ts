// Colours as #RRGGBB or #RRGGBBAA, as the token maps hold them.

export const WHITE = '#FFFFFF';
export const BLACK = '#000000';
/** The least contrast of ordinary text by the accessibility guidelines of the web. */
export const READABLE_CONTRAST = 4.5;

const CHANNEL_STARTS = [1, 3, 5];
const CHANNEL_MAX = 255;
const SHIFT_STEP = 0.02;

/** Mixes two colours. `share` says how far the opaque result lies on the way, from 0 to 1. */
export function mixColors(from: string, to: string, share: number): string {
  const channels = CHANNEL_STARTS.map((at) => readChannel(from, at) * (1 - share) + readChannel(to, at) * share);
  return `#${channels.map(writeChannel).join('')}`;
}

export const withOpacity = (color: string, opacity: number) => color.slice(0, 7) + writeChannel(opacity * CHANNEL_MAX);

/** The contrast of two colours, from 1 to 21. A translucent foreground counts as it appears on the background. */
export function getContrast(foreground: string, background: string): number {
  const opacity = foreground.length > 7 ? readChannel(foreground, 7) / CHANNEL_MAX : 1;
  const levels = [mixColors(background, foreground, opacity), background].map((color) => getLuminance(color) + 0.05);
  return Math.max(...levels) / Math.min(...levels);
}

export const isDarkColor = (color: string) => getContrast(WHITE, color) > getContrast(BLACK, color);

/** Lightens or darkens a colour just as far as it takes to be readable against all the others. */
export function makeReadable(color: string, against: readonly string[]): string {
  const extreme = against.every(isDarkColor) ? WHITE : BLACK;
  for (let share = 0; share < 1; share += SHIFT_STEP) {
    const shifted = mixColors(color, extreme, share);
    if (against.every((other) => getContrast(shifted, other) >= READABLE_CONTRAST)) return shifted;
  }
  return extreme;
}

function getLuminance(color: string): number {
  const linear = (at: number) => {
    const level = readChannel(color, at) / CHANNEL_MAX;
    return level <= 0.04045 ? level / 12.92 : ((level + 0.055) / 1.055) ** 2.4;
  };
  return 0.2126 * linear(1) + 0.7152 * linear(3) + 0.0722 * linear(5);
}

const readChannel = (color: string, at: number) => Number.parseInt(color.slice(at, at + 2), 16);
const writeChannel = (level: number) => Math.round(level).toString(16).padStart(2, '0').toUpperCase();
