import { expect, onTestFinished, test, vi } from 'vitest';
import { failedReply, type ServiceReply, unansweredReply } from '../client/serviceReply';
import { confirmChange } from './confirmChange';

const listing = (...ids: number[]): ServiceReply<number[]> => ({ code: 0, message: '', data: ids });

test.for<[string, string, string, ServiceReply<number[]>[], ServiceReply?]>([
  ['without an answer', 'is there', 'made', [listing(7)]],
  ['without an answer', 'comes late', 'made', [listing(), listing(7)]],
  ['without an answer', 'may still come', 'in doubt', [listing(), listing()]],
  ['without an answer', 'cannot be read', 'in doubt', [listing(), failedReply()]],
  ['after a fault of the service', 'is not there', 'not made', [listing(), listing()], failedReply()],
])('%s, a thing that %s counts as %s', async ([, , outcome, readings, reply = unansweredReply()]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const read = vi.fn(async () => readings[read.mock.calls.length - 1] ?? failedReply());
  const answer = confirmChange(Promise.resolve(reply), read, (ids) => ids.includes(7));
  await vi.runAllTimersAsync();
  const failure = await answer;
  const told = failure?.isInDoubt ? 'in doubt' : 'not made';
  expect([failure ? told : 'made', read.mock.calls.length]).toEqual([outcome, readings.length]);
});
