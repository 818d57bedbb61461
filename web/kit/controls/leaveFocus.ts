import type { MouseEvent } from 'react';

/**
 * Handles the mouse that goes down on a button which takes no focus, so that the next keys still mean what is selected.
 * A button or field that was used before loses the focus: Enter would press it again, unseen.
 */
export function leaveFocus(press: MouseEvent): void {
  press.preventDefault();
  document.querySelector<HTMLElement>(':is(button, input, textarea):focus')?.blur();
}
