import type { MouseEvent } from 'react';
import { leaveFocus } from '../../../kit/controls/leaveFocus';

/**
 * Handles the mouse that goes down on a tool for what is selected on the canvas of the page, so that the arrows then move
 * that. The canvas, which has the mark `data-work-canvas`, gets the focus at once: so a menu of the tool gives it back there.
 */
export function keepOnCanvas(press: MouseEvent): void {
  leaveFocus(press);
  document.querySelector<HTMLElement>('[data-work-canvas]')?.focus({ preventScroll: true });
}
