import { setTimeout as sleep } from 'node:timers/promises';
import { test } from 'vitest';
import { startHosted } from '../support/hostedConsole';
import { verbsOn } from '../support/show/verbs';
import { flood, REPORTS_PER_SECOND, recordOneSecond } from './floodOfReports';
import { median } from './measure';
import { readThreadClock } from './threadClock';
import { timeUntilQuiet } from './timeUntilQuiet';

const EXTRA_DEVICES = 56;
const FLOOD_SECONDS = 5;
const ROUNDS = 3;
/** How long it takes until a page that has drawn all reports is quiet again. */
const REST_MS = 2000;
/** How many requests loading sends at once while nobody waits for a device. */
const LOADING_CONNECTIONS = 2;

declare const probe: {
  dropsReports: boolean;
  lastHeardMs: number;
  requests: { url: string; options?: RequestInit; sentMs: number; answeredMs: number }[];
};

/** Counts and times what the page receives. It runs in the page before the page's own scripts. */
function installProbe(): void {
  const found: typeof probe = { dropsReports: false, lastHeardMs: 0, requests: [] };
  Object.assign(globalThis, { probe: found });
  const underWay = new Map<number, (typeof found.requests)[number]>();
  globalThis.Worker = class extends Worker {
    constructor(...details: ConstructorParameters<typeof Worker>) {
      super(...details);
      this.addEventListener('message', (event) => {
        const answered = event.data?.result && underWay.get(event.data.id);
        if (answered) answered.answeredMs = performance.now();
        if (event.data?.type !== 'REPORTS') return;
        found.lastHeardMs = performance.timeOrigin + performance.now();
        if (found.dropsReports) event.stopImmediatePropagation();
      });
    }
    /** The thread that sends the page's requests is followed too, once it runs. */
    override postMessage(message: { id: number; request?: RequestInit & { url: string } }, ...others: []) {
      if (message.request?.url) {
        const { url, ...options } = message.request;
        const request = { url, options, sentMs: performance.now(), answeredMs: Number.NaN };
        found.requests.push(request);
        underWay.set(message.id, request);
      }
      super.postMessage(message, ...others);
    }
  };
  const { fetch } = globalThis;
  globalThis.fetch = async (url, options) => {
    const request = { url: String(url), options, sentMs: performance.now(), answeredMs: Number.NaN };
    found.requests.push(request);
    const reply = await fetch(url, options);
    request.answeredMs = performance.now();
    return reply;
  };
}

test('60 devices on the operating page', async () => {
  const reports = recordOneSecond(EXTRA_DEVICES);
  const { page, simulator } = await (await startHosted()).openConsole({ extraDevices: EXTRA_DEVICES });
  // No live pictures are sent, because decoding them would take most of the processor.
  simulator.service.faults.add({ kind: 'streamRefusal' });
  const { enter, goTo } = verbsOn(page);
  await page.evaluateOnNewDocument(installProbe);
  await timeUntilQuiet(simulator, async () => {
    await page.reload();
    await enter('SIM30006A');
    await goTo('/editor');
  });

  const loading = await page.evaluate(async (connections) => {
    const known = new Set<string>();
    const loads = probe.requests.filter(({ url, options }) => {
      const name = `${options?.method} ${url} ${JSON.stringify(options?.body)} ${new Headers(options?.headers).get('ip')}`;
      return url.includes('/vesko/v1/') && !known.has(name) && known.add(name);
    });
    const first = loads[0]?.sentMs ?? Number.NaN;
    const ourMs = Math.max(...loads.map(({ answeredMs }) => answeredMs || 0)) - first;
    const left = [...loads];
    const startMs = performance.now();
    const ask = async () => {
      for (let next = left.shift(); next; next = left.shift()) {
        await fetch(next.url, { ...next.options, signal: undefined }).then(
          (reply) => reply.text(),
          () => {},
        );
      }
    };
    await Promise.all(Array.from({ length: connections }, ask));
    return { count: loads.length, ourMs, bareMs: performance.now() - startMs };
  }, LOADING_CONNECTIONS);
  console.log(
    `loading 60 devices, against the same ${loading.count} requests by bare fetch: ` +
      `${(loading.ourMs / loading.bareMs).toFixed(2)} x (${loading.ourMs.toFixed(0)} ms against ${loading.bareMs.toFixed(0)} ms)`,
  );

  const clock = await readThreadClock(page);
  const measure = async (dropsReports: boolean) => {
    await page.evaluate((drops) => void Object.assign(probe, { dropsReports: drops }), dropsReports);
    const startMs = await clock.readBusyMs();
    await flood(simulator, reports, FLOOD_SECONDS);
    const sentMs = performance.timeOrigin + performance.now();
    await sleep(REST_MS);
    const backlogMs = (await page.evaluate(() => probe.lastHeardMs)) - sentMs;
    return { perReportMs: ((await clock.readBusyMs()) - startMs) / (FLOOD_SECONDS * REPORTS_PER_SECOND), backlogMs };
  };
  type Measured = Awaited<ReturnType<typeof measure>>;
  const rounds: [ours: Measured, dropped: Measured][] = [];
  for (let round = 0; round < ROUNDS; round++) rounds.push([await measure(false), await measure(true)]);
  const medianOf = (read: (ours: Measured, dropped: Measured) => number) =>
    median(rounds.map(([ours, dropped]) => read(ours, dropped)));
  // Receiving costs the page something too, and a busy machine delays the service itself: the dropped reports tell both.
  const ownMs = medianOf((ours, dropped) => ours.perReportMs - dropped.perReportMs);
  const backlogMs = medianOf((ours, dropped) => ours.backlogMs - dropped.backlogMs);
  console.log(
    `1,000 reports a second with 60 devices, time per report beyond receiving it: ${(ownMs * 1000).toFixed(0)} µs, ` +
      `behind after ${FLOOD_SECONDS} s: ${Math.max(0, backlogMs).toFixed(0)} ms`,
  );
});
