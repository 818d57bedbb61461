import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import type { Quads, TexturePlace } from './Quads';

const SIDE_PX = 1024;
const TEXT_PX = 11;
const LINE_PX = 14;
const UNKNOWN = '?';

interface Letter extends TexturePlace {
  widthPx: number;
}

/** The letters of the diagram that was left last, since the next one mostly writes the same ones. @owner page */
let kept: Letters | undefined;

/** Gives a diagram its letters. No two have the same, because each says for itself what its renderer lacks. */
export function takeLetters(): Letters {
  const letters = kept?.areFresh() ? kept : new Letters();
  kept = undefined;
  return letters;
}

export function giveBackLetters(letters: Letters): void {
  kept = letters;
}

const readFont = (ratio: number) => `500 ${TEXT_PX * ratio}px ${getComputedStyle(document.body).fontFamily}`;

/** A texture with every letter that was needed so far. Names are in any language, and thousands of labels share it. */
export class Letters {
  readonly canvas = Object.assign(document.createElement('canvas'), { width: SIDE_PX, height: SIDE_PX });
  /** The middle of a white spot on the texture, for rectangles without a letter. */
  static readonly PLAIN: Point = { x: 2 / SIDE_PX, y: 2 / SIDE_PX };
  /** Whether the texture has to be handed to the renderer again. */
  hasGrown = true;
  private readonly context = this.canvas.getContext('2d', { willReadFrequently: true });
  private readonly known = new Map<string, Letter>();
  private readonly ratio = devicePixelRatio;
  private readonly font = readFont(this.ratio);
  private next: Point = { x: 6, y: 1 };

  constructor() {
    if (!this.context) return;
    this.context.fillStyle = 'white';
    this.context.fillRect(0, 0, 4, 4);
    this.context.font = this.font;
    this.context.textBaseline = 'middle';
  }

  /** Whether the letters still look right on this display, and leave room for as many others. */
  areFresh(): boolean {
    return this.font === readFont(devicePixelRatio) && this.next.y < SIDE_PX / 2;
  }

  measure = (text: string) => [...text].reduce((width, letter) => width + this.find(letter).widthPx, 0);

  /** Writes a text. `from` is its upper left corner, in pixels of the display from the point of the wall. */
  write(quads: Quads, text: string, point: Point, from: Point, colour: number): void {
    let { x } = from;
    for (const each of text) {
      const letter = this.find(each);
      const shown: Rectangle = { x, y: from.y, width: letter.widthPx, height: LINE_PX };
      quads.addSign(point, shown, colour, letter);
      x += letter.widthPx;
    }
  }

  /** Writes a text from below to above. `from` is its lower left corner. */
  writeUpwards(quads: Quads, text: string, point: Point, from: Point, colour: number): void {
    let { y } = from;
    for (const each of text) {
      const letter = this.find(each);
      y -= letter.widthPx;
      const shown: Rectangle = { x: from.x, y, width: LINE_PX, height: letter.widthPx };
      if (each !== ' ') quads.addSign(point, shown, colour, letter, true);
    }
  }

  private find(letter: string): Letter {
    const known = this.known.get(letter) ?? this.draw(letter) ?? this.known.get(UNKNOWN);
    return known ?? { from: Letters.PLAIN, to: Letters.PLAIN, widthPx: 0 };
  }

  private draw(letter: string): Letter | undefined {
    const { context, ratio } = this;
    if (!context) return undefined;
    // Rounded up, every letter would stand apart from the next.
    const width = Math.max(1, Math.round(context.measureText(letter).width));
    const height = Math.ceil(LINE_PX * ratio);
    if (this.next.x + width + 2 > SIDE_PX) this.next = { x: 1, y: this.next.y + height + 2 };
    const { x, y } = this.next;
    if (y + height > SIDE_PX) return undefined;
    context.fillText(letter, x, y + height / 2);
    this.next = { x: x + width + 2, y };
    this.hasGrown = true;
    const drawn: Letter = {
      from: { x: x / SIDE_PX, y: y / SIDE_PX },
      to: { x: (x + width) / SIDE_PX, y: (y + height) / SIDE_PX },
      widthPx: width / ratio,
    };
    this.known.set(letter, drawn);
    return drawn;
  }
}
