import type { Rectangle, Size } from '../../web/common/geometry/shapes';
import type { KeyColour } from '../../web/veskos/foundation/types/inputPicture';
import type { Colour } from './Picture';

export interface Area extends Rectangle {
  colour: Colour;
}

const WHITE: Colour = [1, 1, 1];
const BLACK: Colour = [0, 0, 0];
const DARK: Colour = [0.06, 0.06, 0.06];
const DIM: Colour = [0.2, 0.2, 0.2];
const KEY_GREEN: Colour = [0.1, 0.8, 0.2];
const SKIN: Colour = [0.8, 0.55, 0.42];
const JACKET: Colour = [0.15, 0.2, 0.5];

/** The step from hue to hue, which keeps those of near numbers far apart. */
const GOLDEN_ANGLE = 137.5;

/** The digits, each as five lines of three dots. */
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

/** The size in which sources are sent, and in which their pictures are drawn. */
export const TILE_SIZE: Size = { width: 128, height: 72 };

/** The inputs with a picture in place of a plain colour, by number. */
const MOTIFS: Record<number, readonly Area[]> = {
  // A guest before a green wall, to be keyed.
  10: [
    { x: 0, y: 0, ...TILE_SIZE, colour: KEY_GREEN },
    { x: 52, y: 8, width: 24, height: 28, colour: SKIN },
    { x: 36, y: 36, width: 56, height: 36, colour: JACKET },
  ],
  // A matte, which lets the left half of another picture through.
  6: [
    { x: 0, y: 0, width: 64, height: 72, colour: WHITE },
    { x: 64, y: 0, width: 64, height: 72, colour: BLACK },
  ],
};

/** Whether an input is a matte, which has to stay black and white. */
export const isMatte = (number: number) => number === 6;

/** All that does not move in the picture of a source, from back to front. */
export function listAreas(number: number, hasSignal: boolean): readonly Area[] {
  const ground = { x: 0, y: 0, ...TILE_SIZE, colour: hasSignal ? toColour(number * GOLDEN_ANGLE) : DARK };
  const motif = (hasSignal && MOTIFS[number]) || [ground];
  return hasSignal && isMatte(number) ? motif : [...motif, ...listDots(number, hasSignal ? WHITE : DIM)];
}

/** The colour that a pick finds at a place, which is given in shares of the picture. */
export function findPictureColour(number: number, across: number, down: number): KeyColour {
  const [x, y] = [across * TILE_SIZE.width, down * TILE_SIZE.height];
  const covers = (area: Area) => x >= area.x && y >= area.y && x <= area.x + area.width && y <= area.y + area.height;
  const [R = 0, G = 0, B = 0] = (listAreas(number, true).findLast(covers)?.colour ?? BLACK).map((level) =>
    Math.round(level * 255),
  );
  return { R, G, B };
}

function listDots(number: number, colour: Colour): Area[] {
  const digits = [...String(number)];
  const left = toEven((TILE_SIZE.width - digits.length * DIGIT_PITCH + DOT) / 2);
  const top = toEven((TILE_SIZE.height - 5 * DOT) / 2);
  return digits.flatMap((digit, place) =>
    [...(DIGITS[Number(digit)]?.matchAll(/#/g) ?? [])].map(({ index }) => ({
      x: left + place * DIGIT_PITCH + (index % 4) * DOT,
      y: top + Math.floor(index / 4) * DOT,
      width: DOT,
      height: DOT,
      colour,
    })),
  );
}

function toColour(hue: number): Colour {
  const channel = (peak: number) => 0.4 + 0.3 * Math.cos(((hue - peak) * Math.PI) / 180);
  return [channel(0), channel(120), channel(240)];
}

const toEven = (value: number) => 2 * Math.floor(value / 2);
