import type { Bounds, Display } from './index';

/** A place in the middle of the primary display. Without such a display, the system places the window. */
export function centerOnPrimary(displays: Display[], width: number, height: number): Partial<Bounds> {
  const area = displays.find(({ isPrimary }) => isPrimary)?.bounds;
  if (!area) return { width, height };
  return { x: area.x + (area.width - width) / 2, y: area.y + (area.height - height) / 2, width, height };
}
