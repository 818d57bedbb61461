/*
 * Feeds scripted replies and readings to `confirmChange`, `changeAndRead` and `createOnce`, and
 * checks what the operator would be told. Most tests run on fake timers, so the pauses between
 * readings pass at once and in a fixed order. The tests also count how often was read or sent,
 * because a right outcome can hide a needless reading or a second thing on the device.
 * `createOnce` keeps what is in doubt in a map of its module that outlives a test, so its tests
 * use different keys.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { cancelledReply, failedReply, type ServiceReply, unansweredReply } from '../client/serviceReply';
import { endTerm } from '../stores/terms';
import { changeAndRead, confirmChange } from './confirmChange';
import { createOnce } from './createOnce';

/**
 * Without ids this is a reading that worked and did not find the thing. That differs from
 * `failedReply()`, which tells nothing about it.
 */
const listing = (...ids: number[]): ServiceReply<number[]> => ({ code: 0, message: '', data: ids });

// The third reading in two rows is not part of the verdict: it comes from the timer that
// `confirmChange` leaves behind. After a fault of the service, two readings without the thing
// settle the matter, so no timer is set.
test.for<[string, string, string, ServiceReply<number[]>[], ServiceReply?]>([
  ['without an answer', 'is there', 'made', [listing(7)]],
  ['without an answer', 'comes late', 'made', [listing(), listing(7)]],
  // The last reading shows what a slow service has made since.
  ['without an answer', 'may still come', 'in doubt', [listing(), listing(), listing()]],
  ['without an answer', 'cannot be read', 'in doubt', [listing(), failedReply(), listing()]],
  ['after a fault of the service', 'is not there', 'not made', [listing(), listing()], failedReply()],
])('%s, a thing that %s counts as %s', async ([, , outcome, readings, reply = unansweredReply()]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The mock has noted the current call before this runs, so the first reading takes index 0.
  const read = vi.fn(async () => readings[read.mock.calls.length - 1] ?? failedReply());
  const answer = confirmChange(Promise.resolve(reply), read, (ids) => ids.includes(7));
  await vi.runAllTimersAsync();
  const failure = await answer;
  const told = failure?.isInDoubt ? 'in doubt' : 'not made';
  expect([failure ? told : 'made', read.mock.calls.length]).toEqual([outcome, readings.length]);
});

// Readings fall at 0 ms, 1000 ms and 5000 ms. A change seen from 500 ms on is missed by the first
// and found by the second. With `Infinity` a refusal needs one reading, while a silence needs all
// three.
test.for<[string, ServiceReply, seenAtMs: number, readings: number]>([
  ['was taken', listing(), 0, 1],
  ['was refused', { ...failedReply(), code: 7 }, Infinity, 1],
  ['was not answered and is there', unansweredReply(), 0, 1],
  ['was not answered and comes late', unansweredReply(), 500, 2],
  ['was not answered and may still come', unansweredReply(), Infinity, 3],
])('what a change has left is read no more often than needed when it %s', async ([, reply, seenAtMs, readings]) => {
  vi.useFakeTimers({ now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  let isShown = false;
  const read = vi.fn(async () => {
    isShown = Date.now() >= seenAtMs;
    return undefined;
  });
  void changeAndRead(Promise.resolve(reply), read, () => isShown);
  await vi.runAllTimersAsync();
  expect(read).toHaveBeenCalledTimes(readings);
});

test('without an answer, a change of a project that was closed meanwhile is cancelled, whatever the next one shows', async () => {
  async function read() {
    // The term ends between the request and the verdict. The list then holds 7, which would count
    // as made if `confirmChange` did not ask first whether the project is still open.
    endTerm('');
    return listing(7);
  }
  const failure = await confirmChange(Promise.resolve(unansweredReply()), read, (ids) => ids.includes(7));
  expect(failure).toEqual(cancelledReply());
});

test.for([
  ['is looked for by the next try, and not made twice', 'comes late', 1],
  ['is made by the next try, if it never came', 'never comes', 2],
  ['is awaited by the next try, while the service may still be at work on it', 'comes during that', 1],
  ['gets a second one beside it, if the operator has seen it by then', 'is seen', 2],
] as const)('what was created without an answer %s', async ([title, fate, count]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const stored: number[] = [];
  let shown: readonly number[] = [];
  // The first request stores nothing itself. Its late effect is the 1 that the test adds below,
  // while a request sent by the next try stores 2.
  const send = vi.fn(async () => {
    if (send.mock.calls.length === 1) return unansweredReply();
    stored.push(2);
    return listing();
  });
  async function read(): Promise<undefined> {
    shown = [...stored];
  }
  async function create() {
    // Only an id that was not shown at the press counts as the new thing, so each try compares
    // with its own list.
    const known = shown;
    let outcome: Awaited<ReturnType<typeof createOnce>> | undefined;
    void createOnce(title, send, read, () => shown.some((id) => !known.includes(id))).then((ended) => {
      outcome = ended;
    });
    // No further: the page reads the list once more some seconds later.
    while (!outcome) await vi.advanceTimersToNextTimerAsync();
    return outcome.failure;
  }
  expect(await create()).toMatchObject({ isInDoubt: true });
  // The next try looks again every 1000 ms for up to 4000 ms, so a thing that comes after 2000 ms
  // is still found.
  if (fate === 'comes during that') setTimeout(() => stored.push(1), 2000);
  else if (fate !== 'never comes') stored.push(1);
  // This puts 1 into `shown` before the next press. The earlier doubt is settled by it, but for
  // the second try 1 is already known, so another request leaves.
  if (fate === 'is seen') await read();
  expect(await create()).toBeUndefined();
  expect(send).toHaveBeenCalledTimes(count);
});

test('a second try is not sent once its project has ended', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const send = vi.fn(async () => unansweredReply());
  const create = (read: () => Promise<undefined>) => createOnce('closed', send, read, () => false);
  const first = create(async () => undefined);
  await vi.runAllTimersAsync();
  await first;
  // The first try has left its doubt under the same key, so the second one reads before it sends.
  // The project ends during that reading.
  const second = create(async () => endTerm(''));
  await vi.runAllTimersAsync();
  expect((await second).failure).toEqual(cancelledReply());
  expect(send).toHaveBeenCalledOnce();
});
