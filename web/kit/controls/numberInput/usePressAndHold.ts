import { type PointerEvent, useEffect, useRef } from 'react';
import { LONG_PRESS_DELAY, repeatIntervalMs } from './stepNumber';

export interface PressActions {
  /** Makes a step. Gives the new value, or nothing when none was made. */
  onStep: (isShift: boolean) => number | undefined;
  /** Called at the end of a press that made steps, with the last value. */
  onStepped: (value: number) => void;
}

/** Steps when a button is let go, and ever faster while it is held. Gives the button's handler for the press. */
export function usePressAndHold(actions: PressActions) {
  const latest = useRef(actions);
  latest.current = actions;
  const press = useRef<AbortController>(undefined);
  useEffect(() => () => press.current?.abort(), []);

  return (down: PointerEvent<HTMLElement>) => {
    if (down.button !== 0) return;
    press.current?.abort();
    press.current = new AbortController();
    const { signal } = press.current;
    const { currentTarget: button, target, pointerId } = down;
    // The browser ties a finger to where it has come down, so that it would never be seen to have left the button.
    if (target instanceof Element && target.hasPointerCapture?.(pointerId)) target.releasePointerCapture(pointerId);
    let isShift = down.shiftKey;
    let repeatCount = down.pointerType === 'touch' ? 1 : 0;
    let lastValue: number | undefined;
    let timer = setTimeout(scheduleRepeat, LONG_PRESS_DELAY);

    function step() {
      lastValue = latest.current.onStep(isShift) ?? lastValue;
    }

    function scheduleRepeat() {
      repeatCount += 1;
      timer = setTimeout(() => {
        scheduleRepeat();
        step();
      }, repeatIntervalMs(repeatCount));
    }

    function end() {
      press.current?.abort();
      if (lastValue !== undefined) latest.current.onStepped(lastValue);
    }

    function release(up: globalThis.PointerEvent) {
      if (up.pointerId !== pointerId) return;
      if (up.type === 'pointerup' && up.composedPath().includes(button)) step();
      end();
    }

    function followShift(event: KeyboardEvent) {
      isShift = event.shiftKey;
    }

    // The release is caught before any element can swallow it, which would leave the value running.
    const everywhere = { signal, capture: true };
    document.addEventListener('pointerup', release, everywhere);
    document.addEventListener('pointercancel', release, everywhere);
    document.addEventListener('keydown', followShift, everywhere);
    document.addEventListener('keyup', followShift, everywhere);
    window.addEventListener('blur', end, { signal });
    signal.addEventListener('abort', () => clearTimeout(timer));
  };
}
