/*
 * Draws a window title as a row of marks and text on a dark plate. Widths are measured first, then
 * the canvas is sized, and then the words are painted at the places those widths give.
 */
import type { TitleWish } from '../paint/Palette';
import { shorten } from './drawLabel';

const HEIGHT_PX = 18;
const PADDING_PX = 5;

/** Draws one title of a multiviewer window, with its marks before it. */
export function drawTitle({ text, marks, colour, isNameShort }: TitleWish) {
  const picture = document.createElement('canvas');
  const context = picture.getContext('2d', { willReadFrequently: true });
  if (!context) return { picture, size: { width: 0, height: 0 } };

  const font = `600 11px ${getComputedStyle(document.body).fontFamily}`;
  context.font = font;
  // Only the text is shortened; marks keep their full width. An empty text adds no word, and so no
  // padding.
  const words = [...marks, ...(text ? [shorten(context, text, isNameShort)] : [])];
  const widths = words.map((word) => Math.ceil(context.measureText(word).width) + PADDING_PX);
  const width = widths.reduce((sum, each) => sum + each, PADDING_PX);

  picture.width = Math.ceil(width * devicePixelRatio);
  picture.height = Math.ceil(HEIGHT_PX * devicePixelRatio);
  context.scale(devicePixelRatio, devicePixelRatio);
  context.fillStyle = 'rgb(0 0 0 / 65%)';
  context.fillRect(0, 0, width, HEIGHT_PX);
  // Sizing the canvas has reset the font with which the words were measured.
  Object.assign(context, { font, fillStyle: colour });
  let x = PADDING_PX;
  for (const [at, word] of words.entries()) {
    context.fillText(word, x, 13);
    x += widths[at] ?? 0;
  }
  return { picture, size: { width: picture.width / devicePixelRatio, height: picture.height / devicePixelRatio } };
}
