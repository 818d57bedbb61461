import { expect, onTestFinished, test, vi } from 'vitest';
import { failedReply, type ServiceReply, unansweredReply } from '../client/serviceReply';
import { repeatChange } from './repeatChange';

const refusal: ServiceReply = { ...failedReply(), code: 8210 };

test.for<[string, string, ServiceReply[]]>([
  ['a refusal', 'refused', [refusal]],
  ['a refusal after a silence', 'in doubt', [unansweredReply(), refusal]],
  ['two silences', 'in doubt', [unansweredReply(), unansweredReply()]],
])('a change that ends with %s counts as %s', async ([, outcome, replies]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const send = vi.fn(async () => replies[send.mock.calls.length - 1] ?? refusal);
  const answer = repeatChange(send);
  await vi.runAllTimersAsync();
  expect((await answer)?.isInDoubt ? 'in doubt' : 'refused').toBe(outcome);
  expect(send).toHaveBeenCalledTimes(replies.length);
});
