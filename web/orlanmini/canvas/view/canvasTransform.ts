import { clamp } from '../../../common/clamp';
import type { Point, Size } from '../../../common/geometry/shapes';
import { MAX_SCALE, toContentPoint, type Viewport, zoomViewport } from '../../../common/geometry/viewport';

/**
 * How the content lies in the visible area. Its corner never comes into the area, so `x` and `y` are 0 or negative.
 * `w` and `h` are the size of the content without the scale.
 */
export interface CanvasTransform extends Viewport {
  w: number;
  h: number;
}

/** The places of the thumbs on their tracks, with the lengths of the thumbs and the width of the bars. */
export interface ScrollBars extends Point {
  w: number;
  h: number;
  width: number;
}

export type Wheel = Pick<WheelEvent, 'detail'> &
  Partial<Pick<WheelEvent, 'deltaX' | 'deltaY'>> & {
    /** How far the wheel was turned. It is positive when it turns away from the operator. */
    wheelDelta?: number;
  };

const BAR_PX = 8;
/** How far one turn of the wheel pans, however fast it is. */
export const WHEEL_PAN_PX = 10;

/** The tracks of the scroll bars, beside which the content lies. */
const getTracks = (visible: Size): Size => ({ width: visible.width - BAR_PX, height: visible.height - BAR_PX });

/** Gives the scale that shows all of the content, which is the smallest one. */
function getLeastScale({ width, height }: Size, room: Size): number {
  const tracks = getTracks(room);
  return Math.min(MAX_SCALE, Math.max(tracks.width, 1) / width, Math.max(tracks.height, 1) / height);
}

/** Gives the area that the content fills. It is smaller than the room when the content is, and stands in the middle. */
export const getVisibleArea = ({ w, h, scale }: CanvasTransform, room: Size): Size => ({
  width: Math.min(room.width, w * scale + BAR_PX),
  height: Math.min(room.height, h * scale + BAR_PX),
});

/** Shows the content as the operator has left it, as far as the room allows. Untouched content is shown whole. */
export function placeContent(content: Size, room: Size, left?: Viewport): CanvasTransform {
  const least = getLeastScale(content, room);
  const { x, y, scale } = left ?? { x: 0, y: 0, scale: least };
  const size = { w: content.width, h: content.height };
  return keepInView({ x, y, scale: clamp(scale, least, MAX_SCALE), ...size }, room);
}

function keepInView(transform: CanvasTransform, room: Size): CanvasTransform {
  const { w, h, scale } = transform;
  const tracks = getTracks(getVisibleArea(transform, room));
  return {
    ...transform,
    x: clamp(transform.x, Math.min(tracks.width - w * scale, 0), 0),
    y: clamp(transform.y, Math.min(tracks.height - h * scale, 0), 0),
  };
}

export const panContent = (transform: CanvasTransform, by: Point, room: Size): CanvasTransform =>
  keepInView({ ...transform, x: transform.x + by.x, y: transform.y + by.y }, room);

/** Zooms about a point of the content. */
export function zoomContent(transform: CanvasTransform, factor: number, centre: Point, room: Size): CanvasTransform {
  const { x, y, w, h, scale } = transform;
  const about = { x: x + centre.x * scale, y: y + centre.y * scale };
  const scales = { min: getLeastScale({ width: w, height: h }, room), max: MAX_SCALE };
  return keepInView({ w, h, ...zoomViewport(transform, factor, about, scales) }, room);
}

export function getScrollBars(transform: CanvasTransform, room: Size): ScrollBars {
  const { x, y, w, h, scale } = transform;
  const tracks = getTracks(getVisibleArea(transform, room));
  const across = tracks.width / (w * scale);
  const down = tracks.height / (h * scale);
  return { x: -x * across, y: -y * down, w: tracks.width * across, h: tracks.height * down, width: BAR_PX };
}

/** How far the wheel was turned. It is negative towards the operator. Old browsers count the other way round. */
export const readWheelAmount = ({ wheelDelta, detail }: Wheel): number => wheelDelta ?? -detail;

/** Gives the step by which a turn of the wheel pans. A wheel that reports no direction pans up and down. */
export function getWheelPan(wheel: Wheel): Point {
  const { deltaX, deltaY } = wheel;
  if (deltaX === undefined || deltaY === undefined) {
    return { x: 0, y: readWheelAmount(wheel) < 0 ? -WHEEL_PAN_PX : WHEEL_PAN_PX };
  }
  const toStep = (delta: number) => (delta > 0 ? -WHEEL_PAN_PX : WHEEL_PAN_PX);
  return Math.abs(deltaX) > Math.abs(deltaY) ? { x: toStep(deltaX), y: 0 } : { x: 0, y: toStep(deltaY) };
}

type Finger = Pick<Touch, 'clientX' | 'clientY'>;

/**
 * Gives the point of the content between two fingers. Fingers that report no place there zoom about the middle of the
 * visible area.
 */
export function findPinchCenter(
  transform: CanvasTransform,
  [first, second]: readonly [Finger, Finger],
  area: Pick<DOMRect, 'left' | 'top'> | undefined,
  visible: Size,
): Point {
  const u = Math.abs(Math.round((first.clientX + second.clientX) / 2));
  const v = Math.abs(Math.round((first.clientY + second.clientY) / 2));
  const isKnown = u !== 0 && v !== 0 && area;
  const local = isKnown ? { x: u - area.left, y: v - area.top } : { x: visible.width / 2, y: visible.height / 2 };
  return toContentPoint(transform, local);
}
