// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { followVideoFrames, setLivePicturesCalm } from './followVideoFrames';

/** `present` is the browser showing a new frame. */
function makeVideo() {
  const video = document.createElement('video');
  let callback: ((timeMs: number) => void) | undefined;
  function setCallback(next?: typeof callback): void {
    callback = next;
  }
  Object.assign(video, {
    requestVideoFrameCallback: setCallback,
    cancelVideoFrameCallback: () => setCallback(undefined),
  });
  return { video, present: (timeMs: number) => callback?.(timeMs), isWatched: () => callback !== undefined };
}

test('two streams that are out of step move on together, more slowly while a hand drags, and until nobody looks', () => {
  const [left, right] = [makeVideo(), makeVideo()];
  const steps = vi.fn<(name: string) => void>();
  const stops = [
    followVideoFrames(left.video, () => steps('left')),
    followVideoFrames(left.video, () => steps('left again')),
    followVideoFrames(right.video, () => steps('right')),
  ];
  const takeSteps = () => steps.mock.calls.splice(0).flat();
  expect(takeSteps(), 'each begins with a picture').toEqual(['left', 'left again', 'right']);

  left.present(1000);
  expect(takeSteps()).toEqual(['left', 'left again']);
  right.present(1017);
  expect(takeSteps()).toEqual([]);
  left.present(1040);
  expect(takeSteps().sort()).toEqual(['left', 'left again', 'right']);

  setLivePicturesCalm(true);
  for (let timeMs = 1080; timeMs < 1280; timeMs += 40) left.present(timeMs);
  expect(takeSteps()).toEqual([]);
  left.present(1300);
  expect(takeSteps()).toEqual(['left', 'left again']);
  setLivePicturesCalm(false);

  stops[0]?.();
  left.present(1400);
  expect(takeSteps()).toEqual(['left again']);
  for (const stop of stops) stop();
  expect([left.isWatched(), right.isWatched()]).toEqual([false, false]);
});
