// The upright rectangles of which all that the canvas draws is made. They are cut to size here, so the renderer needs
// no masks.
import { bottomOf, isRectContained, isRectIntersecting, rightOf } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import type { CutoutSettings } from '../../../foundation/types/inputPicture';
import type { LayerCutFill } from '../../../foundation/types/layer';
import type { ColourMatrix } from '../scene/colourMatrix';
import { mapRect } from '../view/windowPlacement';

export type Picture = HTMLCanvasElement | OffscreenCanvas | HTMLVideoElement | ImageBitmap | Collage;

/** Quads that are put together to one picture first, so that they are keyed and cut as a whole. */
export interface Collage extends Size {
  /** The parts of the picture. Their places are counted from the collage's own corner. */
  quads: readonly Quad[];
}

export const isCollage = (picture: Picture): picture is Collage => 'quads' in picture;

/** A picture whose brightness is the opacity of another. */
export interface Matte {
  picture: Picture;
  /** The part of the picture that is used, from 0 to 1. A flipped one runs backwards. */
  frame: Rectangle;
  /** The part of that frame which lies over the quad, from 0 to 1. Beyond it nothing of the quad shows. */
  part: Rectangle;
  curve: LayerCutFill['curve'];
  isInverse: boolean;
}

/** What happens to the colours of a quad before it is laid over the others. */
export interface Grading {
  key?: CutoutSettings;
  matte?: Matte;
  /** The colour adjustments. They come last. */
  colours?: ColourMatrix;
}

export interface Quad {
  /** The place in the pixels of the view. */
  rect: Rectangle;
  /** A CSS colour. It tints a picture. */
  colour: string;
  alpha: number;
  picture?: Picture;
  /** The part of the picture that fills the quad, from 0 to 1. A flipped one runs backwards. */
  part?: Rectangle;
  grading?: Grading;
  /** Whether nothing shines through the quad while its alpha is 1. */
  isSolid?: boolean;
}

/** The pictures that a quad is made from, each with the part of it that fills the quad. */
export function listPictures({ picture, part = WHOLE, grading }: Quad): { picture: Picture; part: Rectangle }[] {
  const { matte } = grading ?? {};
  return [
    ...(picture ? [{ picture, part }] : []),
    ...(matte ? [{ picture: matte.picture, part: mapRect({ from: WHOLE, to: matte.frame }, matte.part) }] : []),
  ];
}

export const WHOLE: Rectangle = { x: 0, y: 0, width: 1, height: 1 };

/** The side of one tile of the hatch that stands for a missing picture. */
export const HATCH_SIDE_PX = 256;
export const HATCH_GROUND = 'hsl(0 0% 24%)';
const MOST_HATCH_TILES_ACROSS = 8;

/**
 * Paints the hatch that stands for a missing picture. Its lines keep their scale, whatever the size of the layer. Only
 * a layer that is far larger than the view gets coarser ones.
 */
export function paintHatch(rect: Rectangle, hatch: Picture): Quad[] {
  const side = Math.max(HATCH_SIDE_PX, rect.width / MOST_HATCH_TILES_ACROSS, rect.height / MOST_HATCH_TILES_ACROSS);
  const count = (length: number) => Math.ceil(length / side);
  const tiles = Array.from({ length: count(rect.width) * count(rect.height) }, (_, at) => ({
    x: rect.x + (at % count(rect.width)) * side,
    y: rect.y + Math.floor(at / count(rect.width)) * side,
    width: side,
    height: side,
  }));
  const lines = clip(
    tiles.map((tile) => showPicture(tile, hatch)),
    rect,
  );
  return [fill(rect, HATCH_GROUND), ...lines].map((quad) => ({ ...quad, isSolid: true }));
}

export const fill = (rect: Rectangle, colour: string, alpha = 1): Quad => ({ rect, colour, alpha });

export const showPicture = (rect: Rectangle, picture: Picture, part = WHOLE): Quad => ({
  ...fill(rect, 'white'),
  picture,
  part,
});

export const grow = ({ x, y, width, height }: Rectangle, across: number, down = across): Rectangle => ({
  x: x - across,
  y: y - down,
  width: width + 2 * across,
  height: height + 2 * down,
});

/** Gives the common area of two rectangles. It has no size if there is none. */
export function intersect(a: Rectangle, b: Rectangle): Rectangle {
  const [x, y] = [Math.max(a.x, b.x), Math.max(a.y, b.y)];
  const width = Math.max(Math.min(rightOf(a), rightOf(b)) - x, 0);
  return { x, y, width, height: Math.max(Math.min(bottomOf(a), bottomOf(b)) - y, 0) };
}

/** Paints a line along the inside of a rectangle. Its four sides do not overlap. */
export function outline(rect: Rectangle, thickness: Point, colour: string, alpha = 1): Quad[] {
  const { x, y, width, height } = rect;
  const [across, down] = [Math.min(thickness.x, width / 2), Math.min(thickness.y, height / 2)];
  return [
    { x, y, width, height: down },
    { x, y: y + height - down, width, height: down },
    { x, y: y + down, width: across, height: height - 2 * down },
    { x: x + width - across, y: y + down, width: across, height: height - 2 * down },
  ].map((side) => fill(side, colour, alpha));
}

export const HAIRLINE: Point = { x: 1, y: 1 };
export const BOLD_LINE: Point = { x: 2, y: 2 };

/** Cuts quads to an area. A picture loses the same share as its rectangle. */
export const clip = (quads: readonly Quad[], area: Rectangle): Quad[] =>
  quads.flatMap((quad) => {
    const rect = intersect(quad.rect, area);
    if (rect.width === 0 || rect.height === 0) return [];
    return withParts({ ...quad, rect }, (part) => mapRect({ from: quad.rect, to: part }, rect));
  });

/** Cuts a hole into quads, which leaves up to four pieces of each. */
const cutOut = (quads: readonly Quad[], hole: Rectangle): Quad[] =>
  quads.flatMap((quad) => {
    const { rect } = quad;
    if (!isRectIntersecting(rect, hole)) return [quad];
    return [
      { ...rect, height: hole.y - rect.y },
      { ...rect, y: bottomOf(hole), height: bottomOf(rect) - bottomOf(hole) },
      { ...hole, x: rect.x, width: hole.x - rect.x },
      { ...hole, x: rightOf(hole), width: rightOf(rect) - rightOf(hole) },
    ].flatMap((piece) => clip([quad], piece));
  });

/** Whether a quad is a live picture as it comes, through which nothing shines. */
export const isPlainVideo = ({ picture, part = WHOLE, alpha, isSolid, grading }: Quad): boolean =>
  picture !== undefined &&
  'videoWidth' in picture &&
  isSolid === true &&
  alpha === 1 &&
  !grading &&
  Math.min(part.width, part.height) > 0;

/**
 * Puts the plain live pictures behind all else, and cuts away what they have covered, so that the result looks the same.
 * They can then move on without the rest being drawn again.
 */
export function sinkVideos(quads: readonly Quad[]): Quad[] {
  const videos: Quad[] = [];
  let others: Quad[] = [];
  for (const quad of quads) {
    if (isPlainVideo(quad)) {
      others = cutOut(others, quad.rect);
      videos.push(quad);
    } else others.push(quad);
  }
  return [...videos, ...others];
}

/** Changes which parts of its pictures a quad shows. */
export function withParts(quad: Quad, change: (part: Rectangle) => Rectangle): Quad {
  const { part, grading } = quad;
  const matte = grading?.matte && { ...grading.matte, part: change(grading.matte.part) };
  return { ...quad, part: part && change(part), grading: matte ? { ...grading, matte } : grading };
}

/** Leaves out the quads that lie wholly behind another. They are in the order of drawing. */
export function dropCovered(quads: readonly Quad[]): Quad[] {
  const covers: Rectangle[] = [];
  const isSeen = ({ rect, isSolid, alpha }: Quad) => {
    if (covers.some((cover) => isRectContained(rect, cover))) return false;
    if (isSolid && alpha === 1) covers.push(rect);
    return true;
  };
  return quads.toReversed().filter(isSeen).reverse();
}
