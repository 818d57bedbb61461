import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { expect, test, vi } from 'vitest';
import { connectDesk } from '../support/connectDesk';
import { readText } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { listProcesses } from '../support/runningConsole';
import { DIALOG } from '../support/show/screenVerbs';
import { verbsOn } from '../support/show/verbs';
import { A } from '../support/showBench';
import { openPrintedAddress } from '../support/startedConsole';

/** Chooses a file in the dialog that lies over the page. */
async function answerFrame(page: Page, path: string): Promise<void> {
  const frame = await page.waitForFrame((one) => one.url().includes('/tab/frame-'));
  const field = await frame.waitForSelector('#name');
  await frame.waitForSelector('[role=option]');
  await field?.click({ count: 3 });
  await field?.type(path);
  await field?.press('Enter');
  await page.waitForSelector('iframe', { hidden: true });
}

test.runIf(process.platform === 'linux')('the printed address opens the whole console in any browser', async () => {
  const run = await claimRun();
  const { service, desk } = await simulate(run);
  const { running, start, page } = await openPrintedAddress(run);
  // The browser asks whether to leave the page.
  page.on('dialog', (question) => void question.accept());
  const { click, enter, goTo, cut, chooseFromMenu, until, untilSwitchable } = verbsOn(page);
  const activities = () => page.$$eval('[data-sn] .device-activity', (all) => all.map((one) => one.textContent));
  await expect.poll(activities).toEqual(Array(4).fill('Online'));
  expect(await readText(page, '#project strong')).toBe('Main stage');

  const answer = vi.spyOn(service, 'answer');
  const countCuts = () => answer.mock.calls.filter(([{ name }]) => name === 'POST vexhub/screen/cut').length;
  await enter(A);
  await goTo('/editor');
  await cut();
  await expect.poll(countCuts).toBe(1);
  await connectDesk(desk);
  desk.press('functions', 'CUT');
  await expect.poll(countCuts).toBe(2);

  const file = join(run.folder, 'show');
  await chooseFromMenu('#project', 'Export project file');
  await answerFrame(page, file);
  await expect.poll(() => readText(page, 'body')).toContain('Project file exported.');
  await chooseFromMenu('#project', 'Import project file');
  await answerFrame(page, `${file}.vprj`);
  await until(`${DIALOG} [data-file-sn=${A}]`);
  await page.keyboard.press('Escape');

  const opened = new Promise<Page | null>((resolve) => page.once('popup', resolve));
  await click('#manual');
  const manual = (await opened) as Page;
  await expect.poll(() => readText(manual, 'h1')).toContain('User manual');

  const { snapshotCount } = desk.read();
  await page.reload();
  await expect.poll(() => desk.read().snapshotCount).toBeGreaterThan(snapshotCount);
  await untilSwitchable();
  desk.press('functions', 'CUT');
  await expect.poll(countCuts).toBe(3);

  const reloaded = page.waitForNavigation({ timeout: 60_000 });
  const shell = listProcesses(run).find(({ command }) => command.includes('app.mjs'));
  process.kill(shell?.pid as number, 'SIGKILL');
  await running.exited;
  start();
  await reloaded;
  await untilSwitchable();
  expect(manual.isClosed()).toBe(true);
});
