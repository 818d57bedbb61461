import type { Rectangle } from '../../web/common/geometry/shapes';
import { type Colour, Picture } from './Picture';

interface Tile {
  number: number;
  window: Rectangle;
  hasSignal: boolean;
}

/** What a stream shows. */
export interface Scene {
  width: number;
  height: number;
  tiles: Tile[];
}

const WHITE: Colour = [1, 1, 1];
const DARK: Colour = [0.06, 0.06, 0.06];
const DIM: Colour = [0.2, 0.2, 0.2];

/** Keeps the hues of near numbers far apart. */
const GOLDEN_ANGLE = 137.5;

/** Five lines of three dots each. */
const DIGITS = [
  '### #.# #.# #.# ###',
  '.#. ##. .#. .#. ###',
  '### ..# ### #.. ###',
  '### ..# ### ..# ###',
  '#.# #.# ### ..# ..#',
  '### #.. ### ..# ###',
  '### #.. ### #.# ###',
  '### ..# ..# ..# ..#',
  '### #.# ### #.# ###',
  '### #.# ### ..# ###',
];
const DOT = 6;
const DIGIT_PITCH = 4 * DOT;

const RUNNER_SIDE = 8;
const RUNNER_STEP_MS = 40;

/** A tile with a signal has its own colour and a dot that runs along its foot. One without is dark and still. */
export function paintScene({ width, height, tiles }: Scene, timeMs: number): Picture {
  const picture = new Picture(width, height);
  for (const tile of tiles) {
    picture.fill(tile.window, tile.hasSignal ? toColour(tile.number * GOLDEN_ANGLE) : DARK);
    paintNumber(picture, tile);
    if (tile.hasSignal) paintRunner(picture, tile.window, timeMs);
  }
  return picture;
}

function paintNumber(picture: Picture, { number, window, hasSignal }: Tile): void {
  const digits = [...String(number)];
  const left = window.x + toEven((window.width - digits.length * DIGIT_PITCH + DOT) / 2);
  const top = window.y + toEven((window.height - 5 * DOT) / 2);
  for (const [place, digit] of digits.entries()) {
    for (const { index } of DIGITS[Number(digit)]?.matchAll(/#/g) ?? []) {
      const x = left + place * DIGIT_PITCH + (index % 4) * DOT;
      const y = top + Math.floor(index / 4) * DOT;
      picture.fill({ x, y, width: DOT, height: DOT }, hasSignal ? WHITE : DIM);
    }
  }
}

function paintRunner(picture: Picture, { x, y, width, height }: Rectangle, timeMs: number): void {
  const way = (2 * Math.floor(timeMs / RUNNER_STEP_MS)) % (width - RUNNER_SIDE);
  picture.fill({ x: x + way, y: y + height - RUNNER_SIDE, width: RUNNER_SIDE, height: RUNNER_SIDE }, WHITE);
}

function toColour(hue: number): Colour {
  const channel = (peak: number) => 0.4 + 0.3 * Math.cos(((hue - peak) * Math.PI) / 180);
  return [channel(0), channel(120), channel(240)];
}

const toEven = (value: number) => 2 * Math.floor(value / 2);
