import { expect, onTestFinished, test } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { LocaleId } from '../../foundation/messages/localeId';
import { type Edit, optimisticChange } from './optimisticChange';

/** Sets up layer 1 of two devices, both at opacity 10, and requests that the test answers by hand. */
function setUp() {
  const shown: Record<string, number> = { A: 10, B: 10 };
  const requests: { sn: string; edits: Edit<number>[]; answer(code: number): Promise<void> }[] = [];
  const toasts: string[] = [];
  ConfigManage.getInstance().setInitLang(LocaleId.enUS);
  onTestFinished(toastStore.subscribe(({ newest }) => toasts.push(newest?.text ?? '')));
  onTestFinished(registerDeviceDirectory({ listDevices: () => [{ sn: 'B', deviceName: 'Stage right' }] }));

  const change = optimisticChange<number>({
    read: ({ sn }) => shown[sn],
    draw(edits) {
      for (const { sn, value } of edits) shown[sn] = value;
    },
    send: (sn, edits) =>
      new Promise((resolve) => {
        const answer = (code: number) => {
          resolve({ code, message: 'no', data: '' });
          return new Promise<void>((settled) => setTimeout(settled));
        };
        requests.push({ sn, edits, answer });
      }),
  });
  const set = (value: number, ...sns: string[]) => change(sns.map((sn) => ({ sn, id: 1, value })));
  return { shown, requests, toasts, set };
}

test('it draws at once, asks each device for its own, and takes back only what was refused', async () => {
  const { shown, requests, toasts, set } = setUp();
  const outcome = set(50, 'A', 'B');
  expect(shown).toEqual({ A: 50, B: 50 });
  expect(requests).toMatchObject(['A', 'B'].map((sn) => ({ sn, edits: [{ sn, id: 1, value: 50 }] })));

  await requests[1]?.answer(8257);
  expect(shown).toEqual({ A: 50, B: 10 });
  await requests[0]?.answer(0);
  expect(await outcome).toMatchObject({ isAccepted: false });
  expect(toasts).toEqual(['Stage right: The device is busy. Please retry later.']);
});

const REFUSED = 8210;

test.for([
  ['both refused', [0, REFUSED], [1, REFUSED], 10],
  ['both refused, the newer first', [1, REFUSED], [0, REFUSED], 10],
  ['the older refused', [0, REFUSED], [1, 0], 30],
  ['the older refused late', [1, 0], [0, REFUSED], 30],
  ['the newer refused', [0, 0], [1, REFUSED], 20],
  ['the newer refused early', [1, REFUSED], [0, 0], 20],
] as const)('of two overlapping changes with %s, the last accepted value stays', async ([, first, second, last]) => {
  const { shown, requests, set } = setUp();
  void set(20, 'A');
  void set(30, 'A');
  for (const [index, code] of [first, second]) await requests[index]?.answer(code);
  expect(shown.A).toBe(last);
});

test('a refusal undoes neither what a report has put there since, nor a deletion', async () => {
  const { shown, requests, set } = setUp();
  void set(20, 'A', 'B');
  shown.A = 77;
  delete shown.B;
  for (const { answer } of requests) await answer(REFUSED);
  expect(shown).toEqual({ A: 77 });
});

test('a cancelled change is taken back without a word', async () => {
  const { shown, requests, toasts, set } = setUp();
  void set(20, 'A');
  await requests[0]?.answer(600);
  expect([shown.A, toasts]).toEqual([10, []]);
});
