import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { NOTES, SERVED_REQUESTS } from '../core/back/bridgeProtocol';
import { fullScreenCb } from '../core/back/pageMessages';
import { display } from '../tests/support/FakePlatform';
import { connectBridge, readShellLog, startFakeShell } from '../tests/support/shellInProcess';

async function startWithBridge() {
  const shell = await startFakeShell();
  return { ...shell, bridge: connectBridge(shell.main) };
}

test('the bridge has 115 members', async () => {
  const { bridge } = await startWithBridge();
  expect([Object.keys(bridge).length, SERVED_REQUESTS.length, NOTES.length]).toEqual([115, 90, 17]);
});

test('a page cannot change the bridge or what it tells others', async () => {
  const { bridge } = await startWithBridge();
  bridge.config.supportLang?.push('xx');
  bridge.getConfig().runtime = 'xx';
  expect(bridge.getConfig()).toEqual({ runtime: 'pc', supportLang: ['us'] });
  expect(() => Object.assign(bridge, { winClose: null })).toThrow();
});

test('each subscription gets each message once, whatever the others do', async () => {
  const { bridge, main } = await startWithBridge();
  const [callback, onBroadcast] = [vi.fn(), vi.fn()];
  const send = async () => bridge.sendTo(await bridge.getBrowserWindow(1), 'news', 7);
  bridge.msg('news', () => {
    throw new Error('a broken view');
  });
  const remove = bridge.msg('news', callback);
  bridge.msg('news', callback);
  bridge.onMainSendMsg(onBroadcast);

  await send();
  remove();
  remove();
  await send();
  await bridge.sendTo(await bridge.getBrowserWindow(4), 'news', 7);
  fullScreenCb(main, true, 'win32');
  fullScreenCb(main, false, 'darwin');
  bridge.removeAllListeners();
  await send();
  fullScreenCb(main, true, 'darwin');
  expect(callback).toHaveBeenCalledTimes(3);
  expect(onBroadcast.mock.calls).toEqual([[{ type: 'fullScreenState', data: false }]]);
});

test('replies find their own request, in whatever order they come', async () => {
  const { bridge, platform } = await startWithBridge();
  let choose = (_: string[]) => {};
  const dialog = vi
    .spyOn(platform.dialogs, 'showOpenDialog')
    .mockReturnValue(new Promise((resolve) => (choose = resolve)));
  const slow = bridge.selectFiles({ defaultPath: '', filters: [{ name: '', extensions: [] }] });
  expect(await bridge.getRuntimeApp()).toBe('vesko-ec');
  choose(['/a']);
  expect(await slow).toEqual({ code: 0, message: '读取成功!', data: { fileList: ['/a'] } });
  expect(dialog.mock.calls).toEqual([[{}]]);

  dialog.mockRejectedValue(new Error('no window'));
  expect(await bridge.selectFiles()).toEqual({ code: 199, message: '打开文件选择器失败: no window', data: {} });
});

test('winResize halves the window, but not while the companion view is open', async () => {
  const { bridge, main } = await startWithBridge();
  await bridge.winOpenWindowState({ key: 'companion', state: true });
  await bridge.winResize(true);
  expect(main.bounds.width).toBe(1920);
  await bridge.winOpenWindowState({ key: 'companion', state: false });
  await bridge.winResize(true);
  expect([main.bounds.width, main.now.resizable, await bridge.getFullScreenState()]).toEqual([960, false, false]);
});

test('half of the screen ends at its lower edge, although the title bar has pushed the page down', async () => {
  const { bridge, main } = await startWithBridge();
  main.bounds.y = 20;
  await bridge.winResize(true);
  expect(main.bounds).toMatchObject({ width: 960, height: 1060 });
});

test('half of a screen that stands below another one keeps its height', async () => {
  const { bridge, main, platform } = await startWithBridge();
  const below = display('');
  below.bounds.y = 1080;
  platform.displays = [display(''), below];
  main.bounds.y = 1100;
  await bridge.winResize(true);
  expect(main.bounds).toMatchObject({ y: 1100, width: 960, height: 1060 });
});

test('winRestore gives a window that fills the display its own size back, and first brings up a minimized one', async () => {
  const { bridge, main } = await startWithBridge();
  await bridge.winMax();
  await bridge.winMin();
  await bridge.winRestore();
  expect(main.state).toMatchObject({ isMinimized: false, isMaximized: true });
  await bridge.winRestore();
  expect(main.state.isMaximized).toBe(false);
});

test('only web addresses are handed to the system, and no unlisted command runs', async () => {
  const { bridge, platform } = await startWithBridge();
  await bridge.openUrlInBrowser({ url: 'https://example.com/a' });
  for (const url of ['file:///bin/sh', '--help']) await expect(bridge.openUrlInBrowser({ url })).rejects.toThrow();
  expect(platform.opened).toEqual(['https://example.com/a']);
  expect(await bridge.nodeCMD(['echo', 'hi'], 'reply')).toBe(false);
});

test('setLog writes the levels that are named in capitals, from info upwards', async () => {
  const { bridge, run } = await startWithBridge();
  const lines: Parameters<typeof bridge.setLog>[] = [
    ['warn', 'page a'],
    ['DEBUG', 'page b'],
    [{ level: 'ERROR' }, 'page %s', 'c'],
    [undefined, 'page d'],
  ];
  for (const line of lines) expect(await bridge.setLog(...line)).toBe(true);
  await expect
    .poll(() => readShellLog(run).match(/\[\w+] default - page .*/g))
    .toEqual(['[ERROR] default - page %s c', '[INFO] default - page d']);
});

test('writeLogFile keeps its file between requests and stays inside its folder', async () => {
  const { bridge, run } = await startWithBridge();
  const write = (msg: string, request = {}) => bridge.writeLogFile({ textArray: [{ msg }], ...request });
  const fileName = 'tests/today.log';
  const results = await Promise.all([
    write('gone', { fileName }),
    write('one', { fileName, isClear: true }),
    write('refused', { fileName: '../outside.log' }),
    write('refused', { appType: 'nowhere' }),
    write('two'),
  ]);
  expect(results.map(({ code }) => code)).toEqual([0, 0, -1, -1, 0]);
  expect(readFileSync(join(run.folder, 'Documents', fileName), 'utf8')).toMatch(
    /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d one\n.{19} two\n$/,
  );
});
