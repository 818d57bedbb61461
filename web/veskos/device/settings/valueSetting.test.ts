import { expect, onTestFinished, test } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import type { ServiceReply } from '../../api/client/serviceReply';
import { valueSetting } from './valueSetting';

interface Feed {
  from: string;
  isOn: boolean;
}

const NONE: Feed = { from: '', isOn: false };

/** Sets up two outputs of a device. A separated one does not show what it had, but its request still has to name it. */
function setUp(options: { isSentAlone?: true; actsAnew?: true }) {
  const shown: Record<number, Feed> = { 1: { from: 'A', isOn: true }, 2: { from: 'B', isOn: true } };
  const requests: string[] = [];
  const toasts: string[] = [];
  const codes: number[] = [];
  onTestFinished(toastStore.subscribe(({ newest }) => toasts.push(newest?.text ?? '')));
  const change = valueSetting<Feed>({
    ...options,
    source: () => undefined,
    read: ({ id }) => shown[id],
    draw(edits) {
      for (const { id, value } of edits) shown[id] = value.isOn ? value : NONE;
    },
    async send(edits) {
      requests.push(edits.map(({ id, value }) => `${id} ${value.from} ${value.isOn ? 'on' : 'off'}`).join(', '));
      const reply: ServiceReply = { code: codes.shift() ?? 0, message: '', data: '' };
      return { isUnanswered: reply.code === 500 || undefined, ...reply };
    },
  });
  const separate = (...ids: number[]) =>
    change(
      ids.map((id) => ({ sn: 'SN', id })),
      (now) => ({ ...now, isOn: false }),
    );
  return { shown, requests, toasts, codes, separate };
}

test.for([
  [{}, ['1 A off, 2 B off']],
  [{ isSentAlone: true }, ['1 A off', '2 B off']],
] as const)('a request with %j names what was asked for, also where the page shows less', async ([options, sent]) => {
  const { shown, requests, separate } = setUp(options);
  expect(await separate(1, 2)).toBeUndefined();
  expect([requests, shown]).toEqual([sent, { 1: NONE, 2: NONE }]);
});

test.for([
  ['a refused change goes back and is told', {}, 8210, 1, { from: 'A', isOn: true }, 1],
  ['an unanswered value is sent once more', {}, 500, 2, NONE, 0],
  ['what acts anew is not sent twice', { actsAnew: true }, 500, 1, { from: 'A', isOn: true }, 1],
] as const)('%s', async ([, options, code, count, left, told]) => {
  const { shown, requests, toasts, codes, separate } = setUp(options);
  codes.push(code);
  expect((await separate(1))?.code).toBe(told ? code : undefined);
  expect([requests.length, shown[1], toasts.length]).toEqual([count, left, told]);
});

test('a change of something that has gone does not fail for the reason of an earlier one', async () => {
  const { shown, codes, separate } = setUp({});
  codes.push(8210);
  expect((await separate(1))?.code).toBe(8210);
  delete shown[1];
  expect((await separate(1))?.code).not.toBe(8210);
});
