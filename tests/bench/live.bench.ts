import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { expect, test, vi } from 'vitest';
import type { Picture } from '../../simulator/preview/Picture';
import type { Rectangle } from '../../web/common/geometry/shapes';
import { openPage } from '../support/operator';
import { median } from './measure';

const WATCHED_MS = 30_000;
const SLOWDOWN = 8;
const FIRST_TILE = '.source-tile canvas';

/** Each picture carries the time at which it was made, in black and white along its upper edge. */
const { code, toMs } = vi.hoisted(() => ({
  code: { bits: 16, side: 8, stepMs: 40 },
  toMs: (timeMs: number) => Date.now() - timeMs,
}));

/** When the streams began, by this machine's clock. */
let startMs = Number.POSITIVE_INFINITY;

vi.mock('../../simulator/preview/paintScene', async (importOriginal) => {
  const real = await importOriginal<typeof import('../../simulator/preview/paintScene')>();
  const stamp = (picture: Picture, { x, y }: Rectangle, timeMs: number) => {
    for (let bit = 0; bit < code.bits; bit++) {
      const level = (Math.floor(timeMs / code.stepMs) >> bit) & 1;
      const area = { x: x + bit * code.side, y, width: code.side, height: code.side };
      picture.fill(area, [level, level, level]);
    }
  };
  const paintScene: typeof real.paintScene = (scene, timeMs) => {
    startMs = Math.min(startMs, toMs(timeMs));
    const picture = real.paintScene(scene, timeMs);
    for (const { window } of scene.tiles) stamp(picture, window, timeMs);
    return picture;
  };
  return { ...real, paintScene };
});

/** Looks at the first tile for a while, as often as the page lets it. */
const watchTile = (page: Page) =>
  page.evaluate(
    async (selector, code, watchedMs) => {
      const samples: { atMs: number; pictureMs?: number }[] = [];
      const endMs = Date.now() + watchedMs;
      while (Date.now() < endMs) {
        await new Promise(requestAnimationFrame);
        const canvas = document.querySelector<HTMLCanvasElement>(selector);
        const { data } = canvas?.getContext('2d')?.getImageData(0, code.side / 2, canvas.width, 1) ?? {};
        const isLive = data?.[3] === 255;
        const bits = Array.from({ length: code.bits }, (_, bit) =>
          Number((data?.[(bit + 0.5) * code.side * 4] ?? 0) > 128),
        );
        const pictureMs = isLive ? bits.reduce((sum, bit, at) => sum + bit * 2 ** at, 0) * code.stepMs : undefined;
        samples.push({ atMs: Date.now(), pictureMs });
      }
      return samples;
    },
    FIRST_TILE,
    code,
    WATCHED_MS,
  );

async function countConnections(page: Page): Promise<() => number> {
  let count = 0;
  const session = await page.createCDPSession();
  session.on('Network.webSocketCreated', ({ url }) => {
    if (url.includes('/echo/')) count++;
  });
  await session.send('Network.enable');
  return () => count;
}

test('how far a live picture lies behind the clock', async () => {
  const { page } = await openPage('/editor', { widthPx: 1920, heightPx: 1080 });
  const readConnections = await countConnections(page);
  await page.waitForSelector(FIRST_TILE);
  await sleep(5000);

  for (const slowdown of [1, SLOWDOWN]) {
    await page.emulateCPUThrottling(slowdown);
    const before = readConnections();
    const samples = await watchTile(page);
    const live = samples.flatMap(({ atMs, pictureMs }) => (pictureMs === undefined ? [] : atMs - startMs - pictureMs));
    const frameMs = Math.max(...samples.slice(1).map(({ atMs }, at) => atMs - (samples[at]?.atMs ?? atMs)));
    console.log(
      `a live picture behind the clock, on a page slowed ${slowdown} times: at most ${Math.max(...live).toFixed(0)} ms, ` +
        `median ${median(live).toFixed(0)} ms, live in ${((100 * live.length) / samples.length).toFixed(0)} % of ` +
        `${samples.length} frames of up to ${frameMs} ms, ${readConnections() - before} new connections`,
    );
    expect(live.length).toBeGreaterThan(0);
  }
});
