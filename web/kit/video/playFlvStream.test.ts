// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { playFlvStream } from './playFlvStream';

vi.mock('mpegts.js', () => ({
  default: {
    LoggingControl: { applyConfig() {} },
    Events: {},
    BaseLoader: Object,
    isSupported: () => true,
    createPlayer: () => ({ on() {}, attachMediaElement() {}, load() {}, destroy() {} }),
  },
}));

test('a video that has stopped behind its stream jumps to the newest picture, until it is ended', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let endS = 5;
  const video = Object.assign(document.createElement('video'), { play: async () => {}, currentTime: 5 });
  Object.defineProperty(video, 'buffered', { value: { length: 1, end: () => endS } });
  const stop = playFlvStream('ws://127.0.0.1', video, { onOpen() {}, onArrival() {}, onBreak() {} });
  vi.advanceTimersByTime(1000);
  expect(video.currentTime).toBe(5);
  endS = 7;
  vi.advanceTimersByTime(1000);
  expect(video.currentTime).toBeCloseTo(6.9);
  stop();
  endS = 20;
  vi.advanceTimersByTime(1000);
  expect(video.currentTime).toBeCloseTo(6.9);
});
