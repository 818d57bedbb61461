import { expect, test } from 'vitest';
import { addRequestLayer } from '../support/addRequestLayer';
import { claimRun } from '../support/isolatedRun';
import { allowAttaching, attach, findConsolePage, startConsole } from '../support/runningConsole';
import { compare, timeOf } from './measure';

async function openConsole() {
  const run = await claimRun();
  allowAttaching(run);
  startConsole(run);
  const page = await findConsolePage(await attach(run));
  await addRequestLayer(page);
  return { page, target: { ip: `${run.deviceNetwork}.11`, port: '8088' } };
}

test('requests, one after another', async () => {
  const { page, target } = await openConsole();
  const run = (way: 'sender' | 'fetch') => () =>
    timeOf(() =>
      page.evaluate(
        async (way, target) => {
          const ask = {
            sender: () => requestLayer.send('GET node/summary', {}, target),
            fetch: async () => (await fetch('/vesko/v1/node/summary', { headers: target })).json(),
          }[way];
          for (let count = 0; count < 1000; count++) if ((await ask()).code !== 0) throw new Error('refused');
        },
        way,
        target,
      ),
    );
  await compare('1,000 requests through the sender, against bare fetch', 3, run('sender'), run('fetch'));
});

test('requests, for minutes', async () => {
  const { page, target } = await openConsole();
  const driver = await page.createCDPSession();

  /** Sends requests for this time, and gives the page's memory in megabytes afterwards. */
  async function sendFor(seconds: number): Promise<number> {
    const failures = await page.evaluate(
      async (seconds, target) => {
        const intervalMs = 60_000 / 8000;
        const start = performance.now();
        const answers: Promise<boolean>[] = [];
        while (answers.length < (seconds * 1000) / intervalMs) {
          const waitMs = start + answers.length * intervalMs - performance.now();
          if (waitMs > 0) await new Promise((resolve) => setTimeout(resolve, waitMs));
          answers.push(requestLayer.send('GET node/summary', {}, target).then(({ code }) => code !== 0));
        }
        return (await Promise.all(answers)).filter(Boolean).length;
      },
      seconds,
      target,
    );
    expect(failures).toBe(0);
    await driver.send('HeapProfiler.collectGarbage');
    return (await driver.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
  }

  const megabytes = [await sendFor(10), await sendFor(60), await sendFor(60)];
  console.log(
    `8,000 requests a minute, page memory after 0, 1 and 2 minutes: ${megabytes.map((size) => size.toFixed(2)).join(', ')} MB`,
  );
}, 240_000);
