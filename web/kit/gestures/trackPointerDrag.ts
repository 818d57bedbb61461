import type { Point } from '../../common/geometry/shapes';

/**
 * How far a pointer goes before its press is a drag. A finger rolls as it taps. It must not have to go further than
 * browsers let it before they scroll, which is 15 pixels.
 */
const DRAG_THRESHOLD_PX = { touch: 14, other: 5 };

export const getDragThreshold = ({ pointerType }: Pick<PointerEvent, 'pointerType'>) =>
  DRAG_THRESHOLD_PX[pointerType === 'touch' ? 'touch' : 'other'];

/** The same for what is moved by single pixels. Only a finger has to leave its place first. */
export const getFineThreshold = (press: Pick<PointerEvent, 'pointerType'>) =>
  press.pointerType === 'touch' ? getDragThreshold(press) : 1;

export interface DragHandlers {
  /** Called once, before the first move. */
  onStart?(event: PointerEvent): void;
  onMove?(event: PointerEvent): void;
  onDrop?(event: PointerEvent): void;
  /** Called when a drag that had started ends without a drop. */
  onCancel?(): void;
  /** Called when the pointer was released before it became a drag. */
  onClick?(event: PointerEvent): void;
  /** Whether another finger that comes down anywhere cancels, as on what is being carried out of a list. */
  endsWithSecondFinger?: boolean;
}

type Press = Pick<PointerEvent, 'pointerId' | 'pointerType' | 'clientX' | 'clientY'>;

/**
 * Follows a pressed pointer over the whole window. Escape, its context menu, the browser taking it for scrolling and the
 * loss of focus all cancel. Other fingers and the palm do not, unless asked to. Gives a function that cancels too, for a
 * view that goes.
 *
 * With a threshold of 0 the press itself has begun the drag. It then ends with a drop or is cancelled, and is never a
 * click.
 */
export function trackPointerDrag(
  press: Press,
  handlers: DragHandlers,
  thresholdPx = getDragThreshold(press),
  /** Whether the pointer has gone far enough to drag. */
  hasLeft = (by: Point) => Math.hypot(by.x, by.y) >= thresholdPx,
): () => void {
  const { pointerId, clientX, clientY } = press;
  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true };
  let isDragging = thresholdPx === 0;

  const isOwn = (event: Event) => !('pointerId' in event) || event.pointerId === pointerId;

  function cancel(): void {
    if (ending.signal.aborted) return;
    ending.abort();
    if (isDragging) handlers.onCancel?.();
  }

  /** Cancels the drag alone. A dialog in which it runs would close by the same key, and lose what was entered. */
  function callOff(event: KeyboardEvent): void {
    if (isDragging) event.stopPropagation();
    cancel();
  }

  function move(event: PointerEvent): void {
    if (!isOwn(event)) return;
    if (!isDragging) {
      if (!hasLeft({ x: event.clientX - clientX, y: event.clientY - clientY })) return;
      isDragging = true;
      handlers.onStart?.(event);
    }
    if (!ending.signal.aborted) handlers.onMove?.(event);
  }

  function release(event: PointerEvent): void {
    if (!isOwn(event)) return;
    ending.abort();
    if (isDragging) handlers.onDrop?.(event);
    else handlers.onClick?.(event);
  }

  window.addEventListener('pointermove', move, options);
  window.addEventListener('pointerup', release, options);
  window.addEventListener('pointercancel', (event) => isOwn(event) && cancel(), options);
  if (handlers.endsWithSecondFinger)
    window.addEventListener('pointerdown', (event) => !isOwn(event) && cancel(), options);
  window.addEventListener('keydown', (event) => event.key === 'Escape' && callOff(event), options);
  window.addEventListener('contextmenu', (event) => isDragging && isOwn(event) && cancel(), options);
  // Otherwise the browser would mark text on the way. What is marked already, as after Ctrl+A, it would drag by itself.
  window.addEventListener('selectstart', (event) => event.preventDefault(), options);
  window.addEventListener('dragstart', (event) => event.preventDefault(), options);
  // The event is not captured, because the press itself moves the focus from one element to another.
  window.addEventListener('blur', cancel, { signal: ending.signal });
  return cancel;
}
