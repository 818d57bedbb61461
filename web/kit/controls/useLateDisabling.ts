import { useReducer, useRef } from 'react';

/**
 * Disables a field only once it is left. What somebody types stays while others make it wait, and its next keys, such as
 * Delete, never reach the page behind it.
 */
export function useLateDisabling(isDisabled = false) {
  // To enter a field draws nothing. That would put back a text that was emptied just before.
  const isEntered = useRef(false);
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  function setEntered(entered: boolean): void {
    isEntered.current = entered;
    if (!entered) redraw();
  }
  return { isDisabled: isDisabled && !isEntered.current, setEntered };
}
