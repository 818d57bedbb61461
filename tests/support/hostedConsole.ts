/*
 * Runs the shell end to end for a test: it claims an isolated run, builds the Chromium platform on
 * a manual clock and attaches a browser client. `openConsole` then adds a simulator to the same
 * run and returns the page once exactly one window is listed. The two helpers at the end work on
 * such a page.
 */
import { resolve } from 'node:path';
import type { Page } from 'puppeteer-core';
import { expect, onTestFinished, vi } from 'vitest';
import { startShell } from '../../app/startShell';
import { type ChromiumPlatformOptions, createChromiumPlatform } from '../../platform/chromium/createChromiumPlatform';
import { claimRun, type SimulateOptions, simulate } from './isolatedRun';
import { ManualClock } from './ManualClock';
import { allowAttaching, attach, findConsolePage, listWindows } from './runningConsole';
import { lendProcessToShell } from './shellInProcess';
import { handsOn } from './show/hands';

/** Starts the real shell on the real browser, inside this process and on the test's clock. */
export async function startHosted(options: Partial<ChromiumPlatformOptions> = {}) {
  const run = await claimRun();
  const clock = new ManualClock();
  const exit = vi.fn(async () => {});
  allowAttaching(run);
  lendProcessToShell();
  const platform = createChromiumPlatform({
    installation: {
      isPackaged: true,
      resourcesPath: resolve('dist/resources'),
      appRoot: resolve('dist/resources/app'),
    },
    headless: true,
    home: run.folder,
    clock,
    shellProcess: { onQuitRequest() {}, announcePrimary() {}, exit },
    ...options,
  });
  // Registered before `startShell`, so a failed start still quits the platform. The mocked `exit`
  // leaves the test process alive, and its first call marks the end of the shutdown, which may
  // take 15 seconds.
  onTestFinished(async () => {
    platform.quit();
    await vi.waitUntil(() => exit.mock.calls.length > 0, 15_000);
  });
  await startShell({ platform, clock, run, argv: [] });
  const browser = await attach(run);

  async function openConsole(simulation?: SimulateOptions) {
    const simulator = await simulate(run, simulation);
    await clock.advance(500);
    const page = await findConsolePage(browser);
    await expect.poll(() => listWindows(browser)).toHaveLength(1);
    return { simulator, page };
  }
  return { run, clock, platform, browser, exit, openConsole };
}

/**
 * Gives undefined when no element matches, because `$eval` rejects then, so a poll can go on until
 * the element appears.
 */
export const readText = (page: Page, selector: string) =>
  page.$eval(selector, (element) => element.textContent).catch(() => undefined);

export const chooseFromMenu = (page: Page, button: string, entry: string) =>
  handsOn(page).chooseFromMenu(button, entry);
