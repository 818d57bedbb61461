import { expect, test } from 'vitest';
import { startHosted } from '../support/hostedConsole';

/** The most that the first load may take: the size of the whole page when it was still loaded at once. */
const GOAL_MB = 2.25;

test('first load', async () => {
  const { page } = await (await startHosted()).openConsole();
  await page.evaluateOnNewDocument(() => {
    const untilListed = new MutationObserver(() => {
      if (!document.querySelector('[data-sn]')) return;
      untilListed.disconnect();
      performance.mark('listed');
    });
    untilListed.observe(document, { childList: true, subtree: true });
  });
  await page.reload();
  await expect.poll(() => page.evaluate(() => performance.getEntriesByName('listed').length)).toBe(1);

  const [pageMb = Number.NaN, threadsMb] = await page.evaluate(() => {
    const listedAt = performance.getEntriesByName('listed')[0]?.startTime ?? 0;
    const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const scripts = loaded.filter(({ name, startTime }) => name.endsWith('.js') && startTime < listedAt);
    return [false, true].map((isThread) =>
      scripts
        .filter(({ name }) => name.includes('Thread') === isThread)
        .reduce((sumMb, { decodedBodySize }) => sumMb + decodedBodySize / 1e6, 0),
    );
  });
  const figure = 'script that the page loads before the device list is usable';
  console.log(`${figure}: ${pageMb.toFixed(2)} MB, and ${threadsMb?.toFixed(2)} MB for its threads`);
  expect(pageMb, `MB of ${figure}`).toBeGreaterThan(0.1);
  expect(pageMb, `MB of ${figure}`).toBeLessThanOrEqual(GOAL_MB);
});
