import { type RefObject, useLayoutEffect, useState } from 'react';
import { isRectContained } from '../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { fitViewport, toViewRect, type Viewport, zoomViewport } from '../../../common/geometry/viewport';
import { toElementPoint } from '../../../kit/gestures/toElementPoint';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';

const ROOM_FOR_ONE_OUTPUT = { x: 0, y: 0, width: CANVAS_LIMITS.defaultW, height: CANVAS_LIMITS.defaultH };
/** The free room on each side, as a share of the content. The next connector has to be dropped somewhere. */
const SPARE_SHARE = 0.08;

export type ViewportControl = ReturnType<typeof useViewport>;

/**
 * Zoom and pan of one view. Until the operator has set them, the view keeps all content in sight. It does not move for
 * a change that stays in sight, or the outputs would slip away under the pointer.
 */
export function useViewport(surface: RefObject<HTMLElement | null>, content: Rectangle) {
  const [size, setSize] = useState<Size>();
  // The content to which the view was fitted. It is undefined while a new fit is due, which is made to the content of
  // the next drawing, since that may bring a change.
  const [fitted, setFitted] = useState<Rectangle>();
  const [chosen, setViewport] = useState<Viewport>();
  const view = { x: 0, y: 0, width: 0, height: 0, ...size };
  const viewport = chosen ?? fitViewport(withSpareRoom(fitted ?? content), view);

  const isFitDue = !fitted;
  const isInSight = isRectContained(toViewRect(viewport, content), view);
  const { x, y, width, height } = content;
  useLayoutEffect(() => {
    if (isFitDue || !isInSight) setFitted({ x, y, width, height });
  }, [isFitDue, isInSight, x, y, width, height]);

  const change = (toNext: (now: Viewport) => Viewport) => setViewport((now) => toNext(now ?? viewport));
  const zoom = (factor: number, about: Point) => change((now) => zoomViewport(now, factor, about));

  useLayoutEffect(() => {
    const element = surface.current;
    if (!element) return;
    const measure = () => setSize({ width: element.clientWidth, height: element.clientHeight });
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [surface]);

  return {
    viewport,
    view,
    /** Turns a place on the page into one in the view. */
    toViewPoint: ({ x, y }: Point) =>
      surface.current ? toElementPoint(surface.current, { clientX: x, clientY: y }) : { x, y },
    zoom,
    pan: (by: Point) => change((now) => ({ ...now, x: now.x + by.x, y: now.y + by.y })),
    zoomAboutMiddle: (factor: number) => zoom(factor, { x: view.width / 2, y: view.height / 2 }),
    fitTo: (rect: Rectangle) => setViewport(fitViewport(rect, view)),
    fitAll(): void {
      setFitted(undefined);
      setViewport(undefined);
    },
  };
}

function withSpareRoom(content: Rectangle): Rectangle {
  const { x, y, width, height } = content.width > 0 && content.height > 0 ? content : ROOM_FOR_ONE_OUTPUT;
  const spare = Math.max(width, height) * SPARE_SHARE;
  return { x: x - spare, y: y - spare, width: width + 2 * spare, height: height + 2 * spare };
}
