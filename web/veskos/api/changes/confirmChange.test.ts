import { expect, onTestFinished, test, vi } from 'vitest';
import { failedReply, type ServiceReply, unansweredReply } from '../client/serviceReply';
import { confirmChange } from './confirmChange';

const listing = (...ids: number[]): ServiceReply<number[]> => ({ code: 0, message: '', data: ids });

test.for<[string, string, ServiceReply<number[]>[]]>([
  ['is there', 'made', [listing(7)]],
  ['comes late', 'made', [listing(), listing(7)]],
  ['never comes', 'not made', [listing(), listing()]],
  ['was only too early to be there', 'in doubt', [listing(), failedReply()]],
  ['cannot be read at first', 'not made', [failedReply(), listing()]],
])('without an answer, a thing that %s counts as %s', async ([, outcome, readings]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const read = vi.fn(async () => readings[read.mock.calls.length - 1] ?? failedReply());
  const answer = confirmChange(Promise.resolve(unansweredReply()), read, (ids) => ids.includes(7));
  await vi.runAllTimersAsync();
  const failure = await answer;
  const told = failure?.isInDoubt ? 'in doubt' : 'not made';
  expect([failure ? told : 'made', read.mock.calls.length]).toEqual([outcome, readings.length]);
});
