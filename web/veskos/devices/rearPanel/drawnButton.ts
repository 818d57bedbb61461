import type { KeyboardEvent, SyntheticEvent } from 'react';

/** Makes a part of a drawing a button. The browser itself presses such a part neither by Enter nor by the space bar. */
export const drawnButton = (press: (event: SyntheticEvent) => void) =>
  ({
    role: 'button',
    tabIndex: 0,
    onClick: press,
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      press(event);
    },
  }) as const;
