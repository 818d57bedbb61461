/*
 * Drives a WindowPage with a bare event emitter in place of the browser session, so the test
 * itself plays the browser: it announces script contexts, fires binding calls and checks what
 * reaches the owner and what is sent back.
 */
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import type { WindowEvents } from '../index';
import type { BrowserSession } from './BrowserSession';
import { WindowPage } from './WindowPage';

test('only documents of the own origin are heard or told, and a reply never reaches the next document', async () => {
  const session = Object.assign(new EventEmitter(), { send: vi.fn(async () => ({})) });
  const events = new EventEmitter<WindowEvents>();
  const owner = {
    events,
    getSetting: () => ({ kind: 'setting' as const, shortcuts: [], hidesKeyboard: false }),
    onCloseRequest: vi.fn(),
    onResize() {},
    onSeen() {},
    onLockScreen: vi.fn(),
  };
  const page = new WindowPage(session as unknown as BrowserSession, 'top', { origin: 'http://own', source: '' }, owner);
  await page.prepare();
  // prepare() sends five commands of its own, which would break the last expectation if they
  // stayed counted.
  session.send.mockClear();
  const heard = vi.fn<(...args: WindowEvents['page-message']) => void>();
  events.on('page-message', heard);

  const open = (id: number, origin: string, frameId: string) =>
    session.emit('Runtime.executionContextCreated', { context: { id, origin, auxData: { isDefault: true, frameId } } });
  const call = (executionContextId: number, message: object) =>
    session.emit('Runtime.bindingCalled', { executionContextId, payload: JSON.stringify(message) });

  open(1, 'http://own', 'top');
  open(2, 'http://foreign', 'frame');
  // Id 3 was never opened, so no origin is known for it and its message is dropped like that of
  // the foreign frame.
  for (const id of [1, 2, 3]) call(id, { kind: 'message', message: id });
  call(2, { kind: 'close' });
  call(2, { kind: 'lock-screen', isLocked: true });
  expect(heard.mock.calls.map(([message]) => message)).toEqual([1]);
  expect([owner.onCloseRequest, owner.onLockScreen].flatMap(({ mock }) => mock.calls)).toEqual([]);

  session.emit('Runtime.executionContextsCleared');
  // Id 1 now belongs to a foreign document. The id alone would still match, so the late reply is
  // held back only because the stored context is another object.
  open(1, 'http://foreign', 'top');
  heard.mock.calls[0]?.[1]('a late reply');
  page.post({ kind: 'message', message: 'news' });
  expect(session.send).not.toHaveBeenCalled();
});
