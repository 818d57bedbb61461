import { getBoundingRect, isRectContained, isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { CanvasInfo } from '../../foundation/types/topology';
import { fitWindowIntoScreen } from '../geometry/layerWindow';

/** What the rules for placing layers know of a screen. All rectangles are in the coordinates of layer windows. */
export interface PlacementScreen {
  window: Rectangle;
  isLed: boolean;
  /** The visible parts of the outputs. */
  outputs: readonly Rectangle[];
  canvases: readonly Rectangle[];
  cabinets: readonly Rectangle[];
  subScreens: readonly Rectangle[];
}

export const listCabinetRects = (canvases: readonly Pick<CanvasInfo, 'canvasPosition' | 'topologyList'>[]) =>
  canvases.flatMap(({ canvasPosition: origin, topologyList }) =>
    (topologyList ?? []).map(({ cabinetPosition: { x, y }, cabinetSize }) => ({
      x: origin.x + x,
      y: origin.y + y,
      ...cabinetSize,
    })),
  );

/** Gives the rectangle around all areas on which the window lies. Gives nothing when the window lies on none. */
export function getCoveredBounds(window: Rectangle, areas: readonly Rectangle[]): Rectangle | undefined {
  const covered = areas.filter((area) => isRectIntersecting(window, area));
  return covered.length > 0 ? getBoundingRect(covered) : undefined;
}

/** Moves a window back into its screen, for a layer that may not leave it. */
export function keepOnScreen(window: Rectangle, screen: Rectangle): Rectangle {
  if (isRectContained(window, screen)) return window;
  return fitWindowIntoScreen(screen, { ...window, x: Math.max(window.x, screen.x), y: Math.max(window.y, screen.y) });
}
