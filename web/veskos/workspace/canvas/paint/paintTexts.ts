import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { OsdMoveDirection } from '../../../foundation/enums/layer';
import type { CanvasText } from '../scene/toCanvasTexts';
import { getMappingScale, type Mapping, mapRect, roundEdges } from '../view/windowPlacement';
import type { Palette } from './Palette';
import { clip, fill, HAIRLINE, outline, type Quad, showPicture } from './quads';

/** Paints texts as the wall shows them. */
export const paintTexts = (texts: readonly CanvasText[], mapping: Mapping, palette: Palette): Quad[] =>
  texts.flatMap((text) => {
    const { window, box } = text;
    const rect = roundEdges(mapRect(mapping, window));
    const { picture, size } = palette.getTextPicture(text, getMappingScale(mapping).x * devicePixelRatio);
    const place = box.moveDirection === undefined ? rect : mapRect(mapping, placeMovingText(text, size));
    return [...(box.background ? [fill(rect, box.background)] : []), ...clip([showPicture(place, picture)], rect)];
  });

/** Paints the outlines of the texts, which only the operator sees. */
export const outlineTexts = (texts: readonly CanvasText[], mapping: Mapping, { colours }: Palette): Quad[] =>
  texts.flatMap(({ window, lacksFont }) => {
    const rect = roundEdges(mapRect(mapping, window));
    return lacksFont ? outline(rect, HAIRLINE, colours.attention) : outline(rect, HAIRLINE, 'white', 0.35);
  });

/**
 * Gives the place of a moving text. It comes in at one edge of its box and goes out at the opposite one, again and
 * again.
 */
function placeMovingText({ window, box, movedPx }: CanvasText, { width, height }: Size): Rectangle {
  const isAcross = box.moveDirection === OsdMoveDirection.toLeft || box.moveDirection === OsdMoveDirection.toRight;
  const isBackwards = box.moveDirection === OsdMoveDirection.toLeft || box.moveDirection === OsdMoveDirection.up;
  const [room, length] = isAcross ? [window.width, width] : [window.height, height];
  const way = movedPx % (room + length);
  const at = isBackwards ? room - way : way - length;
  const middle: Point = { x: 0, y: (window.height - height) / 2 };
  return isAcross
    ? { x: window.x + at, y: window.y + middle.y, width, height }
    : { x: window.x, y: window.y + at, width, height };
}
