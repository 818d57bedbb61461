import { once } from 'node:events';
import { PassThrough } from 'node:stream';
import { expect, test } from 'vitest';
import { BrowserPipe } from './BrowserPipe';

test('answers and events reach the page they belong to, and no call outlasts its page or the browser', async () => {
  const [toBrowser, fromBrowser] = [new PassThrough(), new PassThrough()];
  const pipe = new BrowserPipe(toBrowser, fromBrowser);
  const say = (...messages: object[]) => fromBrowser.write(messages.map((one) => `${JSON.stringify(one)}\0`).join(''));
  const heard = async () => JSON.parse(String((await once(toBrowser, 'data'))[0]).slice(0, -1));
  async function openPage(sessionId: string) {
    const [page, { id }] = [pipe.attach(sessionId), await heard()];
    say({ id, result: { sessionId } });
    return page;
  }

  const [first, second] = [await openPage('first'), await openPage('second')];
  const titles: string[] = [];
  second.on('Page.windowOpen', ({ windowName }) => titles.push(windowName));
  const refused = first.send('Page.enable');
  const { id, sessionId } = await heard();
  expect(sessionId).toBe('first');
  say({ id, sessionId, error: { message: 'not now' } });
  await expect(refused).rejects.toThrow('Page.enable: not now');

  // One character lies in two pieces.
  const event = Buffer.from(
    `${JSON.stringify({ method: 'Page.windowOpen', params: { windowName: '舞台' }, sessionId: 'second' })}\0`,
  );
  const cut = event.indexOf('台') + 1;
  for (const piece of [event.subarray(0, cut), event.subarray(cut)]) fromBrowser.write(piece);
  await expect.poll(() => titles).toEqual(['舞台']);

  const [lost, last] = [first.send('Page.enable'), second.send('Page.enable')];
  say({ method: 'Target.detachedFromTarget', params: { sessionId: 'first' } });
  await expect(lost).rejects.toThrow('closed');
  await expect(first.send('Page.disable')).rejects.toThrow('closed');
  fromBrowser.destroy();
  await expect(last).rejects.toThrow('closed');
});
