import { getBoundingRect, isRectContained, isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { CanvasInfo } from '../../foundation/types/topology';
import { fitWindowIntoScreen } from '../geometry/layerWindow';

/** What the rules of placement know of a screen. All of it is in the coordinates of a layer's window. */
export interface PlacementScreen {
  window: Rectangle;
  isLed: boolean;
  /** Their visible parts. */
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

/** The rectangle around those areas on which the window lies. Nothing when it lies on none. */
export function getCoveredBounds(window: Rectangle, areas: readonly Rectangle[]): Rectangle | undefined {
  const covered = areas.filter((area) => isRectIntersecting(window, area));
  return covered.length > 0 ? getBoundingRect(covered) : undefined;
}

/** For a layer that may not leave its screen. */
export function keepOnScreen(window: Rectangle, screen: Rectangle): Rectangle {
  if (isRectContained(window, screen)) return window;
  return fitWindowIntoScreen(screen, { ...window, x: Math.max(window.x, screen.x), y: Math.max(window.y, screen.y) });
}
