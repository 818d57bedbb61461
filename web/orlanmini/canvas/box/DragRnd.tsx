import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type PointerEvent as ReactPointerEvent,
  useEffect,
  useRef,
  useState,
} from 'react';
import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { toElementPoint } from '../../../kit/gestures/toElementPoint';
import { type DragHandlers, getDragThreshold, trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { LAYER_WINDOW_BOUNDS } from '../../../veskos/foundation/tables/canvasLimits';
import type { DragLineHooks } from '../guides/DragLine';
import {
  type Bounds,
  getLargestSize,
  type Length,
  limitPosition,
  type PositionLimits,
  type ResizeDirection,
  resizeBox,
} from './boxLimits';
import './dragRnd.css';

export interface DragData extends Point {
  /** Where the pointer is on the canvas. */
  lastX: number;
  lastY: number;
  /** How far the pointer has come since the last report. */
  deltaX: number;
  deltaY: number;
  node: HTMLElement;
}

type OnDrag = (event: PointerEvent, data: DragData) => void;
type OnResize = (event: PointerEvent, direction: ResizeDirection, element: HTMLElement, box: Rectangle) => void;

export interface DragRndProps extends DragLineHooks {
  /** The place of the box unless the hand holds it, in pixels of the canvas, like all sizes here. */
  position: Partial<Point>;
  size: Size;
  maxWidth?: Length;
  maxHeight?: Length;
  /** The zoom of the canvas. */
  scale?: number;
  bounds?: Bounds;
  dragAxis?: 'x' | 'y' | 'both';
  limitValue?: PositionLimits;
  /** Whether the box keeps its shape when it is resized, or the ratio of width to height that it keeps. */
  lockAspectRatio?: boolean | number;
  /** Whether the box is selected, and so has handles. */
  isSelected?: boolean;
  /** Whether the position is driven from outside, also while the box is selected and dragged. */
  isOutControl?: boolean;
  /** Whether the box can be selected, but neither moved nor resized. To lock it ends a gesture without a result. */
  isLocked?: boolean;
  /** Whether the box can be moved, but has no handles. */
  isFixedSize?: boolean;
  /** Whether steps by the keyboard show guides. `onKeyDown` then gives the new position. */
  isShowThreshold?: boolean;
  onKeyDown?(event: KeyboardEvent): { clacX: number; clacY: number } | undefined;
  onDragStart?: OnDrag;
  /** Called while the box is dragged. Without it the box cannot be. */
  onDrag?: OnDrag;
  /** Called at the end of a drag. The owner has to draw the box at the new place at once, or it goes back. */
  onDragStop?: OnDrag;
  onResizeStart?(event: PointerEvent, direction: ResizeDirection, element: HTMLElement): void;
  onResize?: OnResize;
  onResizeStop?: OnResize;
  /** Called when a gesture has ended without a result, and the box is back at its place. */
  onCancel?(): void;
  /** Called for a click, but not after a drag or resize. */
  onClick?(event: MouseEvent): void;
  /** The place of the box among the targets for sources. It marks the box as one of these. */
  idx?: number;
  className?: string;
  title?: string;
  label?: string;
  children?: ReactNode;
}

/** How far the pointer goes on the display before the box follows it. */
const DEAD_ZONE_PX = 3;

/** Whether a pointer has moved so far from its press that it means to drag. A finger needs more than a mouse. */
const hasLeft = (press: PointerEvent, now: Pick<PointerEvent, 'clientX' | 'clientY'>) =>
  Math.hypot(now.clientX - press.clientX, now.clientY - press.clientY) >=
  (press.pointerType === 'touch' ? getDragThreshold(press) : DEAD_ZONE_PX);
const LEAST_SIZE: Size = { width: LAYER_WINDOW_BOUNDS.minw, height: LAYER_WINDOW_BOUNDS.minh };
const ORIGIN: Point = { x: 0, y: 0 };

const DIRECTIONS: readonly ResizeDirection[] = [
  ...(['top', 'right', 'bottom', 'left'] as const),
  ...(['topRight', 'bottomRight', 'bottomLeft', 'topLeft'] as const),
];

const roundPoint = ({ x, y }: Point): Point => ({ x: Math.round(x), y: Math.round(y) });
const subtract = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y });

/** What the hand holds. The box shows this instead of its properties. */
interface Held extends Point, Partial<Size> {
  /** The position that the properties had when the hand took hold. */
  given: Partial<Point>;
}

/** The box as it is drawn. A new position counts, but not while the hand resizes the box or drags the selected one. */
function getShownBox({ position, size, isSelected, isOutControl }: DragRndProps, held: Held | undefined): Rectangle {
  const isOwn = held?.width !== undefined || (isSelected && !isOutControl);
  const isUnchanged = held?.given.x === position.x && held?.given.y === position.y;
  const { x = 0, y = 0, width, height }: Partial<Rectangle> = held && (isOwn || isUnchanged) ? held : position;
  return { x, y, width: width ?? size.width, height: height ?? size.height };
}

/** A box on the canvas that can be dragged, resized by its handles and moved by keys. Its container lets it snap. */
export function DragRnd(props: DragRndProps) {
  const {
    scale = 1,
    isSelected = false,
    isLocked = false,
    isFixedSize = false,
    idx,
    className = '',
    title,
    label,
    children,
  } = props;
  const element = useRef<HTMLDivElement>(null);
  const latest = useRef(props);
  latest.current = props;
  const stop = useRef<() => void>(undefined);
  const wasMoved = useRef(false);
  const pressedAt = useRef(ORIGIN);
  const [held, setHeld] = useState<Held>();
  const shown = getShownBox(props, held);

  useEffect(() => {
    const { dragAxis = 'both', onStopCustom } = latest.current;
    if (dragAxis === 'both') onStopCustom?.();
    return () => stop.current?.();
  }, []);
  useEffect(() => {
    if (isLocked) stop.current?.();
  }, [isLocked]);

  function locate(event: PointerEvent, node: HTMLElement): Point {
    const { x, y } = toElementPoint(node.parentElement ?? node, event);
    const zoom = latest.current.scale ?? 1;
    return { x: x / zoom, y: y / zoom };
  }

  /** Follows a press from its beginning, so that the owner hears of every gesture that ends. */
  function track(press: PointerEvent, handlers: Required<Pick<DragHandlers, 'onMove' | 'onDrop'>>): void {
    const { onMove, onDrop } = handlers;
    stop.current = trackPointerDrag(
      press,
      {
        onMove,
        endsWithSecondFinger: true,
        onDrop(event) {
          onDrop(event);
          setHeld(undefined);
        },
        onCancel() {
          setHeld(undefined);
          latest.current.onStopCustom?.();
          latest.current.onCancel?.();
        },
      },
      0,
    );
  }

  function drag(press: PointerEvent, node: HTMLElement): void {
    const { dragAxis = 'both', onStartCustom, onDragStart } = props;
    /** Read at the first movement, because the press can select other boxes that move along. */
    let limit: ReturnType<typeof limitPosition> | undefined;
    const keepAxis = (moved: Point, still: Point): Point => ({
      x: dragAxis === 'y' ? still.x : moved.x,
      y: dragAxis === 'x' ? still.y : moved.y,
    });
    let last = locate(press, node);
    const grab = subtract(last, shown);
    let isCommitted = false;
    let moved: Held | undefined;

    function report(tell: OnDrag | undefined, event: PointerEvent, { x, y }: Point, by: Point): void {
      tell?.(event, { x, y, lastX: last.x, lastY: last.y, deltaX: by.x, deltaY: by.y, node });
    }
    function follow(event: PointerEvent): Point {
      const before = last;
      last = locate(event, node);
      return keepAxis(subtract(last, before), ORIGIN);
    }

    wasMoved.current = false;
    onStartCustom?.();
    report(onDragStart, press, shown, ORIGIN);
    track(press, {
      onMove(event) {
        const { onDrag, onDragCustom, position, bounds, limitValue } = latest.current;
        const by = follow(event);
        if (!onDrag) return;
        isCommitted ||= hasLeft(press, event);
        wasMoved.current = isCommitted;
        if (!isCommitted) return report(onDrag, event, shown, ORIGIN);
        limit ??= limitPosition({ ...shown, element: node, scale }, bounds, limitValue);
        const wanted = roundPoint(limit(keepAxis(subtract(last, grab), shown)));
        // The place is limited again, because what it has snapped to may lie beyond a limit.
        const snapped = limit(onDragCustom?.(wanted.x, wanted.y) ?? wanted);
        moved = { ...roundPoint(keepAxis(snapped, shown)), given: position };
        setHeld(moved);
        report(onDrag, event, moved, by);
      },
      onDrop(event) {
        const by = follow(event);
        const end = isCommitted ? getShownBox(latest.current, moved) : shown;
        if (dragAxis === 'both') latest.current.onStopCustom?.();
        report(latest.current.onDragStop, event, keepAxis(end, shown), by);
      },
    });
  }

  function resize(press: PointerEvent, node: HTMLElement, direction: ResizeDirection): void {
    const { bounds, lockAspectRatio, onResizeStart } = props;
    const largest = getLargestSize({ ...shown, element: node, scale }, direction, bounds, props);
    const from = locate(press, node);
    let box = shown;
    let isCommitted = press.pointerType !== 'touch';
    wasMoved.current = true;
    onResizeStart?.(press, direction, node);
    track(press, {
      onMove(event) {
        isCommitted ||= hasLeft(press, event);
        if (!isCommitted) return;
        const by = subtract(locate(event, node), from);
        box = resizeBox(shown, by, { direction, least: LEAST_SIZE, largest, lockAspectRatio });
        setHeld({ ...box, given: latest.current.position });
        latest.current.onResize?.(event, direction, node, box);
      },
      onDrop: (event) => latest.current.onResizeStop?.(event, direction, node, box),
    });
  }

  function press(event: ReactPointerEvent, direction?: ResizeDirection): void {
    // The canvas takes the presses of all other buttons.
    if (event.button !== 0) return;
    wasMoved.current = false;
    pressedAt.current = { x: event.clientX, y: event.clientY };
    // A press on a box that cannot move, such as a background, goes on to the canvas and moves that.
    if (isLocked) return;
    event.stopPropagation();
    const node = element.current;
    if (!node || !event.isPrimary) return;
    if (direction) resize(event.nativeEvent, node, direction);
    else drag(event.nativeEvent, node);
  }

  function step(event: KeyboardEvent): void {
    const { isShowThreshold, onKeyDown, onStartCustom, onDragCustom } = props;
    if (isShowThreshold) onStartCustom?.();
    const next = onKeyDown?.(event);
    if (isShowThreshold && next) onDragCustom?.(next.clacX, next.clacY);
  }

  function click(event: MouseEvent): void {
    const { x, y } = pressedAt.current;
    const hasPanned = isLocked && Math.hypot(event.clientX - x, event.clientY - y) >= DEAD_ZONE_PX;
    if (!wasMoved.current && !hasPanned) props.onClick?.(event);
  }

  const endSteps = () => props.isShowThreshold && props.onStopCustom?.();

  return (
    // biome-ignore lint/a11y/useSemanticElements: a button may not hold the picture of a source
    <div
      ref={element}
      className={`drag-rnd ${className}`}
      role="button"
      tabIndex={0}
      aria-label={label}
      aria-pressed={isSelected}
      aria-disabled={isLocked}
      data-idx={idx}
      title={title}
      style={{ left: shown.x, top: shown.y, width: shown.width, height: shown.height }}
      onPointerDown={(event) => press(event)}
      onClick={click}
      onKeyDown={step}
      onKeyUp={endSteps}
      onBlur={endSteps}
    >
      {children}
      {isSelected &&
        !isLocked &&
        !isFixedSize &&
        DIRECTIONS.map((direction) => (
          <span key={direction} data-handle={direction} onPointerDown={(event) => press(event, direction)} />
        ))}
    </div>
  );
}
