import { type RefObject, useEffect, useEffectEvent } from 'react';
import { PressDirection } from './stepNumber';

/** Lets the wheel step a field that has the focus. Over any other field the wheel scrolls the panel as usual. */
export function useWheelSteps(
  containerRef: RefObject<HTMLElement | null>,
  isEnabled: boolean,
  step: (direction: PressDirection, isShift: boolean) => void,
): void {
  const handleWheel = useEffectEvent((event: WheelEvent) => {
    if (!isEnabled || !containerRef.current?.contains(document.activeElement)) return;
    // With Shift held, some systems report the turn as a sideways one.
    const delta = event.deltaY || (event.shiftKey ? event.deltaX : 0);
    // Any other sideways movement, as of two fingers on a touchpad, only scrolls.
    if (delta === 0) return;
    event.preventDefault();
    step(delta < 0 ? PressDirection.zoomIn : PressDirection.zoomOut, event.shiftKey);
  });

  useEffect(() => {
    const listening = new AbortController();
    // The listener is added here, because React's own is passive and cannot keep the page from scrolling.
    containerRef.current?.addEventListener('wheel', handleWheel, { passive: false, signal: listening.signal });
    return () => listening.abort();
  }, [containerRef]);
}
