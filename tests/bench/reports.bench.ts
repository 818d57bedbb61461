import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { THROTTLED_TAGS } from '../../web/veskos/device/reports/throttles';
import { readText, startHosted } from '../support/hostedConsole';
import { flood, recordOneSecond } from './floodOfReports';
import { median } from './measure';
import { timeUntilQuiet } from './timeUntilQuiet';

const EXTRA_DEVICES = 56;
const KEY_PAUSE_MS = 150;

declare const probe: { heard: Record<number, number>; longestBlockMs: number; keyTimesMs: number[] };

/** Measures how long the page's thread is blocked. It runs in the page before the page's own scripts. */
function installProbe(): void {
  const found: typeof probe = { heard: {}, longestBlockMs: 0, keyTimesMs: [] };
  Object.assign(globalThis, { probe: found });
  globalThis.Worker = class extends Worker {
    constructor(...details: ConstructorParameters<typeof Worker>) {
      super(...details);
      this.addEventListener('message', ({ data }) => {
        if (data?.type === 'REPORTS')
          for (const { tag } of data.payload) found.heard[tag] = (found.heard[tag] ?? 0) + 1;
      });
    }
  };

  let lastTick = performance.now();
  setInterval(() => {
    found.longestBlockMs = Math.max(found.longestBlockMs, performance.now() - lastTick);
    lastTick = performance.now();
  }, 5);
  addEventListener('keydown', ({ timeStamp }) =>
    requestAnimationFrame(() => setTimeout(() => found.keyTimesMs.push(performance.now() - timeStamp))),
  );
}

async function typeUntil(page: Page, end: Promise<unknown>): Promise<void> {
  let isOver = false;
  void end.finally(() => (isOver = true));
  await page.focus('#device-search');
  while (!isOver) {
    for (const key of ['l', 'Space', '1', 'Backspace', 'Backspace', 'Backspace'] as const) {
      await page.keyboard.press(key);
      await sleep(KEY_PAUSE_MS);
    }
  }
}

test('60 devices and 1,000 reports a second', async () => {
  const reports = recordOneSecond(EXTRA_DEVICES);
  const { page, simulator } = await (await startHosted()).openConsole({ extraDevices: EXTRA_DEVICES });
  await page.evaluateOnNewDocument(installProbe);
  const loadingMs = await timeUntilQuiet(simulator, () => page.reload());
  console.log(`60 devices are loaded in ${(loadingMs / 1000).toFixed(1)} s`);
  const driver = await page.createCDPSession();
  await driver.send('Performance.enable');

  async function readClocks() {
    const { metrics } = await driver.send('Performance.getMetrics');
    const read = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN;
    return { busy: read('TaskDuration'), now: read('Timestamp') };
  }

  async function measure(seconds: number) {
    await page.evaluate(() => void Object.assign(probe, { heard: {}, longestBlockMs: 0, keyTimesMs: [] }));
    const before = await readClocks();
    const flooding = flood(simulator, reports, seconds);
    const typing = typeUntil(page, flooding);
    const sent = await flooding;
    const after = await readClocks();
    await typing;

    const unthrottled = Object.fromEntries(Object.entries(sent).filter(([tag]) => !THROTTLED_TAGS[Number(tag)]));
    await expect.poll(() => page.evaluate(() => probe.heard), { timeout: 2000 }).toMatchObject(unthrottled);
    const { longestBlockMs, keyTimesMs } = await page.evaluate(() => probe);
    await driver.send('HeapProfiler.collectGarbage');
    const megabytes = (await driver.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
    return { busyShare: (after.busy - before.busy) / (after.now - before.now), longestBlockMs, keyTimesMs, megabytes };
  }

  const [warmUp, minute, afterwards] = [await measure(10), await measure(60), await measure(20)];
  const lastNaming = reports.findLast(({ body }) => JSON.stringify(body).includes('"Wall ')) ?? expect.unreachable();
  const name = JSON.stringify(lastNaming.body).match(/Wall \d+/)?.[0] ?? expect.unreachable();
  await page.keyboard.type(name);
  await expect.poll(() => readText(page, `[data-sn="${lastNaming.header.sn}"]`), { timeout: 2000 }).toContain(name);

  const { busyShare, longestBlockMs, keyTimesMs } = minute;
  console.log(
    [
      `60 devices, 1,000 reports a second for a minute, none lost: the page's thread is busy ${(busyShare * 100).toFixed(0)} %`,
      `longest block ${longestBlockMs.toFixed(0)} ms`,
      `key to picture ${median(keyTimesMs).toFixed(0)} ms (at worst ${Math.max(...keyTimesMs).toFixed(0)} ms)`,
      `memory before, after and 20 s on ${[warmUp, minute, afterwards].map(({ megabytes }) => megabytes.toFixed(1)).join(', ')} MB`,
    ].join('; '),
  );
});
