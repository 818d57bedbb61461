// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { FlvEchoPlayer } from './FlvEchoPlayer';
import { playFlvStream } from './playFlvStream';

vi.mock('./playFlvStream', () => ({ playFlvStream: vi.fn(() => () => {}) }));

test('a stream without a picture is connected anew after 20 seconds in view', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
  const now = vi.spyOn(performance, 'now');
  // The frame callback is never called, so the player never notes a picture and its stall time
  // runs on.
  Object.assign(HTMLVideoElement.prototype, {
    requestVideoFrameCallback() {},
    getVideoPlaybackQuality: () => ({ totalVideoFrames: 0 }),
  });
  const log = { info() {}, warn() {}, error: vi.fn() };
  const player = new FlvEchoPlayer('ws://127.0.0.11/echo/0', () => {}, log);
  onTestFinished(() => player.destroy());
  // The clock is kept by hand so that it can jump ahead without the interval's checks running.
  let timeMs = performance.now();
  now.mockImplementation(() => timeMs);
  const pass = (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      timeMs += 1000;
      vi.advanceTimersByTime(1000);
    }
  };

  pass(15);
  isHidden.mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  // The browser lets no check through in this minute.
  timeMs += 59_000;
  isHidden.mockReturnValue(false);
  // Coming back into view starts the 20 seconds again. Otherwise the 15 seconds before and the 59
  // hidden ones would count as a stall at the next check.
  document.dispatchEvent(new Event('visibilitychange'));
  pass(20);
  expect(log.error).not.toHaveBeenCalled();
  await expect.poll(() => playFlvStream).toHaveBeenCalledTimes(1);
  // A stall must exceed 20 seconds: the check at 21 logs it and disconnects, and the one at 22
  // connects again.
  pass(2);
  expect(log.error).toHaveBeenCalledTimes(1);
  await expect.poll(() => playFlvStream).toHaveBeenCalledTimes(2);
});
