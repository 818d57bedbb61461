import { useState } from 'react';

/** The least change of the pinch that is reported. */
export const PINCH_STEP_MIN = 0.02;

export enum TouchEventType {
  DEFAULT = 'DEFAULT',
  SINGLE_FINGER = 'SINGLE_FINGER',
  DOUBLE_FINGER = 'DOUBLE_FINGER',
}

export enum TouchScaleType {
  SMALL = 'SMALL',
  LARGE = 'LARGE',
}

export interface TouchGestureState {
  /** Whether a gesture of one or two fingers is under way. */
  moveable: boolean;
  eventType: TouchEventType;
  /** How far the two fingers were apart at first, in pixels of the page. */
  touchZoomDistanceStart: number;
  touchZoomDistanceEnd: number;
  /** The pinch that was reported last, against the beginning of the gesture. It is 0 until one has been measured. */
  zoom: number;
  scaleType: TouchScaleType;
}

interface Touches {
  touches: ArrayLike<Pick<Touch, 'pageX' | 'pageY'>>;
}

/** Receives the record of the gesture, which goes on changing. */
type OnGesture = (state: TouchGestureState) => void;

export interface TouchGestureHandlers {
  onTouchStart(event: Touches, callback?: OnGesture): void;
  onTouchMove(event: Touches, callback?: OnGesture): void;
  onTouchEnd(event: Touches, callback?: OnGesture): void;
  onTouchCancel(event: Touches, callback?: OnGesture): void;
}

const DEFAULT_STATE: TouchGestureState = {
  moveable: false,
  eventType: TouchEventType.DEFAULT,
  touchZoomDistanceStart: 0,
  touchZoomDistanceEnd: 0,
  zoom: 0,
  scaleType: TouchScaleType.LARGE,
};

/** Tells a drag of one finger from a pinch of two, and reports the pinch in steps large enough to act on. */
export function useTouchGesture(): TouchGestureHandlers {
  const [handlers] = useState(trackTouchGestures);
  return handlers;
}

export function trackTouchGestures(): TouchGestureHandlers {
  let state = { ...DEFAULT_STATE };

  /** Ends the gesture when any finger is lifted. The one that stays begins no other. */
  function end(_: Touches, callback?: OnGesture): void {
    const last = state;
    state = { ...DEFAULT_STATE };
    callback?.(last);
  }

  return {
    onTouchStart({ touches }, callback) {
      const isPinch = touches.length === 2;
      if (!isPinch && touches.length !== 1) {
        state.eventType = TouchEventType.DEFAULT;
        return;
      }
      state.moveable = true;
      state.eventType = isPinch ? TouchEventType.DOUBLE_FINGER : TouchEventType.SINGLE_FINGER;
      if (isPinch) state.touchZoomDistanceStart = measureDistance(touches);
      callback?.(state);
    },

    onTouchMove({ touches }, callback) {
      if (!state.moveable) return;
      if (touches.length === 1) callback?.(state);
      if (touches.length === 2 && takePinch(state, measureDistance(touches))) callback?.(state);
    },

    onTouchEnd: end,
    onTouchCancel: end,
  };
}

/** Notes a pinch, and tells whether to report it. Smaller steps add up. */
function takePinch(state: TouchGestureState, distance: number): boolean {
  state.touchZoomDistanceEnd = distance;
  // Two fingers on one point have no distance to compare with.
  if (distance === 0) return false;
  state.touchZoomDistanceStart ||= distance;

  const { zoom } = state;
  const next = Math.sqrt(distance / state.touchZoomDistanceStart);
  if (zoom !== 0 && Math.abs(next - zoom) < PINCH_STEP_MIN) return false;
  state.zoom = next;
  if (zoom === 0) return false;
  state.scaleType = next < zoom ? TouchScaleType.SMALL : TouchScaleType.LARGE;
  return true;
}

function measureDistance({ 0: first, 1: second }: Touches['touches']): number {
  return first && second ? Math.hypot(first.pageX - second.pageX, first.pageY - second.pageY) : 0;
}
