import { classifySwipe, SWIPE_WINDOW_MS } from '../controls/smallControls/swipeGesture';
import { type DragHandlers, trackPointerDrag } from './trackPointerDrag';

/** The angle up to which the move of a finger goes across the way in which a list scrolls. */
const DRAG_ANGLE_DEGREES = 75;

/** What drags an entry of a list, and what scrolls the list. A finger that has rested drags. */
export interface ListDragRule {
  /**
   * The ways in which a finger that leaves at once scrolls the list. Across them it drags. A list whose entries are dropped
   * on each other has both.
   */
  scrolls: 'vertical' | 'horizontal' | 'both';
  /** Whether a finger that has rested scrolls too. It drags where the canvas may lie above the list. */
  isScrolledAfterRest?: boolean;
  /** Whether every button of the mouse drags, but the one for menus. */
  isAnyButton?: boolean;
}

const [MAIN_BUTTON, WHEEL_BUTTON, MENU_BUTTON] = [0, 1, 2];

let cancelPress: (() => void) | undefined;
let isDragging = false;

const holdStill = (event: Event) => {
  if (event.cancelable && isDragging) event.preventDefault();
};

/** Whether a finger means to scroll. The angle at which it leaves says so only if it leaves at once. */
function isScrolling(press: PointerEvent, move: PointerEvent, { scrolls, isScrolledAfterRest }: ListDragRule): boolean {
  if (press.pointerType !== 'touch') return false;
  if (move.timeStamp - press.timeStamp >= SWIPE_WINDOW_MS) return isScrolledAfterRest ?? false;
  const [x, y] = [move.clientX - press.clientX, move.clientY - press.clientY];
  const [across, along] = scrolls === 'horizontal' ? [y, x] : [x, y];
  return scrolls === 'both' || classifySwipe(across, along, DRAG_ANGLE_DEGREES) === 'vertical';
}

/** Ends the press before. The next one, or the end of the list, ends this one by `cancel`. */
export function takePress(cancel?: () => void): void {
  cancelPress?.();
  cancelPress = cancel;
}

/**
 * Follows a press on an entry of a list that scrolls, which may become a drag. The list is one of `hostListDrags`. Gives
 * the function that cancels it.
 */
export function trackListDrag(press: PointerEvent, handlers: DragHandlers, rule: ListDragRule): () => void {
  const drags = rule.isAnyButton ? press.button !== MENU_BUTTON : press.button === MAIN_BUTTON;
  if (!drags || !press.isPrimary) return () => {};
  takePress();
  // The browser would begin to scroll by itself, and take the pointer for that.
  if (press.button === WHEEL_BUTTON)
    press.target?.addEventListener('mousedown', (event) => event.preventDefault(), { once: true });
  const cancel = trackPointerDrag(press, {
    ...handlers,
    endsWithSecondFinger: true,
    onStart(move) {
      if (isScrolling(press, move, rule)) {
        cancel();
        return;
      }
      isDragging = true;
      // An entry that leaves its list under the finger is the only one that hears of it after that.
      press.target?.addEventListener('touchmove', holdStill, { passive: false });
      handlers.onStart?.(move);
    },
    onDrop(release) {
      isDragging = false;
      handlers.onDrop?.(release);
    },
    onCancel() {
      isDragging = false;
      handlers.onCancel?.();
    },
  });
  cancelPress = cancel;
  return cancel;
}

/** Keeps the browser from scrolling with a finger that drags. Gives the function that ends this, and any drag. */
export function hostListDrags(list: HTMLElement | null): () => void {
  // This listener is there from the start, as the browser asks none that was added after the finger came down.
  list?.addEventListener('touchmove', holdStill, { passive: false });
  return () => {
    list?.removeEventListener('touchmove', holdStill);
    takePress();
  };
}
