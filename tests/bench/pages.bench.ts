import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { median } from './measure';

const HOME = '/device';
const ROUNDS = 5;
const FIRST_OPENING_MS = 2000;
const PAUSE_MS = 300;
const LONGEST_MS = 4000;

test('opening the pages of the navigation again', async () => {
  const { page } = await openPage(HOME, { widthPx: 1920, heightPx: 1080 });
  const routes = await page.$$eval('nav [data-route]:enabled', (buttons) =>
    buttons.map((button) => button.getAttribute('data-route') ?? ''),
  );
  const others = routes.filter((route) => route !== HOME);
  expect(others.length).toBeGreaterThan(5);

  /** Until nearly as much as the page had at last is there, and has been drawn. */
  const open = (route: string, size = 1) =>
    page.evaluate(
      async (key, least, longestMs) => {
        const before = document.querySelector('main > *');
        const startMs = performance.now();
        document.querySelector<HTMLElement>(`nav [data-route="${key}"]`)?.click();
        const isThere = () => !before?.isConnected && document.querySelectorAll('main *').length >= least;
        do await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
        while (!isThere() && performance.now() - startMs < longestMs);
        return performance.now() - startMs;
      },
      route,
      size * 0.9,
      LONGEST_MS,
    );

  const sizes = new Map<string, number>();
  for (const route of [...others, HOME]) {
    await open(route);
    await sleep(FIRST_OPENING_MS);
    sizes.set(route, await page.evaluate(() => document.querySelectorAll('main *').length));
  }
  const times = new Map(routes.map((route) => [route, [] as number[]]));
  for (let round = 0; round < ROUNDS; round++) {
    for (const route of others.flatMap((other) => [other, HOME])) {
      times.get(route)?.push(await open(route, sizes.get(route)));
      await sleep(PAUSE_MS);
    }
  }
  const homeMs = median(times.get(HOME) ?? []);
  for (const route of others) {
    const ms = median(times.get(route) ?? []);
    console.log(`opening ${route} again, against ${HOME}: ${(ms / homeMs).toFixed(2)} x (${ms.toFixed(0)} ms)`);
  }
});
