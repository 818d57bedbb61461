import { expect, onTestFinished } from 'vitest';
import type { TestRun } from './isolatedRun';
import { launchBrowser } from './launchBrowser';
import { operate } from './operator';
import { allowAttaching, attach, findConsolePage, startConsole } from './runningConsole';

/** Runs `npm start`, with an operator at its page. */
export async function openStartedConsole(run: TestRun, env: NodeJS.ProcessEnv = {}) {
  allowAttaching(run);
  const running = startConsole(run, { env });
  const page = await findConsolePage(await attach(run));
  await page.setViewport({ width: 1600, height: 900 });
  return {
    ...operate(page),
    /** Closes the window, and gives the exit status. */
    quit: () => page.close().then(() => running.exited),
  };
}

/** Runs `npm start`, or another command line, as on a computer without a display. Gives the address that it prints. */
export async function startWithoutDisplay(run: TestRun, env: NodeJS.ProcessEnv = {}, command?: string) {
  const start = () => {
    // The devices run in the test.
    const withoutDisplay = { DISPLAY: undefined, WAYLAND_DISPLAY: undefined, VESKO_HEADLESS: undefined };
    return startConsole(run, { env: { ...withoutDisplay, VESKO_SIMULATOR: 'off', ...env }, command });
  };
  const running = start();
  await expect.poll(running.output, { timeout: 60_000 }).toContain('Open http');
  return { running, start, address: /http\S+/.exec(running.output())?.[0] ?? '' };
}

/** Opens an address in a browser that is not the console's own. */
export async function openInBrowser(address: string, hostRules = '') {
  const browser = await launchBrowser({
    ignoreDefaultArgs: ['--disable-popup-blocking'],
    args: [`--host-resolver-rules=${hostRules}`],
  });
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  await page.setViewport({ width: 1600, height: 900 });
  await page.goto(address);
  return page;
}
