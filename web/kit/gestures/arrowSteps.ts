import type { Point } from '../../common/geometry/shapes';

const LARGE_STEP = 10;

/** Where each arrow key leads. */
export const ARROW_STEPS: Readonly<Record<string, Point | undefined>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** How far an arrow key moves a thing: by one, or by ten with Shift. Nothing for any other key. */
export function readArrowStep({ key, shiftKey }: Pick<KeyboardEvent, 'key' | 'shiftKey'>): Point | undefined {
  const step = ARROW_STEPS[key];
  const length = shiftKey ? LARGE_STEP : 1;
  return step && { x: step.x * length, y: step.y * length };
}
