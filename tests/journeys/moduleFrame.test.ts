import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from 'puppeteer-core';
import { expect, test, vi } from 'vitest';
import { PLUGIN_FAULTS, type PluginFault } from '../../simulator/plugin/readPlugin';
import { openCanvasPage } from '../support/canvasPage';
import { A, B, MAIN } from '../support/showBench';

/** What a module might reach elsewhere, and why it fails in its own worker. */
const listReaches = (page: Page) => [
  { reach: `fetch('${page.url()}', { mode: 'no-cors' })`, reason: 'Failed to fetch' },
  { reach: "new Promise((resolve) => { indexedDB.open('x').onsuccess = resolve; })", reason: 'is denied' },
  { reach: 'Promise.resolve(document)', reason: 'document is not defined' },
  { reach: "Promise.resolve(eval('1'))", reason: 'Content Security Policy' },
];

const MAIN_SIZE = { width: 3840, height: 1080 };

/** A program that the newest Go has compiled. */
const NEWEST = createRequire(import.meta.url).resolve('esbuild-wasm/esbuild.wasm');

/** Has the page find a file at its own address. */
async function serveFile(page: Page, name: string, file: string): Promise<string> {
  const client = await page.createCDPSession();
  const body = readFileSync(file).toString('base64');
  client.on('Fetch.requestPaused', ({ requestId }) =>
    client.send('Fetch.fulfillRequest', { requestId, responseCode: 200, body }),
  );
  await client.send('Fetch.enable', { patterns: [{ urlPattern: `*/${name}*` }] });
  return new URL(`/${name}`, page.url()).href;
}

const listModules = (page: Page) => page.workers().filter((worker) => worker.url().startsWith('blob:null'));

test('a module judges in a frame that reaches nothing, and one that fails there costs the page one question', async () => {
  const { page, service, locateWindow, locateTile, holdSource } = await openCanvasPage();
  const preview = await locateWindow(MAIN, 'PVW', MAIN_SIZE);
  const answer = vi.spyOn(service, 'answer');
  const isJudging = (sn = A) =>
    page.evaluate(
      (one) => Reflect.get(window, '__RESOURCE_ASSESS_DEBUG__')?.getLayerAsser(one)?.pluginEnable ?? false,
      sn,
    );
  let fileUrl = '';
  page.on('response', (response) => {
    if (response.url().includes('.wasm')) fileUrl = response.url();
  });

  /** The device comes back with another plug-in. */
  async function exchangePlugin(fault: PluginFault | null): Promise<void> {
    fileUrl = '';
    service.cause(A, 'assessPlugin', { fault });
    service.cause(A, 'condition', { online: 0 });
    await page.waitForSelector('.view-window .offline');
    service.cause(A, 'condition', { online: 1 });
    await page.waitForSelector('.view-window .offline', { hidden: true });
    await expect.poll(() => fileUrl, { message: fault ?? 'sound' }).not.toBe('');
  }

  /** Asks the module, and counts the frames that the page can draw meanwhile. */
  const ask = () =>
    page.evaluate(async (sn) => {
      let frameCount = 0;
      const count = () => {
        frameCount++;
        requestAnimationFrame(count);
      };
      count();
      // The page's own clock, which is as late as the page on a busy machine.
      const tooLong = new Promise((resolve) => setTimeout(resolve, 2000, 'too late'));
      const asked = Reflect.get(window, '__RESOURCE_ASSESS_DEBUG__')?.getLayerAsser(sn)?.assessLayerResource([]);
      return { answer: await Promise.race([asked, tooLong]), frameCount };
    }, A);

  /** Starts a file as the device's module, and gives the reason why that fails. */
  const startFile = (file: string) =>
    page.evaluate(
      (sn, url) =>
        Reflect.get(window, '__RESOURCE_ASSESS_DEBUG__')
          ?.getLayerAsser(sn)
          ?.init(url, '')
          .then(
            () => 'started',
            (error: { details: { details: unknown } }) => String(error.details.details),
          ),
      A,
      file,
    );

  const countAssessments = () => answer.mock.calls.filter(([{ name }]) => name.includes('/assess/layers-')).length;

  for (const sn of [A, B]) await expect.poll(() => isJudging(sn)).toBe(true);
  expect((await ask()).answer).toEqual({ code: 0, data: [] });
  const [worker] = listModules(page);
  for (const { reach, reason } of listReaches(page)) {
    const options = { expression: reach, awaitPromise: true, allowUnsafeEvalBlockedByCSP: false };
    const answer = await worker?.client.send('Runtime.evaluate', options);
    expect(answer?.exceptionDetails?.exception?.description, reach).toContain(reason);
  }

  const others = listModules(page).length - 1;
  // This one is no module, so it runs to its end.
  expect(await startFile(await serveFile(page, 'newest.wasm', NEWEST))).toContain('the module has ended');
  for (const fault of PLUGIN_FAULTS) {
    await exchangePlugin(fault);
    if (fault !== 'incomplete') {
      await expect.poll(() => isJudging(), { message: fault }).toBe(true);
      const { answer, frameCount } = await ask();
      expect(answer, fault).toBeNull();
      if (fault === 'looping' || fault === 'hungry') expect(frameCount, fault).toBeGreaterThan(10);
    }
    // An empty answer counts for its question alone, so that module stays in use.
    const staysOpen = fault === 'silent';
    expect(await isJudging(), fault).toBe(staysOpen);
    if (!staysOpen) expect(await startFile(fileUrl), fault).toContain('has ended before');
    answer.mockClear();
    await holdSource(A, 'Camera 1', preview(60, 40));
    await expect.poll(countAssessments, { message: fault }).toBeGreaterThan(0);
    await page.mouse.move(...(await locateTile(A, 'Camera 1')));
    await page.mouse.up();
    await expect.poll(() => listModules(page).length, { message: fault }).toBe(staysOpen ? others + 1 : others);
  }

  // Each has a process of its own. One that ends for lack of memory takes no other with it.
  await exchangePlugin(null);
  await expect.poll(() => listModules(page).length).toBe(others + 1);
  const frame = page
    .browser()
    .targets()
    .find((target) => target.url() === 'about:srcdoc');
  void (await frame?.createCDPSession())?.send('Page.crash').catch(() => {});
  await expect.poll(() => listModules(page).length).toBe(others);
});
