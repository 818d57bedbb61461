import type { Point } from '../../common/geometry/shapes';
import { classifySwipe, SWIPE_WINDOW_MS } from '../controls/smallControls/swipeGesture';
import { trackPointerDrag } from './trackPointerDrag';

/** The angle from which on the move of a finger scrolls the list. */
const DRAG_ANGLE_DEGREES = 75;

/** What a tile of a list does while it is dragged. All points are those of the pointer. */
export interface TileDrag {
  move(pointer: Point): void;
  drop(pointer: Point): void;
  end(): void;
  /** Whether a finger that has rested first scrolls the list. It drags where the canvas may lie above the list. */
  readonly isScrolledAfterRest?: boolean;
}

let cancelPress: (() => void) | undefined;
let isDragging = false;

const toPoint = ({ clientX, clientY }: PointerEvent) => ({ x: clientX, y: clientY });

const holdStill = (event: Event) => {
  if (event.cancelable && isDragging) event.preventDefault();
};

/** Whether a finger means to scroll. The angle at which it leaves says so only if it leaves at once. */
function isScrolling(press: PointerEvent, move: PointerEvent, drag: TileDrag): boolean {
  if (press.pointerType !== 'touch') return false;
  if (move.timeStamp - press.timeStamp >= SWIPE_WINDOW_MS) return drag.isScrolledAfterRest ?? false;
  return classifySwipe(move.clientX - press.clientX, move.clientY - press.clientY, DRAG_ANGLE_DEGREES) === 'vertical';
}

/** Ends the press before. The next one, or the end of the list, ends this one by `cancel`. */
export function takePress(cancel?: () => void): void {
  cancelPress?.();
  cancelPress = cancel;
}

const [MAIN_BUTTON, WHEEL_BUTTON, MENU_BUTTON] = [0, 1, 2];

/** Follows a press on a tile, which may become a drag to the canvas. Every button drags but the one for menus. */
export function pressTile(press: PointerEvent, drag: TileDrag, onClick?: () => void): void {
  if (press.button === MENU_BUTTON || !press.isPrimary) return;
  takePress();
  // The browser would begin to scroll by itself, and take the pointer for that.
  if (press.button === WHEEL_BUTTON)
    press.target?.addEventListener('mousedown', (event) => event.preventDefault(), { once: true });
  cancelPress = trackPointerDrag(press, {
    onStart(move) {
      if (isScrolling(press, move, drag)) {
        cancelPress?.();
        return;
      }
      isDragging = true;
      // A tile that leaves its list under the finger is the only one that hears of it after that.
      press.target?.addEventListener('touchmove', holdStill, { passive: false });
      // The field with the focus loses it, because the next keys are meant for the new layer.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    },
    onMove: (move) => drag.move(toPoint(move)),
    onDrop(release) {
      isDragging = false;
      drag.drop(toPoint(release));
    },
    onCancel() {
      isDragging = false;
      drag.end();
    },
    onClick: press.button === MAIN_BUTTON ? onClick : undefined,
  });
}

/** Keeps the browser from scrolling with a finger that drags. Gives the function that ends this, and any drag. */
export function hostTileDrags(list: HTMLElement): () => void {
  // This listener is there from the start, as the browser asks none that was added after the finger came down.
  list.addEventListener('touchmove', holdStill, { passive: false });
  return () => {
    list.removeEventListener('touchmove', holdStill);
    takePress();
  };
}
