import { once } from 'node:events';
import { createServer } from 'node:https';
import { text } from 'node:stream/consumers';
import puppeteer from 'puppeteer-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { openStore } from '../../core/store';
import { getUserDataPath } from '../../core/userDataPath';
import { findBrowser } from '../../platform/chromium/findBrowser';
import { getWellKnownFolder } from '../../platform/wellKnownFolders';
import { createCertificate } from '../../simulator/server/createCertificate';
import { openRequest } from '../../utils/deviceServiceEndpoint';
import { getPageCookie } from '../../utils/staticResourceServer/pageKey';
import { claimRun } from '../support/isolatedRun';
import { allowAttaching, attach, findConsolePage, startConsole } from '../support/runningConsole';
import { readShellLog } from '../support/shellInProcess';
import { compare, timeOf } from './measure';

const PATIENCE = { timeout: 60_000, interval: 5 };

test('start', async () => {
  async function ours() {
    const run = await claimRun();
    allowAttaching(run);
    const start = performance.now();
    const running = startConsole(run);
    // The page has its window come forward. Nothing is attached before, since that would slow the page down.
    await vi.waitUntil(() => readShellLog(run).includes('[splash] dismiss'), PATIENCE);
    const ms = performance.now() - start;
    await findConsolePage(await attach(run));
    running.signal('SIGINT');
    await running.exited;
    return ms;
  }
  async function bare() {
    const start = performance.now();
    const browser = await puppeteer.launch({
      executablePath: findBrowser(),
      pipe: true,
      args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
    });
    await (await browser.pages())[0]?.evaluate('1');
    const ms = performance.now() - start;
    await browser.close();
    return ms;
  }
  await compare('npm start to an interactive page, against the browser with an empty page', 5, ours, bare);
});

test('bridge', async () => {
  const CALLS = 500;
  const run = await claimRun();
  allowAttaching(run);
  startConsole(run);
  const browser = await attach(run);
  const page = await findConsolePage(browser);
  const driver = await page.createCDPSession();

  const callBridge = () =>
    page.evaluate(async (calls) => {
      for (let call = 0; call < calls; call++) await window.desktopBridge?.getRuntimeApp();
    }, CALLS);
  async function callDriver() {
    for (let call = 0; call < CALLS; call++) await driver.send('Runtime.evaluate', { expression: '1' });
  }
  const perCall = (work: () => Promise<void>) => async () => (await timeOf(work)) / CALLS;
  await compare(
    'a bridge call, against a round trip of the browser driver',
    7,
    perCall(callBridge),
    perCall(callDriver),
  );
});

test('page server', async () => {
  const run = await claimRun();
  const body = Buffer.alloc(2 ** 20, 'x');
  const service = createServer(createCertificate('127.0.0.1'), (_, response) => response.end(body));
  await once(service.listen(run.ports.https, '127.0.0.1'), 'listening');
  onTestFinished(() => void service.close().closeAllConnections());
  startConsole(run, { env: { VESKO_SIMULATOR: 'off' } });
  await vi.waitUntil(() => readShellLog(run).includes('cache warm finished'), PATIENCE);

  openStore(getUserDataPath(getWellKnownFolder('appData', run.folder), 'vesko-ec'));
  const { name, value } = getPageCookie();
  const headers = { cookie: `${name}=${value}` };
  const fetchFrom = (origin: string) => () =>
    timeOf(async () => {
      const [reply] = await once(openRequest(new URL(`${origin}/vesko/v1/big`), { headers }).end(), 'response');
      expect((await text(reply)).length).toBe(body.length);
    });
  const [proxied, direct] = [`http://127.0.0.1:${run.ports.page}`, `https://127.0.0.1:${run.ports.https}`];
  await compare(
    'a 1 MB reply through the page server, against the same fetched directly',
    200,
    fetchFrom(proxied),
    fetchFrom(direct),
  );
});
