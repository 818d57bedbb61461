import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { LoadError } from '../../platform/index';
import { FakePlatform, type FakeWindow } from '../../tests/support/FakePlatform';
import { makeFolder } from '../../tests/support/isolatedRun';
import { ManualClock } from '../../tests/support/ManualClock';
import { getAppTempSubdir } from '../../utils/cleanStaleTempFiles';
import { setInstallation } from '../packagedPath';
import { getStore, openStore, WindowSlot, WindowSlotMap } from '../store';
import { finishWriting } from '../tool/writeWhole';
import { MainPageQuestion } from './bridgeProtocol';
import { createChildWindows } from './childWindows';
import { CompanionWindowType, createCompanionWindows } from './companionWindow';
import { limitWindowMovePosition } from './limitWindowMovePosition';

const INSTALLATION = { isPackaged: true, resourcesPath: '/r', appRoot: '/r/app' };
const RECORDS = {
  virtual: { url: 'http://page/#/desk', width: 800, height: 600 },
  orlanmini: { url: 'http://mini/' },
  userMenus: { url: 'http://manual/' },
};

beforeEach(() => setInstallation(INSTALLATION));

function open(system: NodeJS.Platform = 'linux') {
  const platform = new FakePlatform(INSTALLATION, '/home');
  const clock = new ManualClock();
  const main = platform.createWindow({});
  WindowSlotMap.clear();
  WindowSlotMap.set(WindowSlot.main, main.id);
  const host = { platform, clock, getConfig: () => RECORDS, createChildWindow: platform.createWindow.bind(platform) };
  const { requests, notes } = createChildWindows(host, system);
  const newest = () => platform.windows.at(-1) as FakeWindow;
  const settle = () => clock.advance(0);
  return { platform, clock, main, requests, notes, newest, settle };
}

test('the desk on screen opens once, at the right edge on macOS, and frees its place', async () => {
  const { platform, requests, notes, newest, settle } = open('darwin');
  requests.openVirtualConsole({ locale: 'zh-CN', theme: 9 });
  requests.openVirtualConsole({ locale: 'en-US' });
  expect([platform.windows.length, newest().loads[0]]).toEqual([
    2,
    expect.stringMatching(/^http:\/\/page\/#\/desk\?t=\d+&locale=zh-CN&theme=9$/),
  ]);
  newest().endLoad();
  await settle();
  expect([newest().isVisible(), newest().bounds]).toEqual([true, { x: 1120, y: 240, width: 800, height: 600 }]);
  expect(WindowSlotMap.get(WindowSlot.virtualConsole)).toBe(newest().id);
  notes.closeWindow();
  notes.closeWindow();
  await settle();
  expect([newest().isDestroyed(), WindowSlotMap.get(WindowSlot.virtualConsole)]).toEqual([true, null]);
});

test('a window that is asked for again comes out of the task bar, in front of the others', async () => {
  const { platform, clock, requests, newest, settle } = open();
  const host = { platform, clock, getConfig: () => RECORDS, createChildWindow: platform.createWindow.bind(platform) };
  const { openCompanion } = createCompanionWindows({ ...host, isConsoleRuntime: () => false }).requests;
  const openings = [
    requests.openVirtualConsole,
    requests.openOrlanMini,
    requests.openUserMenusWindow,
    () => openCompanion({ url: 'http://page/' }),
  ];
  for (const openWindow of openings) {
    openWindow();
    const window = newest();
    window.endLoad();
    await settle();
    await Promise.all([window.minimize(), window.blur()]);
    openWindow();
    await settle();
    expect([newest(), window.state]).toEqual([window, { ...window.state, isMinimized: false, isFocused: true }]);
  }
});

test('a window that the browser has not opened in time gives its place to the next one', async () => {
  const { platform, requests, newest, settle } = open();
  const openNew = async (error: Error) => {
    requests.openVirtualConsole();
    newest().endLoad(error);
    await settle();
    return platform.windows.length;
  };
  expect(await openNew(new Error('The browser did not open a window.'))).toBe(2);
  // An open window shows by itself what is wrong with its address.
  expect(await openNew(new LoadError('ERR_CONNECTION_REFUSED', 'no answer'))).toBe(3);
  expect(await openNew(new Error('unused'))).toBe(3);
});

test('a window that cannot be made is answered with its message', () => {
  const { platform, requests } = open();
  vi.spyOn(platform, 'createWindow');
  const host = { platform, clock: new ManualClock(), getConfig: () => RECORDS };
  const failing = createChildWindows({
    ...host,
    createChildWindow() {
      throw new Error('no');
    },
  }).requests;
  expect(requests.openUserMenusWindow()).toBeUndefined();
  expect([failing.openVirtualConsole(), failing.openOrlanMini(), failing.openUserMenusWindow()]).toEqual([
    { code: 101, message: '打开虚拟控台窗口失败', data: {} },
    { code: 101, message: '打开 Orlan Mini 设置窗口失败', data: {} },
    { code: 101, message: '打开用户手册窗口失败', data: {} },
  ]);
});

test('an export of the companion program that fails is told by the name of its file', async () => {
  const { platform, clock, newest } = open();
  openStore(makeFolder());
  const headers = { 'Content-Disposition': 'attachment; filename="page1.tar.gz"' };
  const companion = createServer((request, response) => {
    response.writeHead(request.url?.endsWith('gone') ? 404 : 200, request.url?.endsWith('gone') ? {} : headers);
    response.end('buttons');
  }).listen(0, '127.0.0.1');
  onTestFinished(() => void companion.close());
  await expect.poll(() => companion.listening).toBe(true);
  platform.dialogs.showSaveDialog = async () => '/no/such/folder/mine.companionconfig';
  const host = { platform, clock, getConfig: () => RECORDS, createChildWindow: platform.createWindow.bind(platform) };
  createCompanionWindows({ ...host, isConsoleRuntime: () => false }).requests.openCompanion({ url: 'http://page/' });

  for (const page of ['1', 'gone']) {
    const url = `http://127.0.0.1:${(companion.address() as AddressInfo).port}/instance/export/page/${page}`;
    expect(newest().pageRules?.judgeWindow?.(url)).toBe('refuse');
    await expect.poll(() => platform.errorBoxes.length).toBe(page === '1' ? 1 : 2);
  }
  expect(platform.errorBoxes).toEqual([
    ['mine.companionconfig', expect.stringContaining('ENOENT')],
    ['*.companionconfig', expect.stringContaining('404')],
  ]);
});

test('the page of a device cannot have the shell ask a device service for anything', async () => {
  const { platform, clock, newest } = open();
  const asked: unknown[] = [];
  const service = createServer(({ url }, response) => {
    asked.push(url);
    response.end();
  }).listen(0, '127.0.0.1');
  onTestFinished(() => void service.close());
  await expect.poll(() => service.listening).toBe(true);
  const host = { platform, clock, getConfig: () => RECORDS, createChildWindow: platform.createWindow.bind(platform) };
  createCompanionWindows({ ...host, isConsoleRuntime: () => false }).requests.openCompanion({ url: 'http://page/' });
  const command = 'vesko/v1/cabinet/coefficient?param={"path":"/home/show.vprj"}';
  const { port } = service.address() as AddressInfo;
  const verdicts = [
    `${command}&also=export/page`,
    `${command}#export/page`,
    `vesko/v1/export/page/1`,
    `export/page/..%2f..%2f${command}`,
  ].map((path) => newest().pageRules?.judgeWindow?.(`http://127.0.0.1:${port}/${path}`));
  expect(verdicts).toEqual(['open', 'open', 'open', 'open']);
  // Any request of the shell would have come before this one.
  await (await fetch(`http://127.0.0.1:${port}/last`)).text();
  expect(asked).toEqual(['/last']);
});

test('only the window that exported buttons is told to place them, and never gets older ones', async () => {
  const { platform, clock, newest } = open();
  openStore(makeFolder());
  const host = { platform, clock, getConfig: () => RECORDS, createChildWindow: platform.createWindow.bind(platform) };
  const { openCompanion } = createCompanionWindows({ ...host, isConsoleRuntime: () => true }).requests;
  const windows = Object.values(CompanionWindowType).map((isCompanionTag) => {
    openCompanion({ url: 'http://page/', isCompanionTag });
    return newest();
  });
  const [setting, manager] = windows;
  const folder = getAppTempSubdir('plugIn');
  mkdirSync(folder, { recursive: true });
  const earlier = ['page1', 'page2'].map((name) => join(folder, `${name}.companionconfig`));
  for (const path of earlier) writeFileSync(path, 'buttons of an export that went to no disk');
  expect(await manager?.pageRules?.placeDownload?.('page1', Promise.resolve())).toBe(earlier[0]);
  expect(earlier.filter(existsSync)).toEqual([]);
  expect([setting?.posted, manager?.posted]).toMatchObject([[], [{ content: { tag: 'download', fileName: 'page1' } }]]);
});

test('a quit tells which download of a companion page it has cancelled', async () => {
  const { platform, clock, newest } = open();
  openStore(makeFolder());
  const host = { platform, clock, getConfig: () => RECORDS, createChildWindow: platform.createWindow.bind(platform) };
  createCompanionWindows({ ...host, isConsoleRuntime: () => false }).requests.openCompanion({ url: 'http://page/' });
  let cancel = (_: Error) => {};
  const ended = new Promise<void>((_, reject) => {
    cancel = reject;
  });
  expect(await newest().pageRules?.placeDownload?.('show.log', ended)).toBeUndefined();
  const finished = finishWriting(clock, 1000);
  cancel(new Error('cancelled'));
  await finished;
  expect(getStore().get('unsavedFiles')).toEqual([{ path: 'show.log', reason: 'cancelled' }]);
});

test('the main page has 15 s to answer the small-device page, and is asked only while it is there', async () => {
  const { clock, main, requests } = open();
  const late = requests.orlanminiGetPCUUID().catch(String);
  const refused = requests.orlanminiGetLocalTokenBySn('A').catch(String);
  const answered = requests.orlanminiGetSourceId();
  expect(main.posted).toMatchObject([
    { content: { requestId: 1, action: MainPageQuestion.getPcUuid, payload: {} } },
    { content: { requestId: 2, action: MainPageQuestion.token, payload: { sn: 'A' } } },
    { content: { requestId: 3 } },
  ]);
  requests.orlanminiMainIpcResponse({ requestId: 3, result: 'id' });
  requests.orlanminiMainIpcResponse({ requestId: 2, error: 'unknown device' });
  await clock.advance(15_000);
  requests.orlanminiMainIpcResponse({ requestId: 1, result: 'too late' });
  expect(await Promise.all([late, refused, answered])).toEqual([
    'Error: orlanmini main ipc timeout',
    'Error: unknown device',
    'id',
  ]);

  await main.destroy();
  await expect(requests.orlanminiGetPCUUID()).rejects.toThrow('main window not found');
});

test('the small-device window learns the look each time it comes forward, unless there is none', async () => {
  const { clock, main, requests, newest } = open();
  requests.openOrlanMini();
  newest().endLoad();
  await clock.advance(1000);
  expect(main.posted).toHaveLength(3);
  requests.orlanminiMainIpcResponse({ requestId: 1, result: { theme: 9 } });
  requests.orlanminiMainIpcResponse({ requestId: 2 });
  await clock.advance(0);
  expect(newest().posted).toMatchObject([{ content: { type: 'full', data: { theme: 9 } } }]);
  await newest().blur();
  requests.openOrlanMini();
  await clock.advance(1000);
  expect([main.posted.length, newest().state.isFocused]).toEqual([6, true]);
});

test.for([
  [-10, 400, 0],
  [1700, 400, 1520],
  [100, 400, 100],
  [50, 2400, 0],
] as const)('a window dragged to x = %i that is %i wide lies at %i', async ([x, width, kept]) => {
  const { platform } = open();
  const window = platform.createWindow({ x: 0, y: 0, width, height: 300 });
  limitWindowMovePosition(platform, window);
  const place = vi.spyOn(window, 'setBounds');
  await window.move(x, 10);
  expect([window.bounds.x, place.mock.calls.length]).toEqual([kept, kept === x ? 1 : 2]);
});
