/*
 * Drives the shell over HTTP and WebSocket as a browser would, without running page scripts.
 * startForTabs starts it and returns helpers: open fetches a document and reads its line from the
 * body, join connects that line, and openMain does both for the main window. A cookie kept from an
 * early reply goes with later requests, so a test acts as one browser with several tabs. Closing a
 * socket with 1001 stands for a document that is left, while terminate stands for a line that is
 * cut.
 */
import { EventEmitter, once } from 'node:events';
import { request } from 'node:http';
import { text } from 'node:stream/consumers';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startShell } from '../../app/startShell';
import { followWriting } from '../../core/tool/writeWhole';
import { claimRun, simulate } from '../../tests/support/isolatedRun';
import { installShell, lendProcessToShell } from '../../tests/support/shellInProcess';
import { systemClock } from '../clock';
import { createTabPlatform } from './createTabPlatform';
import type { TabWindow } from './TabWindow';

/** Starts the shell for tabs. Its address is opened by browsers that only load documents and keep their lines. */
async function startForTabs() {
  const run = await claimRun();
  lendProcessToShell();
  await simulate(run);
  const exit = vi.fn(async () => {});
  const shellProcess = { onQuitRequest() {}, announcePrimary() {}, exit };
  const platform = createTabPlatform({ installation: installShell(), home: run.folder, shellProcess });
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const address = (await startShell({ platform, clock: systemClock, run, argv: [] })) as string;
  // The exit is a mock, so the process lives on and the wait ends when it is called. The last test
  // calls quit itself, and the second call at its end then finds that exit has already been
  // called.
  const quit = async () => {
    platform.quit();
    await vi.waitUntil(() => exit.mock.calls.length > 0, 15_000);
  };
  onTestFinished(quit);

  const { origin } = new URL(address);
  let cookie: string | undefined;
  async function get(path: string, headers = {}) {
    const sent = request(new URL(path, origin), { headers: { ...headers, ...(cookie && { cookie }) }, agent: false });
    const [reply] = await once(sent.end(), 'response');
    // The first cookie that arrives stays for the whole test. Only its name and value go back, so
    // the attributes after the semicolon are cut off.
    cookie ??= reply.headers['set-cookie']?.[0]?.split(';')[0];
    const { location, 'cache-control': caching } = reply.headers;
    return { status: reply.statusCode, to: location as string, caching, body: await text(reply) };
  }

  /** Opens a document, as a tab does, and joins it to the shell if it is one that shows a window. */
  async function open(path: string) {
    const reply = await get(path, { 'sec-fetch-dest': 'document', 'sec-fetch-site': 'same-origin' });
    const line = /"line":"([^"]+)"/.exec(reply.body)?.[1];
    return { ...reply, line, wasAway: reply.body.includes('"wasAway":true') };
  }
  async function join(line = '') {
    const socket = new WebSocket(origin + line, { origin, headers: { cookie } });
    const told: string[] = [];
    socket.on('message', (data) => told.push(JSON.parse(String(data)).kind));
    await once(socket, 'open');
    // The window answers hello with its setting, so a first message proves that the document
    // counts. A refused one sees its socket open and then close.
    socket.send('{"kind":"hello"}');
    // This promise also rejects when a joined socket closes later. The race has handled it by
    // then, so no unhandled rejection arises.
    const refused = once(socket, 'close').then(() => Promise.reject(new Error('The document no longer counts.')));
    await Promise.race([once(socket, 'message'), refused]);
    return { socket, told };
  }
  const openMain = async () => {
    const tab = await open(MAIN);
    return { ...tab, ...(await join(tab.line)) };
  };
  await open(new URL(address).pathname);
  // openMain needs the main window to have its address, which loadURL sets, so the helpers are
  // handed out only after that.
  await vi.waitUntil(() => platform.getAllWindows().some((window) => window.getURL().endsWith(MAIN)), 15_000);
  return { platform, origin, get, open, join, openMain, quit };
}

const MAIN = '/web/veskos/index.html';
const ELSEWHERE = 'Use it here';

test('every address leads to the main window, which one document shows at a time', async () => {
  const { get, open, join, openMain } = await startForTabs();
  expect(await open('/')).toMatchObject({ status: 302, to: MAIN });
  const first = await openMain();
  // From a cache, a copy of the tab would get the same line, and work beside it.
  expect(first.caching).toBe('no-store');
  const second = await open(MAIN);
  expect([second.line, second.body.includes(ELSEWHERE)]).toEqual([undefined, true]);

  const taken = await open(`${MAIN}?use-here`);
  await expect.poll(() => first.told).toContain('over');
  // The first tab loads anew before the second one has come so far as to say that it is there, and waits in vain.
  first.socket.close(1001);
  // The tab that took over has its line but no socket yet. Such a window counts as taken for
  // COMING_MS, 10 seconds, so the reloading tab is turned away.
  expect((await open(MAIN)).body).toContain(ELSEWHERE);
  expect((await get(`${taken.line}?left`)).status).toBe(410);
  const back = await open(`${MAIN}?use-here`);
  // Admitting another document gives the window a new line, so the one before it is refused
  // although it was never joined.
  expect((await get(taken.line as string)).status).toBe(410);
  await expect(join(taken.line)).rejects.toThrow();
  await join(back.line);
  expect((await open(MAIN)).body).toContain(ELSEWHERE);
});

test('what the shell itself says in a tab is in the language of that browser', async () => {
  const { get, openMain } = await startForTabs();
  await openMain();
  const asDocument = { 'sec-fetch-dest': 'document', 'sec-fetch-site': 'same-origin' };
  const read = async (language: string) => (await get(MAIN, { ...asDocument, 'accept-language': language })).body;
  expect(await read('zh-TW,zh;q=0.9,en;q=0.8')).toContain('在此處使用');
  expect(await read('en-GB,en;q=0.9')).toContain(ELSEWHERE);
});

test('a document that has lost its window reaches neither the service nor the shell', async () => {
  const { get, open, join, openMain } = await startForTabs();
  const first = await openMain();
  const askService = async (line = '') => (await get(`${line}/vesko/v1/vexhub/plan`)).status;
  expect(await askService(first.line)).toBe(200);
  const second = await open(`${MAIN}?use-here`);
  // A question of its browser can keep the first one from hearing of it.
  first.socket.send('{"kind":"close"}');
  // The window ignores messages from a port it no longer has. Had the close counted, the window
  // would be destroyed and the second line refused too.
  expect([await askService(first.line), await askService(second.line)]).toEqual([410, 200]);
  await join(second.line);
});

test('a reload goes on at once, and a page that was away for longer says so', async () => {
  const { platform, get, open, join, openMain } = await startForTabs();
  const first = await openMain();
  // A browser keeps the old document until the next one has come, which therefore asks whether that has left.
  expect((await open(MAIN)).body).toContain(`${first.line}?left`);
  first.socket.close(1001);
  expect((await get(`${first.line}?left`)).status).toBe(204);
  const second = await openMain();
  // The first document had left before the second was admitted, so no port was there to take an
  // over. The gap stayed within RELOAD_MS, 1000 ms, so wasAway is false.
  expect([second.wasAway, first.told]).toEqual([false, expect.not.arrayContaining(['over'])]);
  // What the page has sent as its last word may come late.
  expect((await get(`${first.line}/vesko/v1/vexhub/plan`)).status).toBe(200);
  const reload = () =>
    platform
      .getAllWindows()
      .find((window) => window.getURL().endsWith(MAIN))
      ?.reload({ ignoreCache: true });
  await reload();
  await expect.poll(() => second.told).toContain('anew');
  second.socket.close(1001);
  expect((await get(`${second.line}?left`)).status).toBe(204);
  // This one is asked to load anew before it has its line.
  const { line } = await open(MAIN);
  // Without a socket there is nobody to tell, so reload empties the window's line, and the join
  // with the old one fails.
  await reload();
  await expect(join(line)).rejects.toThrow();
  const third = await openMain();
  third.socket.close(1001);
  // 1200 ms is more than the 1000 ms of RELOAD_MS, counted from the moment the third document
  // left.
  await new Promise((resolve) => setTimeout(resolve, 1200));
  expect((await openMain()).wasAway).toBe(true);
});

test('a document whose line was cut goes on with it, unless another one has come meanwhile', async () => {
  const { get, join, openMain } = await startForTabs();
  const first = await openMain();
  // A cut brings no code 1001 and leaves the window's line as it is, so the same document may join
  // again.
  first.socket.terminate();
  expect((await get(first.line as string)).status).toBe(204);
  (await join(first.line)).socket.terminate();
  await openMain();
  expect((await get(first.line as string)).status).toBe(410);
});

test('a further window closes with its document or when another tab takes over, and a frame with the page below it', async () => {
  const { platform, origin, open, join, openMain } = await startForTabs();
  const main = await openMain();
  const options = { preload: { origin: '', source: '' }, width: 400, height: 300 };
  const popup = platform.createWindow(options);
  const manual = '/web/veskos/entry/user-manual/index.html?t=1';
  await popup.loadURL(origin + manual);
  await expect.poll(() => main.told).toContain('open');
  const { line } = await open(manual);
  const { socket } = await join(line);
  socket.close(1001);
  // A reload would bring another document.
  expect(popup.isDestroyed()).toBe(false);
  // The popup closes once RELOAD_MS has passed with no new document: its line is still the same
  // and has no socket.
  await expect.poll(() => popup.isDestroyed()).toBe(true);

  const companion = platform.createWindow(options);
  await companion.loadURL(`${origin}/web/veskos/entry/companion-manage/index.html`);
  const chosen = platform.dialogs.showOpenDialog({});
  // The popup, the companion and the dialog make three. The dialog is a frame of the main
  // document, so the cut below closes it, and its choice is empty.
  await expect.poll(() => main.told.filter((kind) => kind === 'open')).toHaveLength(3);
  main.socket.terminate();
  expect(await chosen).toEqual([]);

  expect(companion.isDestroyed()).toBe(false);
  await open(`${MAIN}?use-here`);
  expect(companion.isDestroyed()).toBe(true);
});

test('an error box waits for a tab, and tells whether the operator has closed it or its tab has gone', async () => {
  const { platform, open, join, openMain } = await startForTabs();
  const shown = ['first', 'second'].map((title) => platform.dialogs.showErrorBox(title, 'text'));
  const { told, socket } = await openMain();
  await expect.poll(() => told.filter((kind) => kind === 'open')).toHaveLength(2);
  const [box] = platform.dialogs.getWindows() as TabWindow[];
  const page = await join((await open(box?.address ?? '')).line);
  page.socket.send('{"kind":"message","message":"read"}');
  expect(await shown[0]).toBe(true);
  // Only the first box got an answer. The second is still open when the main line is cut, which
  // closes it as a frame, hence false.
  socket.terminate();
  expect(await shown[1]).toBe(false);
});

test('after the end a tab hears of it, and of the files that are lost, and the end waits for that', async () => {
  const { get, open, openMain, quit } = await startForTabs();
  const saving = new EventEmitter();
  // The promise from once rejects when error is emitted before saved, so the emitter can let this
  // writing fail at a chosen moment.
  followWriting('/media/stick/show.vprj', once(saving, 'saved') as Promise<never>);
  const { told, socket } = await openMain();
  const isThere = async () => (await get('/tab/')).status === 204;
  expect(await isThere()).toBe(true);
  // Not awaited here, because the end waits for what the test still does below.
  const ended = quit();
  await expect.poll(() => told).toContain('over');
  expect((await open(MAIN)).body).toContain('The console has ended');
  // Its tab would load anew in vain, and find nobody in the end.
  expect(await isThere()).toBe(false);
  socket.close(1001);
  saving.emit('error', new Error('ENOSPC'));
  await expect.poll(async () => (await get('/tab/')).body).toContain('show.vprj');
  await ended;
});
