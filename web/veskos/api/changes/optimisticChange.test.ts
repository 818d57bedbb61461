/*
 * Runs `optimisticChange` against a plain record that stands for the page, with requests that stay
 * open until the test answers them. `read` and `draw` both use that record, so a test that writes
 * to it directly plays the part of a report from a device. Each test starts changes, answers their
 * requests in a chosen order, and compares the values shown, the requests sent and the toasts.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { LocaleId } from '../../foundation/messages/localeId';
import type { ServiceReply } from '../client/serviceReply';
import { type Edit, optimisticChange } from './optimisticChange';

/** Names the place of a layer in what is shown. Layer 1 goes by its device alone. */
const nameOf = (sn: string, id: number) => (id === 1 ? sn : `${sn} ${id}`);

/** Sets up layer 1 of two devices, both at opacity 10, and requests that the test answers by hand. */
function setUp() {
  const shown: Record<string, number> = { A: 10, B: 10 };
  const requests: { sn: string; edits: Edit<number>[]; answer(code: number): Promise<void> }[] = [];
  const toasts: string[] = [];
  const readBack = vi.fn();
  ConfigManage.getInstance().setInitLang(LocaleId.enUS);
  onTestFinished(toastStore.subscribe(({ newest }) => toasts.push(newest?.text ?? '')));
  onTestFinished(registerDeviceDirectory({ listDevices: () => [{ sn: 'B', deviceName: 'Stage right' }] }));

  const change = optimisticChange<number>({
    readBack,
    read: ({ sn, id }) => shown[nameOf(sn, id)],
    draw(edits) {
      for (const { sn, id, value } of edits) shown[nameOf(sn, id)] = value;
    },
    send: (sn, edits) =>
      new Promise((resolve) => {
        const answer = (code: number) => {
          const reply: ServiceReply = { code, message: 'no', data: '' };
          resolve(reply);
          // Waiting for a timer lets the promise callbacks run first. When `answer` resolves, the
          // reply has been dealt with and the next request of that device has left.
          return new Promise<void>((settled) => setTimeout(settled));
        };
        requests.push({ sn, edits, answer });
      }),
  });
  const set = (value: number, ...sns: string[]) => change(sns.map((sn) => ({ sn, id: 1, value })));
  return { shown, requests, toasts, set, change, readBack };
}

test('it draws at once, asks each device for its own, and takes back only what was refused', async () => {
  const { shown, requests, toasts, set, readBack } = setUp();
  const outcome = set(50, 'A', 'B');
  expect(shown).toEqual({ A: 50, B: 50 });
  expect(requests).toMatchObject(['A', 'B'].map((sn) => ({ sn, edits: [{ sn, id: 1, value: 50 }] })));

  // B is answered first although A was asked first. Each device has its own turn, so B falls back
  // to 10 while A still shows its unanswered 50.
  await requests[1]?.answer(8257);
  expect(shown).toEqual({ A: 50, B: 10 });
  await requests[0]?.answer(0);
  expect(await outcome).toMatchObject({ isAccepted: false });
  expect(toasts).toEqual(['Stage right: The device is busy. Please retry later.']);
  // `readBack` gets the edit that was refused, with its new value 50, not the one that undoes it.
  expect(readBack.mock.calls).toEqual([[[{ sn: 'B', id: 1, value: 50 }]]]);
});

/**
 * It must not be the code of a silence, since `repeatChange` would then send the same edits again
 * and the counts of requests would not hold.
 */
const REFUSED = 8210;

// The value to fall back to starts at 10 and moves with each accepted edit. If 20 is accepted and
// 30 refused, it is 20; if 20 is refused and 30 accepted, it ends at 30.
test.for([
  ['both refused', REFUSED, REFUSED, 10],
  ['the older refused', REFUSED, 0, 30],
  ['the newer refused', 0, REFUSED, 20],
  ['both accepted', 0, 0, 30],
] as const)('of two quick changes with %s, the last accepted value stays', async ([, first, second, last]) => {
  const { shown, requests, set } = setUp();
  void set(20, 'A');
  void set(30, 'A');
  expect([requests.length, shown.A], 'the newer waits for the answer to the older').toEqual([1, 30]);
  await requests[0]?.answer(first);
  // Even a refusal of the older edit leaves 30 on the page, because nothing is undone while a
  // newer edit waits.
  expect([requests.length, shown.A]).toEqual([2, 30]);
  await requests[1]?.answer(second);
  expect(shown.A).toBe(last);
});

test('of the changes that wait for a device, only the newest of each thing is sent', async () => {
  const { shown, requests, toasts, set, change } = setUp();
  void set(20, 'A');
  // This edit waits behind 20 and is no longer the newest when its turn comes, so it ends as
  // cancelled without a request or a toast.
  const overtaken = set(30, 'A');
  const other = change([{ sn: 'A', id: 2, value: 5 }]);
  const newest = set(40, 'A');
  // A report tells meanwhile of what was sent first.
  shown.A = 20;
  await requests[0]?.answer(0);
  await requests[1]?.answer(0);
  // The third request has just left. Before that, the page showed the reported 20 instead of the
  // drawn 40, so 20 became the value to fall back to and 40 was drawn again.
  expect(shown.A).toBe(40);
  await requests[2]?.answer(0);
  expect(requests.map(({ edits }) => edits)).toMatchObject([[{ value: 20 }], [{ id: 2, value: 5 }], [{ value: 40 }]]);
  const outcomes = await Promise.all([overtaken, other, newest]);
  expect([outcomes.map(({ isAccepted }) => isAccepted), toasts]).toEqual([[false, true, true], []]);
});

test('a refusal undoes neither what a report has put there since, nor a deletion', async () => {
  const { shown, requests, set } = setUp();
  void set(20, 'A', 'B');
  // The page now shows neither the drawn 20 nor, for B, anything at all. An old value is put back
  // only where the drawn one still stands.
  shown.A = 77;
  delete shown.B;
  for (const { answer } of requests) await answer(REFUSED);
  expect(shown).toEqual({ A: 77 });
});

test('a cancelled change is taken back without a word', async () => {
  const { shown, requests, toasts, set } = setUp();
  void set(20, 'A');
  // The old value returns as after a refusal, but a cancelled reply skips the toast.
  await requests[0]?.answer(600);
  expect([shown.A, toasts]).toEqual([10, []]);
});
