import type { Point, Rectangle } from '../../../../common/geometry/shapes';

const CORNERS = 4;
/** The numbers for each corner: its place, its shift, its place on the texture, and its colour. */
export const FIELDS_PER_CORNER = 7;
const FIELDS_PER_QUAD = CORNERS * FIELDS_PER_CORNER;
const FIRST_ROOM = 256;

/** A place on the texture of letters, in shares of it. */
export interface TexturePlace {
  from: Point;
  to: Point;
}

const NO_SHIFT: Point = { x: 0, y: 0 };

/**
 * Many thousand rectangles, lines and letters as plain numbers, in the order of drawing. Each corner has a place on the
 * wall and a shift in pixels of the display, so that edges and letters keep their size while the view zooms, and
 * nothing has to be worked out anew.
 */
export class Quads {
  count = 0;
  /** Grows with each change, so that a renderer knows when to take the numbers over again. */
  version = 0;
  private room = FIRST_ROOM;
  numbers = new Float32Array(FIRST_ROOM * FIELDS_PER_QUAD);
  private colours = new Uint32Array(this.numbers.buffer);

  constructor(private readonly plain: Point) {}

  clear(): void {
    this.count = 0;
    this.version++;
  }

  /** Adds a rectangle, whose edges are moved inwards by `inset` pixels of the display. */
  addRect({ x, y, width, height }: Rectangle, colour: number, inset = 0): void {
    const at = this.begin();
    this.setCorner(at, 0, x, y, inset, inset, this.plain.x, this.plain.y, colour);
    this.setCorner(at, 1, x + width, y, -inset, inset, this.plain.x, this.plain.y, colour);
    this.setCorner(at, 2, x + width, y + height, -inset, -inset, this.plain.x, this.plain.y, colour);
    this.setCorner(at, 3, x, y + height, inset, -inset, this.plain.x, this.plain.y, colour);
  }

  addOutline(rect: Rectangle, colour: number, thicknessPx: number): void {
    const { x, y } = rect;
    const [right, bottom] = [x + rect.width, y + rect.height];
    this.addStrip({ x, y }, { x: right, y }, { x: 0, y: thicknessPx }, colour);
    this.addStrip({ x, y: bottom }, { x: right, y: bottom }, { x: 0, y: -thicknessPx }, colour);
    this.addStrip({ x, y }, { x, y: bottom }, { x: thicknessPx, y: 0 }, colour);
    this.addStrip({ x: right, y }, { x: right, y: bottom }, { x: -thicknessPx, y: 0 }, colour);
  }

  addLine(from: Point, to: Point, colour: number, thicknessPx: number): void {
    const length = Math.hypot(to.x - from.x, to.y - from.y) || 1;
    const across = {
      x: (-(to.y - from.y) / length) * (thicknessPx / 2),
      y: ((to.x - from.x) / length) * (thicknessPx / 2),
    };
    const at = this.begin();
    const { x: u, y: v } = this.plain;
    this.setCorner(at, 0, from.x, from.y, -across.x, -across.y, u, v, colour);
    this.setCorner(at, 1, to.x, to.y, -across.x, -across.y, u, v, colour);
    this.setCorner(at, 2, to.x, to.y, across.x, across.y, u, v, colour);
    this.setCorner(at, 3, from.x, from.y, across.x, across.y, u, v, colour);
  }

  /**
   * Adds a rectangle in pixels of the display that hangs on a point of the wall. Without a place on the texture it is
   * plain. A turned one stands on its left side, like a text that is read from below.
   */
  addSign(point: Point, shown: Rectangle, colour: number, place?: TexturePlace, isTurned = false): void {
    const at = this.begin();
    const [from, to] = [place?.from ?? this.plain, place?.to ?? this.plain];
    const [left, top, right, bottom] = [shown.x, shown.y, shown.x + shown.width, shown.y + shown.height];
    const [first, third] = isTurned ? [to.x, from.x] : [from.x, to.x];
    const [second, fourth] = isTurned ? [to.y, from.y] : [from.y, to.y];
    this.setCorner(at, 0, point.x, point.y, left, top, first, from.y, colour);
    this.setCorner(at, 1, point.x, point.y, right, top, to.x, second, colour);
    this.setCorner(at, 2, point.x, point.y, right, bottom, third, to.y, colour);
    this.setCorner(at, 3, point.x, point.y, left, bottom, from.x, fourth, colour);
  }

  private addStrip(from: Point, to: Point, inwards: Point, colour: number): void {
    const at = this.begin();
    const { x: u, y: v } = this.plain;
    this.setCorner(at, 0, from.x, from.y, NO_SHIFT.x, NO_SHIFT.y, u, v, colour);
    this.setCorner(at, 1, to.x, to.y, NO_SHIFT.x, NO_SHIFT.y, u, v, colour);
    this.setCorner(at, 2, to.x, to.y, inwards.x, inwards.y, u, v, colour);
    this.setCorner(at, 3, from.x, from.y, inwards.x, inwards.y, u, v, colour);
  }

  private begin(): number {
    if (this.count === this.room) {
      this.room *= 2;
      const larger = new Float32Array(this.room * FIELDS_PER_QUAD);
      larger.set(this.numbers);
      this.numbers = larger;
      this.colours = new Uint32Array(larger.buffer);
    }
    return this.count++ * FIELDS_PER_QUAD;
  }

  private setCorner(
    quad: number,
    corner: number,
    x: number,
    y: number,
    shiftX: number,
    shiftY: number,
    u: number,
    v: number,
    colour: number,
  ): void {
    const at = quad + corner * FIELDS_PER_CORNER;
    const { numbers } = this;
    numbers[at] = x;
    numbers[at + 1] = y;
    numbers[at + 2] = shiftX;
    numbers[at + 3] = shiftY;
    numbers[at + 4] = u;
    numbers[at + 5] = v;
    this.colours[at + 6] = colour;
  }
}
