// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { scrollAtEdges } from './scrollAtEdges';

test('a surface scrolls under what is dragged only once the pointer has rested at its edge', () => {
  vi.useFakeTimers();
  const element = document.createElement('div');
  element.getBoundingClientRect = () => new DOMRect(0, 0, 800, 600);
  const scrollBy = vi.spyOn(element, 'scrollBy').mockReturnValue();
  const stop = scrollAtEdges(element);
  const isScrolling = () => scrollBy.mock.calls.some((step) => step.some(Boolean));
  const move = (x: number, y: number) =>
    window.dispatchEvent(new MouseEvent('pointermove', { clientX: x, clientY: y }));

  for (let y = 560; y < 600; y += 8) {
    move(400, y);
    vi.advanceTimersByTime(200);
  }
  expect(isScrolling()).toBe(false);
  move(402, 593);
  vi.advanceTimersByTime(400);
  expect(scrollBy).toHaveBeenLastCalledWith(0, 16);
  stop();
  vi.useRealTimers();
});
