/*
 * Turns a pointer's place in the viewport into one measured from an element's top left corner:
 * with the left edge at 100, a pointer at 130 gives 30.
 */
import type { Point } from '../../common/geometry/shapes';

export function toElementPoint(element: Element, { clientX, clientY }: { clientX: number; clientY: number }): Point {
  const { left, top } = element.getBoundingClientRect();
  return { x: clientX - left, y: clientY - top };
}
