import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { SimulatedDesk } from '../../simulator/desk/SimulatedDesk';
import { BarSendState } from '../../web/veskos/foundation/enums/deskConfig';
import { chooseFromMenu } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { findPage } from '../support/runningConsole';
import { handsOn } from '../support/show/hands';
import { openStartedConsole } from '../support/startedConsole';

const MINI = 'SIM29711A';
const WITHOUT_SERVICE = { SKIP_VEXHUB_STOP: '1' };

/** Opens the window of the small desks from the console's settings menu. */
async function openSmallWindow(page: Page) {
  await chooseFromMenu(page, '#settings', 'Orlan MINI');
  const small = await findPage(page.browser(), 'orlanmini', '.desk-tabs');
  const hands = handsOn(small);
  return {
    ...hands,
    openTab: (name: string) => hands.click(`::-p-xpath(//*[@role="tab"][.="${name}"])`),
    readAddress: () =>
      small.$$eval('[id=inputIp], #inputIp ~ input', (all) => all.map((one) => (one as HTMLInputElement).value)),
    /** Presses a button of the open tab. */
    press: (name: string) =>
      hands.click(`::-p-xpath(//*[@role="tabpanel" and not(@aria-hidden="true")]//button[.="${name}"])`),
    bindings: () =>
      expect.poll(() => small.$$eval('.desk-sections [role=status]', (all) => all.map((one) => one.textContent))),
  };
}

test('a small desk works for this computer and its switcher, also at a new address and after a restart', async () => {
  const run = await claimRun();
  const { service } = await simulate(run);
  const keys = new SimulatedDesk(service, MINI);
  const first = await openStartedConsole(run, WITHOUT_SERVICE);

  const small = await openSmallWindow(first.page);
  await small.openTab('Select switcher');
  await small.bindings().toEqual(['Not bound to a computer', 'No switcher']);
  await small.press('Bind to this computer');
  await small.bindings().toEqual(['Bound to this computer', 'No switcher']);
  await small.click('.binding-row .ant-select');
  await small.click('.ant-select-item-option[title^="Stage left"]');
  await small.press('Apply');
  await small.bindings().toEqual(['Bound to this computer', 'Current switcher: Stage left']);

  await small.openTab('Device information');
  await small.retype('#inputIp ~ input:nth-of-type(4)', '77');
  await small.press('Apply');
  await expect.poll(() => service.state.devices[MINI]?.networkPort.ip).toBe('192.168.0.77');

  await first.enter('SIM30006A');
  await first.goTo('/editor');
  const lit = () => expect.poll(() => keys.read().keys.layers.map(({ label }) => label));
  await lit().toContain('Keynote');
  keys.press('layers', 'Keynote');
  const width = service.state.devices.SIM30006A?.layerList.find(({ general }) => general.name === 'Keynote')?.window
    .width;
  await first.page.waitForFunction(
    (text) => document.querySelector<HTMLInputElement>('#layer-width')?.value === text,
    {},
    String(width),
  );

  // While a lever is calibrated it moves nothing. When the window closes, the lever works again.
  const readLever = () => service.state.devices[MINI]?.desk?.barSendState;
  await small.openTab('T-Bar and faders');
  await small.press('Start');
  await expect.poll(readLever).toBe(BarSendState.not);
  // The window can be gone before the browser has confirmed the click.
  await small.click('.window-title-bar button:last-child').catch(() => {});
  await expect.poll(readLever).toBe(BarSendState.need);
  await first.quit();

  const { snapshotCount } = keys.read();
  const second = await openStartedConsole(run, WITHOUT_SERVICE);
  const again = await openSmallWindow(second.page);
  await expect.poll(again.readAddress).toEqual(['192', '168', '0', '77']);
  await again.openTab('Select switcher');
  await again.bindings().toEqual(['Bound to this computer', 'Current switcher: Stage left']);
  await expect.poll(() => keys.read().snapshotCount).toBeGreaterThan(snapshotCount);
  await lit().toContain('Keynote');
});
