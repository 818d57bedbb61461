/*
 * Draws on-screen texts into canvases of their own and keeps the latest used ones for the whole
 * page. A request is rounded to a scale step and looked up by box, font family and step; only a
 * miss is laid out and drawn. Layout works in the units of the box, and the scale comes in when
 * the canvas is made. Measuring and painting have to use the same font settings, or the rows and
 * underlines no longer match the letters.
 */
import type { Size } from '../../../../common/geometry/shapes';
import { OsdHorizontalAlign, OsdTextDirection, OsdVerticalAlign } from '../../../foundation/enums/layer';
import type { OsdTextBox } from '../../../layers/osd/osdTextBox';
import type { CanvasText } from '../scene/toCanvasTexts';

/** A text as a picture. `size` is in device pixels. */
export interface TextPicture {
  picture: OffscreenCanvas;
  size: Size;
}

const MAX_SIDE_PX = 4096;
/** How many drawn texts are kept. A clock makes a new one every second, and nobody sees the old ones again. */
const MAX_KEPT = 48;
const kept = new Map<string, TextPicture>(); // @owner page

/** Gives the scale at which a text is drawn, in steps of two, so that it is not drawn anew at each step of a zoom. */
const toSteps = (scale: number) => Math.min(2 ** Math.ceil(Math.log2(Math.max(scale, 1 / 16))), 2);

/** Gives the picture of a text box, or of the whole line of a moving text. */
export function getTextPicture({ box, family }: CanvasText, scale: number): TextPicture {
  // A scale of 0.3 becomes 0.5, and 3 becomes 2, the highest step. The lower bound of 1/16 also
  // keeps a scale of 0 out of the logarithm.
  const steps = toSteps(scale);
  const key = JSON.stringify([box, family, steps]);
  const known = kept.get(key);
  if (known) {
    // A map keeps the order of insertion, so putting the entry in again makes it the newest, and
    // the loop below drops the least recently used first.
    kept.delete(key);
    kept.set(key, known);
    return known;
  }
  const drawn = draw(box, family, steps);
  kept.set(key, drawn);
  for (const old of kept.keys()) {
    if (kept.size <= MAX_KEPT) break;
    kept.delete(old);
  }
  return drawn;
}

interface Line {
  text: string;
  x: number;
  y: number;
}

function draw(box: OsdTextBox, family: string, steps: number): TextPicture {
  // The size of a moving line depends on its width, so the text is measured before its canvas can
  // be made.
  const measuring = new OffscreenCanvas(1, 1).getContext('2d');
  if (!measuring) return { picture: new OffscreenCanvas(1, 1), size: { width: 1, height: 1 } };
  setFont(measuring, box, family);
  const widthOf = (text: string) => measuring.measureText(text).width;
  const lineHeight = box.fontSize * box.lineHeight;
  const isMoving = box.moveDirection !== undefined;
  const size = isMoving
    ? { width: Math.max(widthOf(box.texts[0] ?? ''), 1), height: Math.max(lineHeight, box.fontSize) }
    : { width: box.width, height: box.height };
  const lines = isMoving ? [{ text: box.texts[0] ?? '', x: 0, y: 0 }] : layOut(box, widthOf, lineHeight);

  const scale = Math.min(steps, MAX_SIDE_PX / Math.max(size.width, size.height));
  const side = (length: number) => Math.max(Math.ceil(length * scale), 1);
  const picture = new OffscreenCanvas(side(size.width), side(size.height));
  const context = picture.getContext('2d', { willReadFrequently: true });
  if (!context) return { picture, size };
  // The sides were rounded up, so the scale is taken from the real canvas, for each direction by
  // itself. The text then fills the picture exactly.
  context.scale(picture.width / size.width, picture.height / size.height);
  setFont(context, box, family);
  for (const { text, x, y } of lines) {
    // The baseline is set to the middle of the letters, so each row is placed by its centre line.
    const middle = y + lineHeight / 2;
    context.fillText(text, x, middle);
    if (box.underline) context.fillRect(x, middle + box.fontSize * 0.45, widthOf(text), Math.max(box.fontSize / 16, 1));
  }
  return { picture, size };
}

function setFont(context: OffscreenCanvasRenderingContext2D, box: OsdTextBox, family: string): void {
  context.font = `${box.fontStyle} ${box.fontWeight} ${box.fontSize}px ${family}`;
  context.letterSpacing = `${box.letterSpacing}px`;
  context.fillStyle = box.fill;
  context.textBaseline = 'middle';
}

function layOut(box: OsdTextBox, widthOf: (text: string) => number, lineHeight: number): Line[] {
  const { texts, componentSpace = 0 } = box;
  const isOneLine = box.isMultiLine === false;
  const rows: { texts: string[]; width: number }[] = (
    isOneLine
      ? [[...texts]]
      : box.direction === OsdTextDirection.vertical
        ? texts.flatMap((text) => [...text].map((letter) => [letter]))
        : texts.map((text) => [text])
  ).map((row) => ({
    texts: row,
    width: row.reduce((sum, text) => sum + widthOf(text), 0) + componentSpace * (row.length - 1),
  }));
  // Rows also stand below each other when `isMultiLine` is undefined, but then without a gap.
  const gap = box.isMultiLine ? componentSpace : 0;
  const height = rows.length * lineHeight + gap * (rows.length - 1);
  // Three rows of 20 with gaps of 4 are 68 high; centred in a box of 100 they start at 16, 40 and
  // 64.
  const top = alongside(box.verticalAlign, box.height - height);
  return rows.flatMap((row, at) => {
    let x = alongside(box.horizontalAlign, box.width - row.width);
    return row.texts.map((text) => {
      const line = { text, x, y: top + at * (lineHeight + gap) };
      x += widthOf(text) + componentSpace;
      return line;
    });
  });
}

/**
 * Gives the offset of the content from the left or the top. The room is negative when the content
 * is larger than the box: centred content then sticks out on both sides, and right or bottom
 * content at the start.
 */
function alongside(align: OsdHorizontalAlign | OsdVerticalAlign, room: number): number {
  if (align === OsdHorizontalAlign.centre || align === OsdVerticalAlign.middle) return room / 2;
  return align === OsdHorizontalAlign.right || align === OsdVerticalAlign.bottom ? room : 0;
}
