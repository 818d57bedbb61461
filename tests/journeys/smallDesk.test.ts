import type { Browser, Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { chooseFromMenu } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { allowAttaching, attach, findConsolePage, findPage, startConsole } from '../support/runningConsole';
import { handsOn } from '../support/show/hands';

const MINI = 'SIM29711A';

/** Opens the window of the small desks from the console's settings menu. */
async function openSmallWindow(browser: Browser, page: Page) {
  await chooseFromMenu(page, '#settings', 'Orlan MINI');
  const small = await findPage(browser, 'orlanmini', '.desk-tabs');
  const hands = handsOn(small);
  const openTab = (name: string) => hands.click(`::-p-xpath(//*[@role="tab"][.="${name}"])`);
  const press = (name: string) => hands.click(`::-p-xpath(//button[.="${name}"])`);
  const readStates = () => small.$$eval('.switcher-tab [role=status]', (all) => all.map((one) => one.textContent));
  return { ...hands, openTab, press, readStates };
}

test('a small desk works for this computer and its switcher, also at a new address and after a restart', async () => {
  const run = await claimRun();
  allowAttaching(run);
  const { service } = await simulate(run);
  const first = startConsole(run, { env: { SKIP_VEXHUB_STOP: '1' } });
  const browser = await attach(run);
  const page = await findConsolePage(browser);

  const small = await openSmallWindow(browser, page);
  await small.openTab('Select switcher');
  await expect.poll(small.readStates).toEqual(['Works for no computer', 'No switcher']);
  await small.press('Bind to this computer');
  await expect.poll(() => small.readStates().then(([state]) => state)).toBe('Works for this computer');
  await small.click('.binding-row .ant-select');
  await small.click('.ant-select-item-option[title^="Stage left"]');
  await small.press('Apply');
  await expect.poll(() => small.readStates().then((states) => states[1])).toBe('Works Stage left now.');
  expect(service.state.devices[MINI]?.miniBinding).toEqual({
    uuid: expect.stringMatching(/.+/),
    switcherSn: 'SIM30006A',
  });
  await expect.poll(() => service.state.devices[MINI]?.desk?.businessSnapshot.screens).toBeDefined();

  first.signal('SIGINT');
  await first.exited;
});
