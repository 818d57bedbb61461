/*
 * Checks that secrets are masked in records, texts and platform objects while everything around
 * them survives, and that safeStringify can describe values that JSON has no form for. The helper
 * below passes the default keys and "#" as the mask, so a "#" in an expected value marks where a
 * secret stood. Most expectations spell out the whole result, so lost neighbouring text fails a
 * test just as a leak does.
 */
import { expect, test } from 'vitest';
import { LOG_CONFIG } from './config';
import { redactLogValue } from './redact';
import { safeStringify } from './safeStringify';

const redact = (value: unknown) => redactLogValue(value, LOG_CONFIG.LOG_REDACT_KEYS, '#');

test('keys match in any spelling and at any depth, and the original stays whole', () => {
  // Case, hyphens and underscores do not matter, and a key may end in a listed word, as
  // newPassword does. The plural "tokens" is no match and keeps its 2. Under api_key the whole
  // record goes, not just a field.
  const secrets = { Password: 'a', 'Access-Token': 'b', api_key: { c: 1 }, newPassword: 'd', deviceToken: 'e' };
  const given = { users: [{ ...secrets, tokens: 2 }], when: new Date(0), nothing: null };
  expect(redact(given)).toEqual({
    users: [{ Password: '#', 'Access-Token': '#', api_key: '#', newPassword: '#', deviceToken: '#', tokens: 2 }],
    when: '1970-01-01T00:00:00.000Z',
    nothing: null,
  });
  expect(given.users[0]).toMatchObject(secrets);
  expect(redactLogValue(given, [], '#')).toBe(given);
});

test('a record or list that is met again is named, not followed', () => {
  const shared = { id: 1 };
  // The second place of the shared record is no loop, yet it is named like one.
  const list: unknown[] = [shared, shared];
  list.push(list);
  expect(redact(list)).toEqual([{ id: 1 }, '[Circular]', '[Circular]']);
});

// A password with "@" in it reaches to the last "@" before the host. A masked number gains quotes
// so that the JSON stays valid, and an empty value stays empty.
test.each([
  ['login?user=a&password=p,1&x=1', 'login?user=a&password=#&x=1'],
  ['login?token=&x=1', 'login?token=&x=1'],
  ['add?camera%5Bpwd%5D=p&camera[pwd]=p', 'add?camera%5Bpwd%5D=#&camera[pwd]=#'],
  ['add?body=%7B%22pwd%22%3A%22p%22%7D&x=1', 'add?body=%7B%22pwd%22%3A#&x=1'],
  ['rtsp://admin:p@ss@10.0.0.9:554/live', 'rtsp://admin:#@10.0.0.9:554/live'],
  ['rtsp://10.0.0.9:554/user=admin&password=p&channel=1', 'rtsp://10.0.0.9:554/user=admin&password=#&channel=1'],
  ['Authorization: Bearer abc.def\r\nip: 1', 'Authorization: #\r\nip: 1'],
  ["{ password: 'two words', id: 1 }", "{ password: '#', id: 1 }"],
  ['<data: {"password":907318,"id":1}>', '<data: {"password":"#","id":1}>'],
  ['{"session":{"a":"}","b":[1]},"id":1}', '{"session":"#","id":1}'],
  ['{"url":"a?token=t","id":1}', '{"url":"a?token=#","id":1}'],
  ['{"id":1,"password":"cut of', '{"id":1,"password":"#"'],
  ['the token expired at http://10.0.0.9:80/a@b', 'the token expired at http://10.0.0.9:80/a@b'],
])('the text %s', (text, expected) => {
  expect(redact(text)).toBe(expected);
});

test.each(['plain', 'a"b', 'ends in \\', '\\"', '","id":"'])(
  'JSON in JSON loses exactly the password %s',
  (password) => {
    let [text, expected]: unknown[] = [password, '#'].map((value) => ({ password: value, id: 7 }));
    // Each round wraps the text once more, so the inner quotes carry no backslash, then one, then
    // three. The expected text is wrapped alike, which also checks the escaping.
    for (let depth = 0; depth < 3; depth++) {
      [text, expected] = [text, expected].map((body) => JSON.stringify({ body }));
      expect(redact(text)).toBe(expected);
    }
  },
);

test('errors and platform containers give up their secrets too', () => {
  const form = new FormData();
  form.append('password', 'LEAK');
  // One marker stands in every hiding place, so a single search of the copy covers them all.
  const error = Object.assign(new Error('GET /a?token=LEAK failed', { cause: { pwd: 'LEAK', step: 'login' } }), {
    config: { headers: new Headers({ Authorization: 'LEAK' }), data: '{"password":"LEAK"}' },
    others: [form, new Map([['token', 'LEAK']]), new Set([{ pwd: 'LEAK' }]), new URL('http://a/?token=LEAK')],
    disguised: { toJSON: () => ({ password: 'LEAK' }) },
  });
  const copy = redact(error);
  expect(JSON.stringify(copy)).not.toContain('LEAK');
  expect(copy).toMatchObject({ name: 'Error', message: 'GET /a?token=# failed', cause: { step: 'login' } });
});

test('long runs of one character do not stall the page', () => {
  // These runs make 2 million characters, on which a scan that starts over at each position would
  // take time growing with the square of the length.
  const text = ['A', '\\', ' ', '://a:', 'a\\'].map((piece) => piece.repeat(200_000)).join('@ x');
  expect(redact(`${text} token=${'\\'.repeat(200_000)}`)).toBe(`${text} token=#`);
});

test('safeStringify describes what JSON cannot hold', () => {
  const shared = { id: 1 };
  const form = new FormData();
  form.append('file', new File(['abc'], 'a.png', { type: 'image/png' }));
  form.append('file', 'note');
  const bytes = [new Blob(['ab']), new ArrayBuffer(4), new Uint16Array(3)];
  expect(JSON.parse(safeStringify({ form, bytes, twice: [shared, shared], error: new Error('no') }))).toEqual({
    form: { file: [{ name: 'a.png', size: 3, type: 'image/png' }, 'note'] },
    bytes: [{ type: '', size: 2 }, { byteLength: 4 }, { type: 'Uint16Array', byteLength: 6 }],
    twice: [shared, '[circular]'],
    error: { name: 'Error', message: 'no', stack: expect.any(String) },
  });
  // JSON.stringify gives no text for undefined and throws on a bigint, so each needs a fixed word.
  expect([undefined, 1n].map(safeStringify)).toEqual(['undefined', '[unserializable]']);
});
