import { clamp } from '../../../common/clamp';
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { CANVAS_LIMITS, LAYER_WINDOW_BOUNDS } from '../../../veskos/foundation/tables/canvasLimits';

/** What confines a box: its parent, the body of the page, the window, or the element that a selector finds. */
export type Bounds = 'parent' | 'body' | 'window' | (string & {});

export type ResizeDirection =
  'top' | 'right' | 'bottom' | 'left' | 'topRight' | 'bottomRight' | 'bottomLeft' | 'topLeft';

/** A number of pixels, or a text with "px" or "%". A percentage is one of the parent. */
export type Length = number | string;

/** The limits that a position always has. What is left out is limited by the canvas. */
export interface PositionLimits {
  minx?: number;
  maxx?: number;
  miny?: number;
  maxy?: number;
}

interface Edges {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** A box on its canvas, with the place of the canvas on the page. */
export interface PlacedBox extends Rectangle {
  element: HTMLElement;
  scale: number;
}

/** Finds the rectangle on the page that a box has to stay in. Without one it goes where it likes. */
function findBoundary({ element, scale }: PlacedBox, bounds: Bounds | undefined): Rectangle | undefined {
  if (!bounds) return undefined;
  if (bounds === 'window') return { x: 0, y: 0, width: window.innerWidth, height: window.innerHeight };
  const parent = element.parentElement;
  if (bounds === 'parent' && parent) {
    const { left, top, width, height } = parent.getBoundingClientRect();
    // The content of the parent begins where it would without being scrolled.
    return { x: left - parent.scrollLeft * scale, y: top - parent.scrollTop * scale, width, height };
  }
  const boundary = bounds === 'body' ? document.body : document.querySelector(bounds);
  const rect = boundary?.getBoundingClientRect();
  return rect && { x: rect.left, y: rect.top, width: rect.width, height: rect.height };
}

/** Gives the boundary in the pixels of the canvas, as the position of a box counts them. */
function toCanvas(box: PlacedBox, boundary: Rectangle): Edges {
  const { left, top } = box.element.getBoundingClientRect();
  const x = box.x + (boundary.x - left) / box.scale;
  const y = box.y + (boundary.y - top) / box.scale;
  return { left: x, top: y, right: x + boundary.width / box.scale, bottom: y + boundary.height / box.scale };
}

/**
 * Gives the function that keeps a position within all limits. A box that is too large stays at the left and the top.
 */
export function limitPosition(
  box: PlacedBox,
  bounds: Bounds | undefined,
  limits: PositionLimits = {},
): (position: Point) => Point {
  const boundary = findBoundary(box, bounds);
  const room = boundary && toCanvas(box, boundary);
  const { minx, maxx, miny, maxy } = { ...CANVAS_LIMITS, ...limits };
  return (position) => {
    const x = clamp(position.x, minx, maxx);
    const y = clamp(position.y, miny, maxy);
    return room
      ? { x: clamp(x, room.left, room.right - box.width), y: clamp(y, room.top, room.bottom - box.height) }
      : { x, y };
  };
}

/**
 * Whether a handle moves the left or the top edge. With a locked ratio, the side handles at the left and top move both.
 */
const movesLeft = (direction: ResizeDirection) => ['left', 'top', 'topLeft', 'bottomLeft'].includes(direction);
const movesTop = (direction: ResizeDirection) => ['left', 'top', 'topLeft', 'topRight'].includes(direction);

/** Gives the largest size that a handle can pull a box to. The edges that it leaves in place decide about the room. */
export function getLargestSize(
  box: PlacedBox,
  direction: ResizeDirection,
  bounds: Bounds | undefined,
  { maxWidth, maxHeight }: { maxWidth?: Length; maxHeight?: Length },
): Size {
  const parent = box.element.parentElement;
  const given = {
    width: toPixels(maxWidth, parent?.clientWidth, LAYER_WINDOW_BOUNDS.maxw),
    height: toPixels(maxHeight, parent?.clientHeight, LAYER_WINDOW_BOUNDS.maxh),
  };
  const boundary = findBoundary(box, bounds);
  if (!boundary) return given;
  const { left, top, right, bottom } = toCanvas(box, boundary);
  return {
    width: Math.min(given.width, movesLeft(direction) ? box.x + box.width - left : right - box.x),
    height: Math.min(given.height, movesTop(direction) ? box.y + box.height - top : bottom - box.y),
  };
}

function toPixels(length: Length | undefined, whole = 0, otherwise: number): number {
  const value = Number.parseFloat(String(length));
  if (Number.isNaN(value)) return otherwise;
  return String(length).endsWith('%') ? (whole * value) / 100 : value;
}

export interface ResizeRules {
  direction: ResizeDirection;
  least: Size;
  largest: Size;
  /**
   * Whether the box keeps its shape, or the very ratio of width to height that it keeps. Rounding would wear away the
   * shape of a box that is resized again and again.
   */
  lockAspectRatio?: boolean | number;
}

/** Gives the box after a handle was pulled by this far. A box that is beyond a limit already does not jump. */
export function resizeBox(box: Rectangle, by: Point, rules: ResizeRules): Rectangle {
  const { direction, least, largest, lockAspectRatio } = rules;
  const name = direction.toLowerCase();
  const wanted = {
    width: box.width + (name.endsWith('left') ? -by.x : name.endsWith('right') ? by.x : 0),
    height: box.height + (name.startsWith('top') ? -by.y : name.startsWith('bottom') ? by.y : 0),
  };
  const range = (side: keyof Size) => ({
    min: Math.min(least[side] / box[side], 1),
    max: Math.max(largest[side] / box[side], 1),
  });
  const [across, down] = [range('width'), range('height')];
  let [widthFactor, heightFactor] = [wanted.width / box.width, wanted.height / box.height];
  if (lockAspectRatio) {
    const heightPerWidth = lockAspectRatio === true ? 1 : box.width / box.height / lockAspectRatio;
    const wishes = { width: widthFactor, height: heightFactor / heightPerWidth };
    const isUpright = direction === 'top' || direction === 'bottom';
    const isLevel = direction === 'left' || direction === 'right';
    const both = isLevel ? wishes.width : isUpright ? wishes.height : Math.max(wishes.width, wishes.height);
    const [least, most] = [down.min / heightPerWidth, down.max / heightPerWidth];
    widthFactor = clamp(both, Math.max(across.min, least), Math.min(across.max, most));
    heightFactor = widthFactor * heightPerWidth;
  } else {
    widthFactor = clamp(widthFactor, across.min, across.max);
    heightFactor = clamp(heightFactor, down.min, down.max);
  }
  const width = Math.round(box.width * widthFactor);
  const height = Math.round(box.height * heightFactor);
  return {
    x: movesLeft(direction) ? box.x + box.width - width : box.x,
    y: movesTop(direction) ? box.y + box.height - height : box.y,
    width,
    height,
  };
}
