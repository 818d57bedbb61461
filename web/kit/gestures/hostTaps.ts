/** How long a tap lasts at most. A palm rests longer. */
const TAP_MS = 500;
/** How far a finger may go before the browser no longer takes it for a tap. */
const BROWSER_SLOP_PX = 15;

interface Finger {
  press: PointerEvent;
  /** Whether the browser will click for it. */
  isPlainTap: boolean;
}

/**
 * Clicks the buttons and ticks of an area that a finger taps while another one or the palm touches anything, or on which it
 * rolls. The browser clicks only for a finger that is alone and keeps its place. Gives the function that ends this.
 */
export function hostTaps(area: HTMLElement | null): () => void {
  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true };
  const fingers = new Map<number, Finger>();
  let last: { button: Element; atMs: number; count: number } | undefined;
  let clickedId: number | undefined;

  function press(event: PointerEvent): void {
    if (event.pointerType !== 'touch') return;
    if (event.isPrimary) fingers.clear();
    fingers.set(event.pointerId, { press: event, isPlainTap: true });
    if (fingers.size > 1) for (const finger of fingers.values()) finger.isPlainTap = false;
  }

  function move({ pointerId, clientX, clientY }: PointerEvent): void {
    const finger = fingers.get(pointerId);
    if (finger && Math.hypot(clientX - finger.press.clientX, clientY - finger.press.clientY) > BROWSER_SLOP_PX)
      finger.isPlainTap = false;
  }

  function lift(event: PointerEvent): void {
    const { pointerId, pointerType, clientX, clientY, timeStamp } = event;
    const finger = fingers.get(pointerId);
    fingers.delete(pointerId);
    // To the browser, a finger stays over the element where it has come down.
    const button = event.target instanceof Element && event.target.closest('button, label');
    if (!finger || !button || !area?.contains(button)) return;
    const { left, right, top, bottom } = button.getBoundingClientRect();
    const isOver = clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;
    if (!isOver || timeStamp - finger.press.timeStamp >= TAP_MS) return;
    // A double tap has to be known as one, as that of a steady finger is.
    const count = last?.button === button && timeStamp - last.atMs < TAP_MS ? last.count + 1 : 1;
    last = { button, atMs: timeStamp, count };
    if (finger.isPlainTap) return;
    clickedId = pointerId;
    const click = { bubbles: true, cancelable: true, detail: count, pointerId, pointerType };
    button.dispatchEvent(new PointerEvent('click', click));
  }

  /** Drops the browser's own click, should it take the same touch for a tap. */
  function dropSecond(event: Event): void {
    if (!event.isTrusted || !('pointerId' in event) || event.pointerId !== clickedId) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  window.addEventListener('pointerdown', press, options);
  window.addEventListener('pointermove', move, options);
  window.addEventListener('pointerup', lift, options);
  window.addEventListener('pointercancel', ({ pointerId }) => fingers.delete(pointerId), options);
  area?.addEventListener('click', dropSecond, options);
  return () => ending.abort();
}
