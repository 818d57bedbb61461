import {
  type ReactNode,
  type PointerEvent as ReactPointerEvent,
  type TouchEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { Point, Size } from '../../../common/geometry/shapes';
import { toContentPoint, type Viewport, ZOOM_STEP } from '../../../common/geometry/viewport';
import { toElementPoint } from '../../../kit/gestures/toElementPoint';
import { trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { useTouchGesture } from '../../../kit/gestures/useTouchGesture';
import {
  type CanvasTransform,
  findPinchCenter,
  getScrollBars,
  getVisibleArea,
  getWheelPan,
  panContent,
  placeContent,
  readWheelAmount,
  zoomContent,
} from './canvasTransform';
import './zoomPanCanvas.css';

interface ZoomPanCanvasProps {
  /** The size of the content without any zoom. Give other content another `key`, so that it is shown whole. */
  content: Size;
  onChange?(transform: CanvasTransform): void;
  /** Called for a click or tap beside everything that takes its own presses. */
  onGroundClick?(event: PointerEvent): void;
  children(scale: number): ReactNode;
}

const NO_SIZE: Size = { width: 0, height: 0 };

/**
 * A view of content that is larger than its place. Two fingers or Ctrl and the wheel zoom it; the wheel, a drag on the
 * ground and the scroll bars move it. At first all of it is shown.
 */
export function ZoomPanCanvas({ content, onChange, onGroundClick, children }: ZoomPanCanvasProps) {
  const element = useRef<HTMLDivElement>(null);
  const area = useRef<HTMLDivElement>(null);
  const stopDrag = useRef<() => void>(undefined);
  const [room, setRoom] = useState(NO_SIZE);
  const [left, setLeft] = useState<Viewport>();
  const transform = placeContent(content, room, left);
  // The newest place of the content. Several events may come before the next drawing, each based on the one before.
  const latest = useRef(transform);
  latest.current = transform;
  const visible = getVisibleArea(transform, room);
  const touch = useTouchGesture();
  const scaleAtTouch = useRef(1);

  useLayoutEffect(() => {
    const { current } = element;
    if (!current) return;
    const measure = () => setRoom({ width: current.clientWidth, height: current.clientHeight });
    const observer = new ResizeObserver(measure);
    observer.observe(current);
    measure();
    return () => observer.disconnect();
  }, []);
  useEffect(() => () => stopDrag.current?.(), []);

  function move(next: CanvasTransform): void {
    const { x, y, scale } = latest.current;
    if (next.x === x && next.y === y && next.scale === scale) return;
    latest.current = next;
    setLeft(next);
    onChange?.(next);
  }

  const pan = (by: Point) => move(panContent(latest.current, by, room));
  const zoom = (factor: number, centre: Point) => move(zoomContent(latest.current, factor, centre, room));

  const handleCanvasWheel = useEffectEvent((event: WheelEvent) => {
    // Otherwise the page behind would scroll, or the browser zoom all of it.
    event.preventDefault();
    if (!event.ctrlKey) return pan(getWheelPan(event));
    const centre = toContentPoint(latest.current, toElementPoint(area.current ?? document.body, event));
    zoom(readWheelAmount(event) < 0 ? 1 / ZOOM_STEP : ZOOM_STEP, centre);
  });
  useEffect(() => {
    const { current } = element;
    const onWheel = (event: WheelEvent) => handleCanvasWheel(event);
    current?.addEventListener('wheel', onWheel, { passive: false });
    return () => current?.removeEventListener('wheel', onWheel);
  }, []);

  function getPinchCenter({ touches: { 0: first, 1: second } }: TouchEvent): Point {
    const place = area.current?.getBoundingClientRect();
    return first && second
      ? findPinchCenter(latest.current, [first, second], place, visible)
      : toContentPoint(latest.current, { x: visible.width / 2, y: visible.height / 2 });
  }

  /** Follows a drag. The content follows the pointer; a thumb moves it the other way, by its share of the track. */
  function trackPan(press: PointerEvent, toStep: (by: Point) => Point, onClick?: (event: PointerEvent) => void): void {
    let last = press;
    stopDrag.current = trackPointerDrag(press, {
      onClick,
      endsWithSecondFinger: true,
      onMove(event) {
        pan(toStep({ x: event.clientX - last.clientX, y: event.clientY - last.clientY }));
        last = event;
      },
    });
  }

  const bars = getScrollBars(transform, room);
  const { w, h, scale } = transform;
  const contentPerTrack = {
    x: (w * scale) / (visible.width - bars.width),
    y: (h * scale) / (visible.height - bars.width),
  };
  function pressThumb(event: ReactPointerEvent, axis: 'x' | 'y'): void {
    event.stopPropagation();
    trackPan(event.nativeEvent, (by) => ({ x: 0, y: 0, [axis]: -by[axis] * contentPerTrack[axis] }));
  }

  return (
    <div
      ref={element}
      className="zoom-pan-canvas"
      onPointerDown={({ nativeEvent }) => {
        if (nativeEvent.isPrimary && nativeEvent.button <= 1) trackPan(nativeEvent, (by) => by, onGroundClick);
      }}
      onTouchStart={(event) =>
        touch.onTouchStart(event, () => {
          scaleAtTouch.current = latest.current.scale;
        })
      }
      onTouchMove={(event) =>
        touch.onTouchMove(event, ({ zoom: pinch }) => {
          if (event.touches.length !== 2) return;
          zoom((scaleAtTouch.current * pinch) / latest.current.scale, getPinchCenter(event));
        })
      }
      onTouchEnd={(event) => touch.onTouchEnd(event)}
      onTouchCancel={(event) => touch.onTouchCancel(event)}
    >
      {room.width > 0 && (
        <div ref={area} className="area" style={visible}>
          <div
            className="content"
            style={{ width: w, height: h, transform: `translate(${transform.x}px, ${transform.y}px) scale(${scale})` }}
          >
            {children(scale)}
          </div>
          {contentPerTrack.x > 1.001 && (
            <span
              className="thumb"
              style={{ left: bars.x, bottom: 0, width: bars.w, height: bars.width }}
              onPointerDown={(event) => pressThumb(event, 'x')}
            />
          )}
          {contentPerTrack.y > 1.001 && (
            <span
              className="thumb"
              style={{ top: bars.y, right: 0, width: bars.width, height: bars.h }}
              onPointerDown={(event) => pressThumb(event, 'y')}
            />
          )}
        </div>
      )}
    </div>
  );
}
