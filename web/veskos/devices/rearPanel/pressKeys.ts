import type { KeyboardEvent } from 'react';

/** Part of a drawing can be a button, but the browser does not press it by Enter and the space bar. */
export const pressKeys = (press: (event: KeyboardEvent) => void) => ({
  onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    press(event);
  },
});
