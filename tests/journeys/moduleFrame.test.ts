import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { A } from '../support/showBench';

/** What a module would reach in an ordinary worker of this page, and why it fails in its own. */
const listReaches = (page: Page) => [
  { reach: `fetch('${page.url()}', { mode: 'no-cors' })`, reason: 'Failed to fetch' },
  { reach: "new Promise((resolve) => { indexedDB.open('x').onsuccess = resolve; })", reason: 'is denied' },
  { reach: "Promise.resolve(eval('1'))", reason: 'Content Security Policy' },
];

const listModules = (page: Page) => page.workers().filter((worker) => worker.url().startsWith('blob:null'));

test('a module judges in a frame that reaches nothing, and one that fails there costs the page one question', async () => {
  const { page, service } = await openCanvasPage();
  const isJudging = () =>
    page.evaluate(
      (sn) => Reflect.get(window, '__RESOURCE_ASSESS_DEBUG__')?.getLayerAsser(sn)?.pluginEnable ?? false,
      A,
    );

  /** The device comes back, maybe with another plug-in. */
  async function reconnect(): Promise<void> {
    service.cause(A, 'condition', { online: 0 });
    await page.waitForSelector('.view-window .offline');
    service.cause(A, 'condition', { online: 1 });
    await page.waitForSelector('.view-window .offline', { hidden: true });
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
      const startMs = performance.now();
      const answer = await Reflect.get(window, '__RESOURCE_ASSESS_DEBUG__')?.getLayerAsser(sn)?.assessLayerResource([]);
      return { answer, frameCount, tookMs: performance.now() - startMs };
    }, A);

  await expect.poll(isJudging).toBe(true);
  expect((await ask()).answer).toEqual({ code: 0, data: [] });
  // Only a frame that has a process of its own is a target. One that uses up the memory then ends no other.
  expect(
    page
      .browser()
      .targets()
      .map((target) => target.url()),
  ).toContain('about:srcdoc');
  const [worker] = listModules(page);
  for (const { reach, reason } of listReaches(page)) {
    const options = { expression: reach, awaitPromise: true, allowUnsafeEvalBlockedByCSP: false };
    const answer = await worker?.client.send('Runtime.evaluate', options);
    expect(answer?.exceptionDetails?.exception?.description, reach).toContain(reason);
  }

  const others = listModules(page).length - 1;
  for (const fault of ['throwing', 'looping', 'hungry'] as const) {
    service.cause(A, 'assessPlugin', { fault });
    await reconnect();
    await expect.poll(isJudging, { message: fault }).toBe(true);
    const { answer, frameCount, tookMs } = await ask();
    expect(answer, fault).toBeNull();
    expect(tookMs, fault).toBeLessThan(2000);
    if (fault !== 'throwing') expect(frameCount, fault).toBeGreaterThan(10);
    expect(await isJudging(), fault).toBe(false);
    await expect.poll(() => listModules(page).length, { message: fault }).toBe(others);
  }
  await reconnect();
  expect(await isJudging()).toBe(false);
});
