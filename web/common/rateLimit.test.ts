import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { rateLimit } from './rateLimit';

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

function watch(leading: boolean) {
  const runs: string[] = [];
  return { runs, limited: rateLimit((value: number) => runs.push(`${value} at ${Date.now()}`), 100, { leading }) };
}

test.each([
  { leading: true, calls: [0], runs: ['0 at 0'] },
  { leading: true, calls: [0, 10, 20, 110, 400], runs: ['0 at 0', '20 at 100', '110 at 200', '400 at 400'] },
  { leading: false, calls: [0, 10, 90, 110, 400], runs: ['90 at 100', '110 at 210', '400 at 500'] },
])('calls at $calls run as $runs', ({ leading, calls, runs: expected }) => {
  const { limited, runs } = watch(leading);
  for (const at of calls) setTimeout(() => limited(at), at + 0.1);
  vi.runAllTimers();
  expect(runs).toEqual(expected);
});

test('the waiting call can be dropped, or be run now and not again', () => {
  const { limited, runs } = watch(false);
  limited(1);
  limited.cancel();
  limited.flush();
  limited(2);
  limited.flush();
  vi.runAllTimers();
  expect(runs).toEqual(['2 at 0']);
});
