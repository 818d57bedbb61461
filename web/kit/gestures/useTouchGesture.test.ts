import { expect, test } from 'vitest';
import { TouchEventType, type TouchGestureState, trackTouchGestures } from './useTouchGesture';

/** Fingers on a line, given by their places on it. */
const at = (...places: number[]) => ({ touches: places.map((pageX) => ({ pageX, pageY: 0 })) });

function begin(...places: number[]) {
  const gesture = trackTouchGestures();
  const seen: string[] = [];
  const note = ({ eventType, scaleType, zoom }: TouchGestureState) =>
    seen.push(eventType === TouchEventType.DOUBLE_FINGER ? `${scaleType} ${zoom.toFixed(4)}` : eventType);
  gesture.onTouchStart(at(...places), note);
  return { gesture, note, take: () => seen.splice(0) };
}

test('a pinch is reported in steps against its beginning', () => {
  const { gesture, note, take } = begin(0, 200);
  take();
  const reports = [201, 208, 210, 204, 200].map((place) => {
    gesture.onTouchMove(at(0, place), note);
    return take();
  });
  expect(reports).toEqual([[], [], ['LARGE 1.0247'], [], ['SMALL 1.0000']]);

  gesture.onTouchEnd(at(0), note);
  gesture.onTouchMove(at(50), note);
  expect(take()).toEqual(['SMALL 1.0000']);
});

test('one finger is followed at every move, three never', () => {
  const { gesture, note, take } = begin(10);
  gesture.onTouchMove(at(11), note);
  gesture.onTouchCancel(at(), note);
  expect(take()).toEqual(['SINGLE_FINGER', 'SINGLE_FINGER', 'SINGLE_FINGER']);

  const three = begin(0, 10, 20);
  three.gesture.onTouchMove(at(0, 10, 30), three.note);
  three.gesture.onTouchMove(at(0), three.note);
  expect(three.take()).toEqual([]);
});

test('fingers that come down on one point pinch from where they part', () => {
  const { gesture, note, take } = begin(5, 5);
  take();
  for (const place of [5, 105, 405]) gesture.onTouchMove(at(5, place), note);
  expect(take()).toEqual(['LARGE 2.0000']);
});
