import { getDragThreshold } from './trackPointerDrag';

/** How long a tap lasts at most. A palm rests longer. */
const TAP_MS = 500;

interface Finger {
  press: PointerEvent;
  isAlone: boolean;
}

/**
 * Clicks the buttons and ticks of an area that a finger taps while another finger or the palm touches anything. The browser clicks
 * only what is tapped with one finger alone. Gives the function that ends this.
 */
export function hostTaps(area: HTMLElement | null): () => void {
  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true };
  const fingers = new Map<number, Finger>();
  let last: { button: Element; atMs: number; count: number } | undefined;

  function press(event: PointerEvent): void {
    if (event.pointerType !== 'touch') return;
    if (event.isPrimary) fingers.clear();
    fingers.set(event.pointerId, { press: event, isAlone: true });
    if (fingers.size > 1) for (const finger of fingers.values()) finger.isAlone = false;
  }

  function lift(event: PointerEvent): void {
    const finger = fingers.get(event.pointerId);
    fingers.delete(event.pointerId);
    const button = event.target instanceof Element && event.target.closest('button, label');
    if (!finger || finger.isAlone || !button || !area?.contains(button)) return;
    const { clientX, clientY, timeStamp } = finger.press;
    const wayPx = Math.hypot(event.clientX - clientX, event.clientY - clientY);
    if (wayPx >= getDragThreshold(event) || event.timeStamp - timeStamp >= TAP_MS) return;
    // A double tap has to be known as one, as that of a single finger is.
    const count = last?.button === button && event.timeStamp - last.atMs < TAP_MS ? last.count + 1 : 1;
    last = { button, atMs: event.timeStamp, count };
    const { pointerId, pointerType } = event;
    const click = { bubbles: true, cancelable: true, detail: count, pointerId, pointerType };
    button.dispatchEvent(new PointerEvent('click', click));
  }

  window.addEventListener('pointerdown', press, options);
  window.addEventListener('pointerup', lift, options);
  window.addEventListener('pointercancel', ({ pointerId }) => fingers.delete(pointerId), options);
  return () => ending.abort();
}
