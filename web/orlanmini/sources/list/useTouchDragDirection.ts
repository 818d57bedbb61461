import { type RefObject, useEffect, useState } from 'react';
import { classifySwipe, SWIPE_WINDOW_MS, type SwipeDirection } from '../../../kit/controls/smallControls';

/** How soon a finger must move to pull a source out. One that moves later scrolls. */
export const SWIPE_DECIDE_MS = SWIPE_WINDOW_MS;
/** How many degrees off the horizontal a finger may move to pull a source out. */
export const SWIPE_DEGREE = 75;

export interface TouchDragDirection {
  /** Whether the finger is pulling a source out of the list. */
  touchDraggingRef: RefObject<boolean>;
  onTouchVertical(): void;
  onTouchHorizontal(): void;
}

/** Finds the virtual list's own scroller, unless it leaves the scrolling to others. */
function findOwnScroller(container: HTMLElement): HTMLElement | undefined {
  const own = container.querySelector<HTMLElement>('[data-virtuoso-scroller]');
  return own && ['auto', 'scroll', 'overlay'].includes(getComputedStyle(own).overflowY) ? own : undefined;
}

/** Finds the element that scrolls under a finger. */
export function findTouchScrollElement(container: HTMLElement, target: EventTarget | null): HTMLElement {
  const own = findOwnScroller(container);
  if (own) return own;
  for (let at = target instanceof Element ? target : null; at && container.contains(at); at = at.parentElement) {
    if (at instanceof HTMLElement && at.scrollHeight > at.clientHeight + 1) return at;
  }
  return container;
}

interface TouchRecord {
  startX: number;
  startY: number;
  direction: SwipeDirection | undefined;
  timeStamp: number;
}

const NO_TOUCH: TouchRecord = { startX: 0, startY: 0, direction: undefined, timeStamp: 0 };

/** Follows one touch after another. */
class TouchTracker implements TouchDragDirection {
  readonly touchDraggingRef = { current: false };
  private touch = { ...NO_TOUCH };
  private scroller: HTMLElement | undefined;
  private heldScrollTop = 0;

  readonly onTouchVertical = () => this.turn('vertical');
  readonly onTouchHorizontal = () => this.turn('horizontal');

  /** Begins to follow touches, and hears of them before the cards do. Gives the function that ends it. */
  watch(container: HTMLElement, degree: number): () => void {
    const ending = new AbortController();
    const options = { signal: ending.signal, capture: true, passive: false };
    container.addEventListener('touchstart', (event) => this.start(event, container), options);
    container.addEventListener('touchmove', (event) => this.move(event, degree), options);
    container.addEventListener('touchend', this.reset, options);
    container.addEventListener('touchcancel', this.reset, options);
    return () => {
      ending.abort();
      this.reset();
    };
  }

  private turn(direction: SwipeDirection): void {
    this.touch.direction = direction;
    this.touchDraggingRef.current = direction === 'horizontal';
  }

  private readonly reset = (): void => {
    this.touch = { ...NO_TOUCH };
    this.touchDraggingRef.current = false;
    this.scroller?.style.removeProperty('touch-action');
    this.scroller = undefined;
  };

  private start({ touches, target, timeStamp }: TouchEvent, container: HTMLElement): void {
    this.reset();
    const [finger, ...others] = touches;
    if (!finger || others.length > 0) return;
    // A row that leaves the list under the finger alone hears of the end. The list would stay still after that.
    for (const end of ['touchend', 'touchcancel']) target?.addEventListener(end, this.reset, { once: true });
    this.touch = { startX: finger.clientX, startY: finger.clientY, direction: undefined, timeStamp };
    this.scroller = findTouchScrollElement(container, target);
    this.heldScrollTop = this.scroller.scrollTop;
  }

  private move(event: TouchEvent, degree: number): void {
    const [finger, ...others] = event.touches;
    if (!finger || others.length > 0) {
      this.reset();
      return;
    }
    const { startX, startY, timeStamp, direction } = this.touch;
    const isDecided = direction !== undefined || event.timeStamp - timeStamp >= SWIPE_DECIDE_MS;
    this.turn(
      isDecided ? (direction ?? 'vertical') : classifySwipe(finger.clientX - startX, finger.clientY - startY, degree),
    );
    if (!this.touchDraggingRef.current) return;
    if (event.cancelable) event.preventDefault();
    if (!this.scroller) return;
    this.scroller.style.touchAction = 'none';
    this.scroller.scrollTop = this.heldScrollTop;
  }
}

/**
 * Tells whether a finger on a list pulls a source sideways out of it or scrolls the list, and holds the list still
 * while it pulls.
 */
export function useTouchDragDirection(
  container: HTMLElement | null,
  { degreeValue = SWIPE_DEGREE }: { degreeValue?: number } = {},
): TouchDragDirection {
  const [tracker] = useState(() => new TouchTracker());
  useEffect(() => (container ? tracker.watch(container, degreeValue) : undefined), [tracker, container, degreeValue]);
  return tracker;
}
