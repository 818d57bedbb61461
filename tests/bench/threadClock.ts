import type { Page } from 'puppeteer-core';

/**
 * Reads the processor time of the page's own thread. Unlike the time on a clock, it stays the same while other programs
 * keep the machine busy.
 */
export async function readThreadClock(page: Page) {
  const driver = await page.createCDPSession();
  await driver.send('Performance.enable', { timeDomain: 'threadTicks' });
  async function read(wanted: string): Promise<number> {
    const { metrics } = await driver.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN) * 1000;
  }
  return { readScriptMs: () => read('ScriptDuration'), readBusyMs: () => read('TaskDuration') };
}
