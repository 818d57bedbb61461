import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { POLLING_DONE, pollWithInterval } from './pollWithInterval';

const done = () => {
  throw POLLING_DONE;
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('it polls as often as it is allowed to, and no more', () => {
  const poll = vi.fn();
  pollWithInterval(poll, 10, 3);
  vi.advanceTimersByTime(29);
  expect(poll).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(100);
  expect(poll).toHaveBeenCalledTimes(3);
  expect(vi.getTimerCount()).toBe(0);
});

test.each([
  ['at once', done],
  ['in its promise', async () => done()],
])('it ends without a word when what polls is done %s', async (_, end) => {
  const poll = vi.fn().mockReturnValueOnce(false).mockImplementation(end);
  pollWithInterval(poll, 10);
  await vi.advanceTimersByTimeAsync(100);
  expect(poll).toHaveBeenCalledTimes(2);
});

test('another failure comes out, and polling goes on', () => {
  const poll = vi.fn().mockImplementationOnce(() => {
    throw new Error('no connection');
  });
  pollWithInterval(poll, 10);
  expect(() => vi.advanceTimersByTime(10)).toThrow('no connection');
  vi.advanceTimersByTime(10);
  expect(poll).toHaveBeenCalledTimes(2);
});
