import { clamp } from '../../common/clamp';
import { getBoundingRect, isPointInRect, isRectIntersecting } from '../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../common/geometry/shapes';
import { ZOOM_STEP } from '../../common/geometry/viewport';
import { toElementPoint } from './toElementPoint';
import { type DragHandlers, trackPointerDrag } from './trackPointerDrag';
import './gestures.css';

/**
 * Rectangles that the pointer works on, and the view of them. They need no elements of their own, so there may be
 * thousands. Points and rectangles are in the pixels of the content; only pan and zoom count in those of the element.
 */
export interface GestureSurface<Item> {
  /** The rectangles from back to front. They are read only when a gesture has to know what lies somewhere. */
  listItems(): readonly Item[];
  getRect(item: Item): Rectangle;
  toContentPoint(elementPoint: Point): Point;
  pan(by: Point): void;
  /** Zooms the view, while this point stays where it is. */
  zoom(factor: number, about: Point): void;
  /** Whether the wheel pans, as it scrolls a list, and zooms with Ctrl. */
  scrollsByWheel?: boolean;
  /** What one turn of the wheel counts for at most, in notches. Without it a fast turn goes as far as it likes. */
  maxNotches?: number;
  /** Whether every drag pans now, as with the space bar. */
  isPanning?(): boolean;
  /** Whether a finger that rests opens a menu now. Its press then is neither a click nor a drag. */
  hasMenu?(): boolean;
  /** What a press of the main button leads to, on a rectangle or on empty ground. */
  press(press: Press<Item>): DragHandlers | undefined;
  /** The cursor over the element while no button is held. */
  getCursor?(place: Place<Item>): string;
}

export interface Place<Item> {
  event: PointerEvent;
  point: Point;
  /** Finds the front rectangle at the place, or nothing on empty ground. */
  findItem(): Item | undefined;
}

export interface Press<Item> extends Place<Item> {
  /** Finds where the pointer has come to. The view may have moved since the press. */
  locate(event: PointerEvent): Point;
  /** Makes the press begin a rubber band. */
  trackBand(handlers: BandHandlers<Item>): DragHandlers;
  /** Makes the press move the view. */
  trackPan(): DragHandlers;
}

export interface Band<Item> {
  rect: Rectangle;
  listCovered(): Item[];
}

export interface BandHandlers<Item> extends Pick<DragHandlers, 'onCancel' | 'onClick'> {
  onMove(band: Band<Item>): void;
  onDrop(band: Band<Item>): void;
}

const MAIN_BUTTON = 0;
const MIDDLE_BUTTON = 1;
/** How much one notch of a wheel reports. */
const NOTCH_PX = 100;
/** After how long a browser takes a resting finger for the wish to see a menu. */
const LONG_PRESS_MS = 500;

/** Whether a finger has rested so long that a menu opens. On some systems it opens only after the finger is lifted. */
const isLongPress = (press: PointerEvent, release: PointerEvent) =>
  press.pointerType === 'touch' && release.timeStamp - press.timeStamp >= LONG_PRESS_MS;

/**
 * Follows the gestures on an element. The wheel zooms, and pans with Shift, unless the surface scrolls. The space bar
 * or the middle button make a drag pan. Two fingers do both. Any other press is the surface's own, which is read anew
 * each time. Gives the function that ends it.
 */
export function followGestures<Item>(
  element: HTMLElement,
  readSurface: () => GestureSurface<Item>,
  /** The element over which the wheel works. It is larger than the other when something lies over that. */
  wheelArea: HTMLElement = element,
): () => void {
  const ending = new AbortController();
  const { signal } = ending;
  const fingers = new Map<number, Point>();
  let space: 'free' | 'held' | 'used' = 'free';
  let cancelDrag: (() => void) | undefined;

  const isPanning = () => space !== 'free' || Boolean(readSurface().isPanning?.());
  const locate = (event: PointerEvent) => readSurface().toContentPoint(toElementPoint(element, event));

  function toPlace(event: PointerEvent): Place<Item> {
    const point = locate(event);
    const { listItems, getRect } = readSurface();
    return { event, point, findItem: () => listItems().findLast((item) => isPointInRect(point, getRect(item))) };
  }

  function trackBand(start: Point, { onMove, onDrop, ...others }: BandHandlers<Item>): DragHandlers {
    function toBand(event: PointerEvent): Band<Item> {
      const rect = getBoundingRect([start, locate(event)].map((corner) => ({ ...corner, width: 0, height: 0 })));
      const { listItems, getRect } = readSurface();
      return { rect, listCovered: () => listItems().filter((item) => isRectIntersecting(rect, getRect(item))) };
    }
    return { ...others, onMove: (event) => onMove(toBand(event)), onDrop: (event) => onDrop(toBand(event)) };
  }

  function trackPan(press: PointerEvent): DragHandlers {
    // Otherwise the middle button would start the browser's own scrolling.
    press.preventDefault();
    if (space === 'held') space = 'used';
    let last = press;
    function follow(event: PointerEvent): void {
      readSurface().pan({ x: event.clientX - last.clientX, y: event.clientY - last.clientY });
      last = event;
    }
    return { onMove: follow, onDrop: follow, onCancel: () => follow(press) };
  }

  function begin(event: PointerEvent): DragHandlers | undefined {
    if (event.button === MIDDLE_BUTTON || isPanning()) return trackPan(event);
    const place = toPlace(event);
    const { press, hasMenu } = readSurface();
    const handlers = press({
      ...place,
      locate,
      trackBand: (handlers) => trackBand(place.point, handlers),
      trackPan: () => trackPan(event),
    });
    if (!handlers || !hasMenu?.()) return handlers;
    return { ...handlers, onClick: (release) => isLongPress(event, release) || handlers.onClick?.(release) };
  }

  function onMenu(): void {
    if (readSurface().hasMenu?.()) cancelDrag?.();
  }

  function onPress(event: PointerEvent): void {
    if (event.isPrimary) fingers.clear();
    if (event.pointerType === 'touch') fingers.set(event.pointerId, toElementPoint(element, event));
    // Two fingers move the view, and nothing in it.
    const isPinch = fingers.size > 1;
    if (isPinch) cancelDrag?.();
    if (isPinch || (event.button !== MAIN_BUTTON && event.button !== MIDDLE_BUTTON)) return;
    cancelDrag?.();
    // The focus moves here first, so that a field that is being typed in commits its text for what is still selected.
    element.focus({ preventScroll: true });
    const handlers = begin(event);
    cancelDrag = handlers && trackPointerDrag(event, handlers);
  }

  function onMove(event: PointerEvent): void {
    if (event.pointerType === 'touch') followFingers(event);
    if (event.buttons !== 0) return;
    markPanning();
    const { getCursor } = readSurface();
    if (getCursor && !isPanning()) element.style.cursor = getCursor(toPlace(event));
  }

  function followFingers(event: PointerEvent): void {
    const from = fingers.get(event.pointerId);
    if (!from) return;
    const to = toElementPoint(element, event);
    fingers.set(event.pointerId, to);
    const other = fingers.size === 2 ? [...fingers.values()].find((finger) => finger !== to) : undefined;
    if (!other) return;
    const spread = (finger: Point) => Math.max(Math.hypot(finger.x - other.x, finger.y - other.y), 1);
    readSurface().pan({ x: (to.x - from.x) / 2, y: (to.y - from.y) / 2 });
    readSurface().zoom(spread(to) / spread(from), { x: (to.x + other.x) / 2, y: (to.y + other.y) / 2 });
  }

  function onWheel(event: WheelEvent): void {
    // Otherwise the browser would zoom the whole page with Ctrl.
    event.preventDefault();
    const { deltaX, deltaY, shiftKey, ctrlKey } = event;
    const { pan, zoom, maxNotches = Infinity, scrollsByWheel } = readSurface();
    if (shiftKey || Math.abs(deltaX) > Math.abs(deltaY)) pan({ x: -(deltaX || deltaY), y: 0 });
    else if (scrollsByWheel && !ctrlKey) pan({ x: 0, y: -deltaY });
    else zoom(ZOOM_STEP ** clamp(-deltaY / NOTCH_PX, -maxNotches, maxNotches), toElementPoint(element, event));
  }

  function onKey(event: KeyboardEvent): void {
    if (event.key !== ' ') return;
    // Otherwise the release of the space bar would also click the button that has the focus.
    if (event.type === 'keyup' && space === 'used') event.preventDefault();
    if (event.type === 'keyup') space = 'free';
    else if (space === 'free') space = 'held';
    markPanning();
  }

  function letGo(): void {
    space = 'free';
    markPanning();
  }

  function markPanning(): void {
    element.toggleAttribute('data-panning', isPanning());
  }

  wheelArea.addEventListener('wheel', onWheel, { signal, passive: false });
  element.addEventListener('pointerdown', onPress, { signal });
  element.addEventListener('pointermove', onMove, { signal });
  element.addEventListener('contextmenu', onMenu, { signal });
  window.addEventListener('pointerup', ({ pointerId }) => fingers.delete(pointerId), { signal });
  window.addEventListener('pointercancel', ({ pointerId }) => fingers.delete(pointerId), { signal });
  window.addEventListener('keydown', onKey, { signal });
  window.addEventListener('keyup', onKey, { signal });
  window.addEventListener('blur', letGo, { signal });
  return () => {
    cancelDrag?.();
    ending.abort();
  };
}
