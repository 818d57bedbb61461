import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startHosted } from '../support/hostedConsole';
import { writeFiles } from '../support/isolatedRun';
import { findPage, listWindows } from '../support/runningConsole';
import { getShellLogPath } from '../support/shellInProcess';
import { handsOn } from '../support/show/hands';

const readTitle = (page: Page) => page.$eval('h1', (heading) => heading.textContent);

test('the manual opens beside the console, and its own buttons close it', async () => {
  const { run, clock, browser, openConsole } = await startHosted();
  const { page } = await openConsole();
  await handsOn(page).click('#manual');
  const manual = await findPage(browser, 'user-manual', '.user-manual table');
  expect(await readTitle(manual)).toBe('User manual');
  const areShown = () => manual.$$eval('.user-manual img', (all) => all.every((image) => image.naturalWidth > 0));
  await expect.poll(areShown).toBe(true);
  // A page that is too busy to answer is named in a later line.
  async function readMemoryLog(): Promise<string> {
    await clock.advance(5000);
    return readFileSync(getShellLogPath(run).replace('Default', 'Memory'), 'utf8');
  }
  await expect.poll(readMemoryLog).toMatch(/"privateBytes":"[\d.]+ MB".*"url":"[^"]+\/web\/veskos\/index.html/);

  await handsOn(page).click('#manual');
  expect(listWindows(browser)).toHaveLength(2);
  await manual.click('.window-title-bar button:last-child').catch(() => {});
  await expect.poll(() => listWindows(browser)).toHaveLength(1);
});

test('only the small-device window learns tokens, from the main page, and follows its look', async () => {
  const { clock, browser, openConsole } = await startHosted();
  const { page } = await openConsole();
  await page.evaluate(() => localStorage.setItem('device-token-map', '{"A":"secret"}'));
  const ask = (asker: Page) => asker.evaluate(() => window.desktopBridge?.orlanminiGetLocalTokenBySn('A'));
  await expect(ask(page)).rejects.toThrow('not for this window');

  await page.evaluate(() => window.desktopBridge?.openOrlanMini({ x: 0, y: 0 }));
  const small = await findPage(browser, 'orlanmini', '.window-title-bar');
  expect(await ask(small)).toBe('secret');
  const readComputer = () => small.evaluate(() => window.desktopBridge?.orlanminiGetPCUUID());
  // The window gives the computer a name where it has none.
  await expect.poll(readComputer).toMatch(/^[\w-]{36}$/);
  await small.evaluate(() => window.desktopBridge?.orlanminiSetPCUUID('pc-1'));
  expect(await readComputer()).toBe('pc-1');

  await page.evaluate(() => window.desktopBridge?.openOrlanMini());
  await clock.advance(1000);
  const readLanguage = () => small.evaluate(() => document.documentElement.lang);
  await expect.poll(readLanguage).toBe('en-US');

  // A language that is chosen here is only for this window.
  await handsOn(small).click('.window-title-bar .ant-select');
  await handsOn(small).click('.ant-select-item-option[title="한국어"]');
  await expect.poll(readLanguage).toBe('ko-KR');
  await page.reload();
  await expect.poll(() => page.evaluate(() => document.documentElement.lang)).toBe('en-US');
  await page.evaluate(() => window.desktopBridge?.openOrlanMini());
  await clock.advance(1000);
  expect(await readLanguage()).toBe('ko-KR');
});

/** Starts a companion program, whose page offers its buttons as a file. */
async function startCompanion() {
  const requests: string[] = [];
  const server = createServer(({ url = '' }, response) => {
    requests.push(url);
    const headers = { 'Content-Disposition': 'attachment; filename="page1.tar.gz"' };
    if (url.includes('export/page') || url === '/plain') response.writeHead(200, headers).end('buttons');
    else response.writeHead(200, { 'Content-Type': 'text/html' }).end('<a id="other">Companion</a>');
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close().closeAllConnections());
  return { requests, origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}` };
}

test.for(['pc', 'skelda'])('buttons that the companion page exports are saved on a %s', async (runtime) => {
  const chosen = vi.fn(async () => undefined as string | undefined);
  if (runtime !== 'pc') vi.stubEnv('VESKO_RUNTIME', runtime);
  const { run, browser, openConsole } = await startHosted({ dialogs: { showSaveDialog: chosen } });
  const { origin } = await startCompanion();
  const target = join(run.folder, 'Documents', 'mine.companionconfig');
  writeFiles(run.folder, { 'Documents/other': '' });
  chosen.mockResolvedValue(target);

  const { page } = await openConsole();
  await page.evaluate(() => window.desktopBridge?.openCompanion({ isCompanionTag: 'companionManager' }));
  const companion = await findPage(browser, 'companion-manage', '.window-title-bar');
  const downloads = companion.evaluate(
    () =>
      new Promise((resolve) =>
        window.desktopBridge?.msg('FROM_VESKO_TO_PLUG_IPC_MESSAGE', (message) => {
          // The console may also tell this window of its project meanwhile.
          if ((message as { tag?: string }).tag === 'download') resolve(message);
        }),
      ),
  );
  // The driver of this test holds a new window up, and the page with it if that can reach the window.
  await companion.evaluate((url) => void open(url, '_blank', 'noopener'), `${origin}/instance/export/page/1`);

  const saved = runtime === 'pc' ? target : join(run.folder, 'temp/vesko-ec/plugIn/page1.tar.gz.companionconfig');
  await expect.poll(() => existsSync(saved) && readFileSync(saved, 'utf8')).toBe('buttons');
  if (runtime === 'pc') {
    expect(chosen.mock.calls).toEqual([
      [
        expect.objectContaining({ defaultPath: expect.stringMatching(/page1$/) }),
        expect.objectContaining({ id: expect.any(Number) }),
      ],
    ]);
    downloads.catch(() => {});
    // Any other file is downloaded in the usual way.
    await companion.evaluate((url) => location.assign(url), `${origin}/plain`);
    await expect.poll(() => existsSync(join(run.folder, 'Downloads/page1.tar.gz'))).toBe(true);
  } else {
    expect(await downloads).toMatchObject({ tag: 'download', fileName: 'page1.tar.gz' });
  }
  await expect.poll(() => listWindows(browser)).toHaveLength(2);
});
