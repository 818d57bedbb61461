import { Children, type CSSProperties, cloneElement, isValidElement, type ReactNode, useRef, useState } from 'react';
import type { Point, Size } from '../../../common/geometry/shapes';
import {
  type AlignmentLines,
  type AlignmentRules,
  calcAndDrawLines,
  checkDragOut,
  type DistanceLine,
  type GuideLine,
  getCompactDistance,
  isDisabled,
  type MeasuredChild,
} from './alignChild';
import './dragLine.css';

/** What the container gives to each child that is a component. The child calls them while it is moved. */
export interface DragLineHooks {
  /** Called at the start of a drag, and before a step by the keyboard. */
  onStartCustom?(): void;
  /** Gives the place to take instead of the wanted one. */
  onDragCustom?(x: number, y: number): Point;
  onStopCustom?(): void;
}

interface DragLineProps extends Omit<AlignmentRules, 'limit'> {
  children: ReactNode;
  style?: CSSProperties;
  /** The style of the guides. It can colour them, but not move them. */
  lineStyle?: CSSProperties;
  /** The zoom of the canvas around the container. Lines and labels keep their size on the display. */
  scale?: number;
  /** Whether the dragged child stays inside the container. */
  limit?: boolean;
}

const NO_LINES: AlignmentLines = { vLines: [], hLines: [], vCenterLine: [], hCenterLine: [] };

/** Holds movable boxes. While one is moved, it snaps to the others, and lines show to what and how far others are. */
export function DragLine({ children, style, lineStyle, scale = 1, limit, ...rules }: DragLineProps) {
  const container = useRef<HTMLDivElement>(null);
  const measured = useRef<readonly MeasuredChild[]>([]);
  /** The keys of the measured boxes. Others may come or go during a drag, which moves the boxes in their list. */
  const measuredKeys = useRef<readonly unknown[]>([]);
  const [lines, setLines] = useState(NO_LINES);
  const boxes = Children.toArray(children);
  const reset = () => setLines(NO_LINES);

  function initialize(): void {
    const elements = [...(container.current?.children ?? [])];
    measuredKeys.current = boxes.map(keyOf);
    measured.current = boxes.flatMap((box, i) => {
      const element = elements[i];
      return element instanceof HTMLElement ? [measureChild(box, element, i)] : [];
    });
  }

  function calc(key: unknown, wanted: Point): Point {
    const child = measured.current[measuredKeys.current.indexOf(key)];
    if (!child) return wanted;
    const room = limit && container.current ? getInnerSize(container.current) : undefined;
    const others = measured.current.filter((other) => other !== child && !isDisabled(other));
    const moved = { x: wanted.x, y: wanted.y, width: child.width, height: child.height };
    if (room) {
      const { limitX, limitY } = checkDragOut(moved, room);
      Object.assign(moved, { x: limitX, y: limitY });
    }
    if (others.length === 0) return { x: moved.x, y: moved.y };
    const { x, y, ...found } = calcAndDrawLines(moved, others, { ...rules, limit: room });
    setLines((before) => ({ ...before, ...found }));
    return { x, y };
  }

  const toHooks = (key: unknown): DragLineHooks => ({
    onStartCustom: initialize,
    onDragCustom: (x, y) => calc(key, { x, y }),
    onStopCustom: reset,
  });

  const { vLines, hLines, vCenterLine, hCenterLine } = lines;
  const isLabelled = rules.isCompact && rules.isShowDistance;
  const compact = (guides: readonly GuideLine[], axis: 'x' | 'y') =>
    isLabelled ? getCompactDistance(guides, measured.current, axis) : undefined;
  const pixel: CSSProperties & { '--pixel': string } = { '--pixel': `${1 / scale}px` };
  return (
    <div
      ref={container}
      id={rules.isCompact ? 'drag-line-virtual' : undefined}
      className="drag-line"
      data-compact={rules.isCompact}
      style={{ ...pixel, ...style }}
    >
      {boxes.map((box) =>
        isValidElement(box) && typeof box.type !== 'string' ? cloneElement(box, toHooks(keyOf(box))) : box,
      )}
      <Guides lines={vLines} name="v-line" style={lineStyle} />
      <Distances lines={vCenterLine} compact={compact(vLines, 'x')} isVertical />
      <Guides lines={hLines} name="h-line" style={lineStyle} />
      <Distances lines={hCenterLine} compact={compact(hLines, 'y')} />
    </div>
  );
}

const keyOf = (box: ReactNode) => (isValidElement(box) ? box.key : undefined);

const getInnerSize = ({ clientWidth, clientHeight }: Element): Size => ({ width: clientWidth, height: clientHeight });

/** Measures a child. A component has its place in the style of its element, and a plain element that of its owner. */
function measureChild(box: ReactNode, element: HTMLElement, i: number): MeasuredChild {
  const isPlain = isValidElement<{ style?: CSSProperties }>(box) && typeof box.type === 'string';
  const { left, top } = isPlain ? (box.props.style ?? {}) : element.style;
  const toPixels = (length: unknown) => Number.parseFloat(String(length)) || 0;
  return { i, element, x: toPixels(left), y: toPixels(top), ...getInnerSize(element) };
}

function Guides({ lines, name, style }: { lines: readonly GuideLine[]; name: string; style?: CSSProperties }) {
  const isVertical = name === 'v-line';
  return lines.map(({ i, value, start, maxDistance }) => (
    <span
      key={`${i} ${value}`}
      className={name}
      style={{
        ...style,
        position: 'absolute',
        zIndex: undefined,
        ...(isVertical
          ? { left: value, top: start, height: maxDistance }
          : { left: start, top: value, width: maxDistance }),
      }}
    />
  ));
}

interface DistancesProps {
  lines: readonly DistanceLine[];
  compact?: Omit<DistanceLine, 'dire'>;
  isVertical?: boolean;
}

function Distances({ lines, compact, isVertical = false }: DistancesProps) {
  return [...lines, ...(compact ? [{ dire: 'compact', ...compact }] : [])].map(
    ({ dire, value, startDistance, minDistance }) =>
      minDistance !== 0 && (
        <span
          key={dire}
          className="center-line"
          data-vertical={isVertical}
          style={
            isVertical
              ? { left: value, top: startDistance, height: minDistance }
              : { left: startDistance, top: value, width: minDistance }
          }
        >
          <span>{minDistance}</span>
        </span>
      ),
  );
}
