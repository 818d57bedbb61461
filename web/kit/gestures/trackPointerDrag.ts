import type { Point } from '../../common/geometry/shapes';

const DRAG_THRESHOLD_PX = 5;

export interface DragHandlers {
  /** Called once, before the first move. */
  onStart?(event: PointerEvent): void;
  onMove?(event: PointerEvent): void;
  onDrop?(event: PointerEvent): void;
  /** Called when a drag that had started ends without a drop. */
  onCancel?(): void;
  /** Called when the pointer was released before it became a drag. */
  onClick?(event: PointerEvent): void;
}

type Press = Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY'>;

/**
 * Follows a pressed pointer over the whole window. Escape, a second finger, a context menu, the browser taking the
 * pointer for scrolling and the loss of focus all cancel. Gives a function that cancels too, for a view that goes.
 *
 * With a threshold of 0 the press itself has begun the drag. It then ends with a drop or is cancelled, and is never a
 * click.
 */
export function trackPointerDrag(
  press: Press,
  handlers: DragHandlers,
  thresholdPx = DRAG_THRESHOLD_PX,
  /** Whether the pointer has gone far enough to drag. */
  hasLeft = (by: Point) => Math.hypot(by.x, by.y) >= thresholdPx,
): () => void {
  const { pointerId, clientX, clientY } = press;
  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true };
  let isDragging = thresholdPx === 0;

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
    if (event.pointerId !== pointerId) return;
    if (!isDragging) {
      if (!hasLeft({ x: event.clientX - clientX, y: event.clientY - clientY })) return;
      isDragging = true;
      handlers.onStart?.(event);
    }
    if (!ending.signal.aborted) handlers.onMove?.(event);
  }

  function release(event: PointerEvent): void {
    if (event.pointerId !== pointerId) return;
    ending.abort();
    if (isDragging) handlers.onDrop?.(event);
    else handlers.onClick?.(event);
  }

  window.addEventListener('pointermove', move, options);
  window.addEventListener('pointerup', release, options);
  window.addEventListener('pointercancel', (event) => event.pointerId === pointerId && cancel(), options);
  window.addEventListener('pointerdown', (event) => event.pointerId !== pointerId && cancel(), options);
  window.addEventListener('keydown', (event) => event.key === 'Escape' && callOff(event), options);
  window.addEventListener('contextmenu', () => isDragging && cancel(), options);
  // Marked text under the press, as after Ctrl+A, would be dragged by the browser, which then takes the pointer.
  window.addEventListener('dragstart', (event) => event.preventDefault(), options);
  // The event is not captured, because the press itself moves the focus from one element to another.
  window.addEventListener('blur', cancel, { signal: ending.signal });
  return cancel;
}
