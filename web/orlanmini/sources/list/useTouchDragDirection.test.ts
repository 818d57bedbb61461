// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { useTouchDragDirection } from './useTouchDragDirection';

function openList(options?: { degreeValue?: number }) {
  const container = document.createElement('div');
  document.body.append(container);
  const { result, unmount } = renderHook(() => useTouchDragDirection(container, options));
  onTestFinished(() => {
    unmount();
    container.remove();
  });
  function touch(type: string, places: [x: number, y: number][], timeStamp = 100, on = container): boolean {
    const event = new Event(type, { cancelable: true });
    Object.defineProperty(event, 'timeStamp', { value: timeStamp });
    const touches = places.map(([clientX, clientY]) => ({ clientX, clientY }));
    return !on.dispatchEvent(Object.assign(event, { touches }));
  }
  return { container, touch, tracker: result.current, isPulled: () => result.current.touchDraggingRef.current };
}

test.each<[what: string, x: number, y: number, afterMs: number, isPulled: boolean]>([
  ['30 degrees down', 87, 50, 100, true],
  ['to the left', -50, 5, 299, true],
  ['nowhere', 0, 0, 10, true],
  ['10 degrees off the vertical', 17, 98, 100, false],
  ['sideways after a rest', 50, 0, 300, false],
])('a finger that moves %s pulls a source or scrolls', (_, x, y, afterMs, expected) => {
  const { touch, isPulled } = openList();
  touch('touchstart', [[200, 200]], 1000);
  const isKeptFromScrolling = touch('touchmove', [[200 + x, 200 + y]], 1000 + afterMs);
  expect([isPulled(), isKeptFromScrolling]).toEqual([expected, expected]);
  // The direction does not change until the finger is lifted.
  touch('touchmove', [[200 + y, 200 + x]], 1000 + afterMs + 1);
  expect(isPulled()).toBe(expected);
  touch('touchend', []);
  expect(isPulled()).toBe(false);
});

test('the list stands still under a finger that pulls, until a second one comes', () => {
  const { container, touch, isPulled } = openList();
  container.scrollTop = 40;
  touch('touchstart', [[0, 0]]);
  touch('touchmove', [[20, 0]]);
  container.scrollTop = 90;
  touch('touchmove', [[30, 0]]);
  expect([container.scrollTop, container.style.touchAction]).toEqual([40, 'none']);
  touch('touchmove', [
    [40, 0],
    [9, 9],
  ]);
  expect([isPulled(), container.style.touchAction]).toEqual([false, '']);
});

test('a list whose row goes under the finger scrolls again after that', () => {
  const { container, touch, isPulled } = openList();
  const row = document.createElement('div');
  container.append(row);
  touch('touchstart', [[0, 0]], 100, row);
  touch('touchmove', [[20, 0]], 100, row);
  expect(container.style.touchAction).toBe('none');
  row.remove();
  touch('touchend', [], 100, row);
  expect([isPulled(), container.style.touchAction]).toEqual([false, '']);
});
