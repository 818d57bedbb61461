// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { RenderManager } from './RenderManager';

beforeEach(() => {
  // Faking animation frames and performance together lets one advance of the clock drive both the
  // loop and the times it compares.
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance', 'Date', 'setTimeout'] });
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  onTestFinished(() => {
    // The instance is static and would carry its targets into the next test. It is destroyed while
    // the fake clock is still in place, so its pending frame is cancelled by the same clock that
    // issued it.
    RenderManager.getInstance().destroy();
    vi.useRealTimers();
  });
});

function setHidden(hidden: boolean): void {
  // The manager reads this getter only on the event or when a loop is to start, so the event has
  // to follow the new value.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

test('all previews are drawn at the target rate, also beside one that fails', () => {
  const manager = RenderManager.getInstance();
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
  // Four seconds at the default rate of 15 make 60 draws. The precision of -1 accepts a difference
  // of less than 5.
  expect(countDrawn(4000)).toBeCloseTo(60, -1);
  expect(manager.getPerformanceInfo()).toMatchObject({ activeTargets: 2, isActive: true });

  manager.setTargetFPS(0);
  expect(manager.getTargetFPS()).toBe(1);
  expect([3, 4]).toContain(countDrawn(4000));
  manager.setTargetFPS(120);
  expect(manager.getTargetFPS()).toBe(60);

  setHidden(true);
  expect(countDrawn(1000)).toBe(0);
  setHidden(false);
  expect(countDrawn(1000)).toBeGreaterThan(30);
});

test('the loop runs only while there is something to draw', () => {
  const manager = RenderManager.getInstance();
  const [draw, other] = [vi.fn(), vi.fn()];
  const isActive = () => manager.getPerformanceInfo().isActive;
  setHidden(true);
  manager.addRenderTarget('A', draw);
  expect(isActive()).toBe(false);
  setHidden(false);
  manager.addRenderTarget('A', other);
  expect([isActive(), manager.getRenderTargetCountBySn('A')]).toEqual([true, 2]);
  manager.removeRenderTarget('A', draw);
  // A function that was never added leaves the set at one entry, so the loop goes on.
  manager.removeRenderTarget('A', vi.fn());
  expect([isActive(), manager.hasRenderTarget('A', other)]).toEqual([true, true]);
  manager.removeRenderTarget('A', other);
  expect([isActive(), manager.checkMemoryLeaks()]).toEqual([false, { hasLeaks: false, issues: [] }]);

  manager.destroy();
  manager.addRenderTarget('A', draw);
  vi.advanceTimersByTime(1000);
  expect(draw).not.toHaveBeenCalled();
  expect(RenderManager.getInstance()).not.toBe(manager);
});
