import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import puppeteer, { type Browser, type Page } from 'puppeteer-core';
import { onTestFinished, vi } from 'vitest';
import { type TestRun, writeFiles } from './isolatedRun';

const PATIENCE = { timeout: 45_000, interval: 20 };

/** Has the console of a run open its debugging port, in the way that a developer does. */
export const allowAttaching = (run: TestRun) =>
  writeFiles(run.folder, { 'Desktop/DebuggingJson.json': '{"turnOn":true}' });

/** Runs `npm start`, or another command line, for a run. When the test ends, it is stopped as by Ctrl+C. */
export function startConsole(
  run: TestRun,
  { env = {}, command = 'npm start' }: { env?: NodeJS.ProcessEnv; command?: string } = {},
) {
  const child = spawn(command, {
    shell: true,
    // The console has a process group of its own, as a terminal would give it.
    detached: true,
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, NODE_ENV: undefined, APP: undefined, VESKO_RUN: run.setting, VESKO_HEADLESS: '1', ...env },
  });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
  const exited = once(child, 'close').then(([status]) => status as number | null);

  function signal(name: NodeJS.Signals): void {
    try {
      process.kill(-(child.pid as number), name);
    } catch {
      // The console has ended already.
    }
  }
  onTestFinished(async ({ task }) => {
    signal('SIGINT');
    await exited;
    if (task.result?.state === 'fail') console.log(output);
  });
  return { exited, signal, output: () => output };
}

/** Attaches to the browser of a run, once that is there. */
export async function attach(run: TestRun): Promise<Browser> {
  const browserURL = `http://127.0.0.1:${run.ports.debugging}`;
  const browser = await vi.waitFor(() => puppeteer.connect({ browserURL, defaultViewport: null }), PATIENCE);
  onTestFinished(() => browser.disconnect());
  return browser;
}

/** Waits for a window with this text in its address, and this element in its document. */
export function findPage(browser: Browser, inAddress: string, selector = 'body'): Promise<Page> {
  return vi.waitFor(async () => {
    const page = await browser
      .targets()
      .find((target) => target.type() === 'page' && target.url().includes(inAddress))
      ?.page();
    if (!page || !(await page.$(selector))) throw new Error(`No window on ${inAddress} shows ${selector}.`);
    return page;
  }, PATIENCE);
}

export const findConsolePage = (browser: Browser) => findPage(browser, '/web/veskos/', '[data-sn]');

export const listWindows = (browser: Browser) =>
  browser
    .targets()
    .filter((target) => target.type() === 'page')
    .map((target) => target.url());

export async function getWindowMode(page: Page) {
  const session = await page.createCDPSession();
  return (await session.send('Browser.getWindowForTarget').finally(() => session.detach())).bounds.windowState;
}

/** Lists the living processes with the run's folder in their command line or environment. Works on Linux only. */
export function listProcesses(run: TestRun): { pid: number; command: string }[] {
  return readdirSync('/proc').flatMap((name) => {
    try {
      const command = readFileSync(`/proc/${name}/cmdline`, 'utf8');
      const isOurs =
        /^\d+$/.test(name) && (command + readFileSync(`/proc/${name}/environ`, 'utf8')).includes(run.folder);
      return isOurs ? [{ pid: Number(name), command }] : [];
    } catch {
      return [];
    }
  });
}
