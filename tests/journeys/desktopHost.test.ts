import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname, join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { TO_SHELL } from '../../platform/pageScript';
import { display } from '../support/FakePlatform';
import { readText, startHosted } from '../support/hostedConsole';
import { writeFiles } from '../support/isolatedRun';
import { findPage, getWindowMode, listWindows } from '../support/runningConsole';
import { getShellLogPath, readShellLog } from '../support/shellInProcess';

test('after 45 s of silence the splash says so, and its button quits', async () => {
  const { clock, browser, exit } = await startHosted();
  const splash = await findPage(browser, 'splash.html', '#loading:not([hidden])');
  expect(await readText(splash, '#notice')).toContain(`${new Date().getFullYear()} Brixholm`);
  expect(await splash.evaluate(() => 'desktopBridge' in window)).toBe(false);

  await clock.advance(44_999);
  expect(await splash.$('#silent[hidden]')).not.toBeNull();
  await clock.advance(1);
  await findPage(browser, 'serviceSilent', '#silent:not([hidden])');
  expect(listWindows(browser)).toHaveLength(1);
  await splash.click('#quit').catch(() => {});
  await expect.poll(() => exit.mock.calls).toEqual([[{ status: 0, relaunch: false, isQuitting: true }]]);
});

test('the key to the pages goes to no other program of this computer that a page asks', async () => {
  const { browser } = await startHosted();
  const stranger = createServer((_, response) => response.end());
  await once(stranger.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void stranger.close().closeAllConnections());
  const address = `http://127.0.0.1:${(stranger.address() as AddressInfo).port}/connections`;
  const splash = await findPage(browser, 'splash.html', '#loading');
  const asked = once(stranger, 'request');
  await splash.evaluate((url) => fetch(url, { mode: 'no-cors', credentials: 'include' }), address);
  const [{ headers }] = await asked;
  expect(headers).not.toHaveProperty('cookie');
});

test('the log of the memory names a window by the title that its page has given itself', async () => {
  const { run, clock, browser, openConsole } = await startHosted();
  const { page } = await openConsole();
  await page.click('#manual');
  const manual = await findPage(browser, '/user-manual/', 'h1');
  const log = join(dirname(getShellLogPath(run)), 'MemoryLog.log');
  await expect
    .poll(async () => {
      await clock.advance(5000);
      return readFileSync(log, 'utf8');
    })
    .toContain(`"title":"${await manual.title()}"`);
});

test('a page reaches its window, the log and other pages through the bridge, also after a reload', async () => {
  const { run, openConsole } = await startHosted();
  const { simulator, page } = await openConsole();

  await page.evaluate(() =>
    Object.assign(window, {
      sawKeys: [],
      onkeydown: (event: KeyboardEvent) => Reflect.get(window, 'sawKeys').push(event.key),
    }),
  );
  await page.keyboard.down('Control');
  await page.keyboard.press('z');
  expect(await page.evaluate('sawKeys')).toEqual(['Control', 'z']);
  await Promise.all([page.waitForNavigation(), page.keyboard.press('r')]);
  await page.keyboard.up('Control');

  const relayed = await page.evaluate(async () => {
    const bridge = window.desktopBridge as NonNullable<typeof window.desktopBridge>;
    const received = new Promise((resolve) => bridge.msg('hello', resolve));
    await bridge.sendTo(await bridge.getBrowserWindow(1), 'hello', {
      bytes: new Uint8Array([0, 255]),
      list: [undefined, '中'],
    });
    const { bytes, list } = (await received) as { bytes: Uint8Array; list: unknown[] };
    return [bytes instanceof Uint8Array && [...bytes], list.map(String), bridge.config.httpURL];
  });
  expect(relayed).toEqual([[0, 255], ['undefined', '中'], simulator.httpsUrl]);

  expect(await page.evaluate(() => navigator.storage.persisted()), 'the settings outlast a full disk').toBe(true);

  await page.evaluate(() => window.desktopBridge?.winSetSize(1300, 700));
  await expect.poll(() => page.evaluate(() => [outerWidth, outerHeight])).toEqual([1300, 700]);
  await page.evaluate(() => window.desktopBridge?.winResize(false));
  expect(await page.evaluate(() => window.desktopBridge?.getFullScreenState())).toBe(true);
  await page.evaluate(() => window.desktopBridge?.winRestore());
  await expect.poll(() => getWindowMode(page)).toBe('normal');
  await page.evaluate(() => window.desktopBridge?.winResize(true));
  expect(await getWindowMode(page)).toBe('normal');
  await expect.poll(() => page.evaluate(() => innerWidth)).toBe(960);

  await page.evaluate(() => window.desktopBridge?.setAccessibilitySupportEnabled(false));
  const readInputMode = () =>
    page.evaluate(() => {
      const field = document.body.appendChild(document.createElement('input'));
      field.inputMode = 'numeric';
      field.focus();
      const modes = [field.inputMode];
      field.blur();
      modes.push(field.inputMode);
      field.remove();
      return modes;
    });
  await expect.poll(readInputMode, { message: 'the system shows no keyboard of its own' }).toEqual(['none', 'numeric']);

  const reach = (url: string) => page.evaluate((address) => fetch(address).then((reply) => reply.status), url);
  expect(await reach(`${simulator.httpsUrl}/vesko/v1/vexhub/project`), "the service's own certificate").toBe(200);
  await expect(
    reach(`https://localhost:${run.ports.https}/vesko/v1/vexhub/project`),
    'the same under another name',
  ).rejects.toThrow();

  await page.evaluate(() => {
    for (let id = 1000; id < 1050; id++) console.error(`broken ${id}`);
    console.warn('harmless');
    return window.desktopBridge?.setLog('MARK', 'done');
  });
  await expect.poll(() => readShellLog(run)).toContain('done');
  expect(readShellLog(run).match(/broken \d+|harmless/g)).toEqual(['broken 1000', 'broken 1001', 'broken 1002']);
});

test('a page that was killed and then reloaded is sound again, so a second launch leaves the console alone', async () => {
  const { platform, openConsole } = await startHosted();
  const { page } = await openConsole();
  page.on('error', () => {});
  const [main] = platform.getAllWindows();
  // A page that is busy does not tell its process at the first reading.
  const readProcessId = async () => {
    await platform.getProcessMetrics();
    return main?.getProcessId();
  };
  await expect.poll(readProcessId).toBeDefined();
  process.kill(main?.getProcessId() as number, 'SIGKILL');
  await expect.poll(() => main?.isCrashed()).toBe(true);

  await (await page.createCDPSession()).send('Page.reload');
  await expect.poll(() => main?.isCrashed()).toBe(false);
});

test('the shortcuts of the console also work in its developer tools', async () => {
  const { browser, run, openConsole } = await startHosted();
  const { page } = await openConsole();
  await page.keyboard.down('Control');
  await page.keyboard.press('1');
  await page.keyboard.up('Control');
  const target = await browser.waitForTarget((one) => one.url().startsWith('devtools://'));
  const tools = await target.createCDPSession();
  const key = { key: '5', code: 'Digit5', windowsVirtualKeyCode: 53, modifiers: 2 };
  const reloaded = page.waitForNavigation();
  await vi.waitFor(
    async () => {
      for (const type of ['keyDown', 'keyUp'] as const) await tools.send('Input.dispatchKeyEvent', { type, ...key });
      expect(readShellLog(run)).toContain('The forced refresh shortcut key is triggered!');
    },
    { timeout: 20_000, interval: 500 },
  );
  await reloaded;
});

test('a file that is dropped beside its place opens no window over the console', async () => {
  const { browser, run, openConsole } = await startHosted();
  const { page } = await openConsole();
  writeFiles(run.folder, { 'stray.txt': 'stray' });
  const session = await page.createCDPSession();
  const files = [join(run.folder, 'stray.txt')];
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await session.send('Input.dispatchDragEvent', {
      type,
      x: 400,
      y: 300,
      data: { items: [], files, dragOperationsMask: 1 },
    });
  // The window of the file would be there before this one.
  const later = await browser.newPage();
  expect(browser.targets().filter((target) => target.url().startsWith('file:'))).toEqual([]);
  await later.close();
});

test('the lock screen is told to the page, once for all windows', async () => {
  const { platform, openConsole } = await startHosted();
  const { page } = await openConsole();
  const block = vi.spyOn(platform, 'blockSuspension').mockReturnValue(() => {});
  await page.evaluate(() => {
    Object.assign(window, { power: [] });
    window.desktopBridge?.msg('power-state', (state) => Reflect.get(window, 'power').push(state));
  });
  const session = await page.createCDPSession();
  const setLocked = (isLocked: boolean) =>
    session.send('Emulation.setIdleOverride', { isUserActive: true, isScreenUnlocked: !isLocked });
  await setLocked(true);
  await expect.poll(() => page.evaluate('power')).toEqual([{ status: 0 }]);
  await setLocked(false);
  await expect.poll(() => page.evaluate('power')).toEqual([{ status: 0 }, { status: 1 }]);
  expect(block).toHaveBeenCalledOnce();
});

test('a foreign site gets no bridge and reaches no device', async () => {
  const { run, openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const site = createServer((_, response) => response.writeHead(200, { 'Content-Type': 'text/html' }).end('<p>Hello'));
  await once(site.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void site.close().closeAllConnections());
  const answer = vi.spyOn(simulator.service, 'answer');

  await page.goto(`http://127.0.0.1:${(site.address() as AddressInfo).port}/`);
  expect(await page.evaluate((name) => ['desktopBridge', name].filter((key) => key in window), TO_SHELL)).toEqual([]);

  const opened = await page.evaluate(async (service) => {
    await fetch(`http://${service}/node/general`, { method: 'POST', mode: 'no-cors', body: '{}' });
    await new Promise((resolve) =>
      Object.assign(new Image(), { onerror: resolve, src: `http://${service}/node/summary` }),
    );
    return new Promise((resolve) =>
      Object.assign(new WebSocket(`ws://${service}/vexhub/ws`), {
        onopen: () => resolve(true),
        onerror: () => resolve(false),
      }),
    );
  }, `127.0.0.1:${run.ports.page}/vesko/v1`);
  expect(opened).toBe(false);
  // Requests of the console itself do not count: some may still have been under way when its page was left.
  expect(answer.mock.calls.filter(([{ headers }]) => headers['sec-fetch-site'] !== 'same-origin')).toEqual([]);
});

test('the file dialogs list folders and give paths', async () => {
  const { run, browser, openConsole } = await startHosted({ readDisplays: async () => [display('', 0, 1600, 900)] });
  const { page } = await openConsole();
  const documents = join(run.folder, 'Documents');
  writeFiles(documents, { 'shows/a.vprj': '', 'shows/<b>.VPRJ': '', 'shows/notes.txt': '', 'old.vprj': '' });
  const filters = [{ name: 'Project', extensions: ['vprj'] }];
  const listed = (dialog: Page) =>
    dialog.$$eval('[role=option] .name', (names) => names.map((name) => name.textContent));
  const findDialog = async () => findPage(browser, 'listbox', '[role=option]');
  const untilClosed = () => expect.poll(() => listWindows(browser)).toHaveLength(1);
  // The input may fail, because the window can be gone before the browser has confirmed it.
  const closing = (input: Promise<void>) => input.catch(() => {}).then(untilClosed);

  const chosen = page.evaluate((options) => window.desktopBridge?.selectFiles(options), {
    defaultPath: documents,
    filters,
    properties: ['multiSelections'],
  });
  let dialog = await findDialog();
  expect(await dialog.evaluate(() => screenX)).toBe((1600 - 820) / 2);
  expect(await listed(dialog)).toEqual(['shows', 'old.vprj']);
  await dialog.click('[role=option]', { count: 2 });
  await expect.poll(() => listed(dialog)).toEqual(['<b>.VPRJ', 'a.vprj']);
  await dialog.keyboard.press('ArrowDown');
  await dialog.keyboard.down('Shift');
  await dialog.keyboard.press('ArrowDown');
  await closing(dialog.click('#accept'));
  expect(await chosen).toMatchObject({
    code: 0,
    data: { fileList: [join(documents, 'shows/<b>.VPRJ'), join(documents, 'shows/a.vprj')] },
  });

  const saved = page.evaluate((options) => window.desktopBridge?.saveFile(options), { defaultPath: 'old', filters });
  dialog = await findDialog();
  await dialog.keyboard.press('Enter');
  await expect.poll(() => readText(dialog, '#notice')).toContain('old.vprj');
  await closing(dialog.click('#accept'));
  expect(await saved).toMatchObject({ code: 0, data: { filePath: join(documents, 'old.vprj') } });

  const cancelled = page.evaluate(() => window.desktopBridge?.selectFiles());
  await closing((await findDialog()).keyboard.press('Escape'));
  expect(await cancelled).toEqual({ code: 101, message: '用户取消选择!', data: {} });
});

test('the error box shows its text until the operator closes it', async () => {
  const { platform, browser } = await startHosted();
  const shown = platform.dialogs.showErrorBox('启动失败', '<b>text</b>');
  const box = await findPage(browser, 'data:', '#text:not(:empty)');
  expect([await box.title(), await readText(box, '#text')]).toEqual(['启动失败', '<b>text</b>']);
  await box.click('#accept').catch(() => {});
  expect(await shown).toBe(true);
});
