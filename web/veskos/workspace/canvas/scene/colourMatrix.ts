import type { KeyColour } from '../../../foundation/types/inputPicture';
import type { LayerImageQuality } from '../../../foundation/types/layer';

/**
 * A table that changes colours. It has one row for each of red, green and blue: the shares that the new colour takes of
 * the three, and what is added. All adjustments of a picture come down to one such table, so that those of a screen
 * inside a layer can be applied to each of its parts.
 */
export type ColourMatrix = readonly [Row, Row, Row];
type Row = readonly [red: number, green: number, blue: number, added: number];

/** The level at which an adjustment changes nothing. All levels go from 0 to 100, only the hue is in degrees. */
const NEUTRAL = 50;

/** What each colour adds to the brightness that we see. */
const LUMA = [0.2126, 0.7152, 0.0722] as const;
const TO_GREY: ColourMatrix = [
  [...LUMA, 0],
  [...LUMA, 0],
  [...LUMA, 0],
];
const TO_INVERSE: ColourMatrix = [
  [-1, 0, 0, 1],
  [0, -1, 0, 1],
  [0, 0, -1, 1],
];

interface Adjustments {
  imageQuality: LayerImageQuality | undefined;
  isMonochrome: boolean;
  isInverse: boolean;
}

/** Gives the table for a layer's adjustments, or nothing when the picture stays as it is. */
export function toColourMatrix({ imageQuality, isMonochrome, isInverse }: Adjustments): ColourMatrix | undefined {
  const steps = [
    ...(imageQuality ? listQualitySteps(imageQuality) : []),
    ...(isMonochrome ? [TO_GREY] : []),
    ...(isInverse ? [TO_INVERSE] : []),
  ];
  return steps.length > 0 ? steps.reduce((before, after) => chain(before, after)) : undefined;
}

/** Joins two tables into one. The first may be missing. */
export function chain(before: ColourMatrix | undefined, after: ColourMatrix): ColourMatrix {
  if (!before) return after;
  const [red, green, blue] = before;
  const toRow = ([r, g, b, added]: Row): Row => [
    r * red[0] + g * green[0] + b * blue[0],
    r * red[1] + g * green[1] + b * blue[1],
    r * red[2] + g * green[2] + b * blue[2],
    r * red[3] + g * green[3] + b * blue[3] + added,
  ];
  return [toRow(after[0]), toRow(after[1]), toRow(after[2])];
}

function listQualitySteps({ contrast, brightness, saturation, hue }: LayerImageQuality): ColourMatrix[] {
  const levels = [contrast, brightness].flatMap(({ R, G, B, coefficient }) => [R, G, B, coefficient]);
  return [
    ...(levels.some((level) => level !== NEUTRAL) ? [toLevels(contrast, brightness)] : []),
    ...(hue % 360 === 0 ? [] : [turnHue(hue)]),
    ...(saturation === NEUTRAL ? [] : [mixWithGrey(saturation / NEUTRAL)]),
  ];
}

/** The contrast spreads a colour away from the middle, and the brightness moves it. */
function toLevels(contrast: LayerImageQuality['contrast'], brightness: LayerImageQuality['brightness']): ColourMatrix {
  const spread = (channel: keyof KeyColour) => (contrast[channel] * contrast.coefficient) / NEUTRAL ** 2;
  const moved = (channel: keyof KeyColour) =>
    (brightness[channel] + brightness.coefficient - 2 * NEUTRAL) / (2 * NEUTRAL) + (1 - spread(channel)) / 2;
  return [
    [spread('R'), 0, 0, moved('R')],
    [0, spread('G'), 0, moved('G')],
    [0, 0, spread('B'), moved('B')],
  ];
}

/** Mixes colours with their grey. 0 is grey, and 1 leaves the colours as they are. */
function mixWithGrey(share: number): ColourMatrix {
  const [red, green, blue] = LUMA.map((part) => part * (1 - share)) as [number, number, number];
  return [
    [red + share, green, blue, 0],
    [red, green + share, blue, 0],
    [red, green, blue + share, 0],
  ];
}

/** Turns the colours about the line from black to white, and keeps their brightness. */
function turnHue(degrees: number): ColourMatrix {
  const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
  const [red, green, blue] = LUMA;
  return [
    [red + cos * (1 - red) - sin * red, green - cos * green - sin * green, blue - cos * blue + sin * (1 - blue), 0],
    [red - cos * red + sin * 0.143, green + cos * (1 - green) + sin * 0.14, blue - cos * blue - sin * 0.283, 0],
    [red - cos * red - sin * (1 - red), green - cos * green + sin * green, blue + cos * (1 - blue) + sin * blue, 0],
  ];
}
