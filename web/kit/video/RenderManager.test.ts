// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { RenderManager } from './RenderManager';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance', 'Date', 'setTimeout'] });
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  onTestFinished(() => void vi.useRealTimers());
});

function setHidden(hidden: boolean): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

test('all previews are drawn at their rate, also beside one that fails, and none on a hidden page', () => {
  const manager = new RenderManager();
  const draw = vi.fn();
  manager.addRenderTarget('A', () => {
    throw new Error('lost');
  });
  manager.addRenderTarget('B', draw);
  const countDrawn = (ms: number) => {
    draw.mockClear();
    vi.advanceTimersByTime(ms);
    return draw.mock.calls.length;
  };
  expect(countDrawn(4000)).toBeCloseTo(60, -1);
  setHidden(true);
  expect(countDrawn(1000)).toBe(0);
  setHidden(false);
  expect(countDrawn(4000)).toBeCloseTo(60, -1);
  for (const sn of ['A', 'B']) manager.removeRenderTarget(sn);
  expect(countDrawn(1000)).toBe(0);
});

test('the loop runs only while there is something to draw', () => {
  const manager = new RenderManager();
  setHidden(true);
  manager.addRenderTarget('A', vi.fn());
  expect(vi.getTimerCount()).toBe(0);
  setHidden(false);
  manager.addRenderTarget('B', vi.fn());
  expect(vi.getTimerCount()).toBe(1);
  manager.removeRenderTarget('A');
  expect(vi.getTimerCount()).toBe(1);
  manager.removeRenderTarget('B');
  expect(vi.getTimerCount()).toBe(0);
});
