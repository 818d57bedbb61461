import type { Page } from 'puppeteer-core';
import { expect, onTestFinished } from 'vitest';
import { readText, startHosted } from './hostedConsole';
import type { SimulateOptions } from './isolatedRun';
import { listDifferences, type ReadState } from './show/compareShow';
import { verbsOn } from './show/verbs';

/** All that journeys do with a page, in few words. A reload or an uncaught error of the page fails the test. */
export function operate(page: Page) {
  const mishaps: unknown[] = [];
  page.on('load', () => mishaps.push('reload')).on('pageerror', (error) => mishaps.push(error));
  onTestFinished(() => expect(mishaps).toEqual([]));

  return {
    ...verbsOn(page),
    text: (selector: string) => expect.poll(() => readText(page, selector)),
    /** Waits until the page shows what the devices have. */
    agreesWith: (readState: ReadState) => expect.poll(() => listDifferences(page, readState)).toEqual([]),
  };
}

interface OpenPageOptions extends SimulateOptions {
  widthPx?: number;
  heightPx?: number;
  /** How often the page reads devices without a reason, in place of its usual half a minute. */
  rereadPeriodMs?: number;
}

/** Opens the console in a real browser, on a page of its first project. */
export async function openPage(
  route: string,
  { widthPx = 1280, heightPx = 800, rereadPeriodMs, ...simulation }: OpenPageOptions = {},
) {
  const { run, platform, openConsole } = await startHosted();
  const { simulator, page } = await openConsole(simulation);
  await page.setViewport({ width: widthPx, height: heightPx });
  if (rereadPeriodMs) {
    await page.evaluate((ms) => localStorage.setItem('vesko:reread-period-ms', String(ms)), rereadPeriodMs);
    await page.reload();
  }
  const operator = operate(page);
  await operator.text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await operator.enter('SIM30006A');
  await operator.goTo(route);
  return { ...operator, run, platform, simulator, service: simulator.service };
}
