import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { isRectContained } from '../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { fitViewport, toViewRect, type Viewport, ZOOM_STEP, zoomViewport } from '../../../common/geometry/viewport';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';

const ROOM_FOR_ONE_OUTPUT = { x: 0, y: 0, width: CANVAS_LIMITS.defaultW, height: CANVAS_LIMITS.defaultH };
/** Of the content, on each side: the next connector has to be dropped somewhere. */
const SPARE_SHARE = 0.08;
const WHEEL_NOTCH_PX = 100;

export type ViewportControl = ReturnType<typeof useViewport>;

/**
 * Zoom and pan of one view. Until the operator has set them, the view keeps all content in sight. It does not move for
 * a change that stays in sight, or the outputs would slip away under the pointer.
 */
export function useViewport(surface: RefObject<HTMLElement | null>, content: Rectangle) {
  const [size, setSize] = useState<Size>();
  // Nothing while a new fit is due. It is then made to the content of the next drawing, which may bring a change.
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

  /** From the page to the view. */
  function toViewPoint(client: Point): Point {
    const corner = surface.current?.getBoundingClientRect() ?? view;
    return { x: client.x - corner.x, y: client.y - corner.y };
  }

  const zoom = (factor: number, about: Point) => setViewport((now) => zoomViewport(now ?? viewport, factor, about));

  const onWheel = useEffectEvent((event: WheelEvent) => {
    // With Ctrl the browser would zoom the whole page.
    event.preventDefault();
    // Buttons are held during a drag, which counts on its zoom.
    if (event.buttons) return;
    zoom(ZOOM_STEP ** (-event.deltaY / WHEEL_NOTCH_PX), toViewPoint({ x: event.clientX, y: event.clientY }));
  });

  useLayoutEffect(() => {
    const element = surface.current;
    if (!element) return;
    const measure = () => setSize({ width: element.clientWidth, height: element.clientHeight });
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [surface]);

  useEffect(() => {
    const element = surface.current;
    element?.addEventListener('wheel', onWheel, { passive: false });
    return () => element?.removeEventListener('wheel', onWheel);
  }, [surface]);

  return {
    viewport,
    view,
    setViewport,
    toViewPoint,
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
