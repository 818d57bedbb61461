import { getDragThreshold } from '../../gestures/trackPointerDrag';

/**
 * Hands a finger on the handle over to the ready-made slider only once it goes along the track. The slider would follow it
 * from the first pixel, also while it taps or scrolls the panel. Gives the function that ends this.
 */
export function steadyTouch(track: HTMLElement, isVertical: boolean): () => void {
  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true, passive: false };
  const thresholdPx = getDragThreshold({ pointerType: 'touch' });
  let finger: { start: Touch; handle: Element; isHandedOver: boolean } | undefined;
  let isHandingOver = false;

  const findOwn = ({ changedTouches }: TouchEvent) =>
    [...changedTouches].find(({ identifier }) => identifier === finger?.start.identifier);

  function begin(event: TouchEvent): void {
    const handle = event.target instanceof Element && event.target.closest('.ant-slider-handle');
    if (isHandingOver || !handle) return;
    event.stopPropagation();
    const [start] = event.changedTouches;
    if (start) finger ??= { start, handle, isHandedOver: false };
  }

  function follow(event: TouchEvent): void {
    const touch = findOwn(event);
    if (!finger || !touch) return;
    if (!finger.isHandedOver) {
      const byX = Math.abs(touch.clientX - finger.start.clientX);
      const byY = Math.abs(touch.clientY - finger.start.clientY);
      if (Math.hypot(byX, byY) < thresholdPx) return;
      if (isVertical ? byX >= byY : byY >= byX) {
        finger = undefined;
        return;
      }
      finger.isHandedOver = true;
      isHandingOver = true;
      const touches = [touch];
      const init = { bubbles: true, cancelable: true, touches, targetTouches: touches, changedTouches: touches };
      finger.handle.dispatchEvent(new TouchEvent('touchstart', init));
      isHandingOver = false;
    }
    // The browser asks no listener that is added after the finger came down, as that of the slider is.
    if (event.cancelable) event.preventDefault();
  }

  function end(event: TouchEvent): void {
    if (!finger || !findOwn(event)) return;
    const { handle, isHandedOver } = finger;
    finger = undefined;
    // The slider knows no other end, and would go on with the next movement anywhere.
    if (isHandedOver && event.type === 'touchcancel') handle.dispatchEvent(new Event('touchend'));
  }

  track.addEventListener('touchstart', begin, options);
  track.addEventListener('touchmove', follow, options);
  track.addEventListener('touchend', end, options);
  track.addEventListener('touchcancel', end, options);
  return () => ending.abort();
}
