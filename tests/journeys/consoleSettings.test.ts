import { expect, test, vi } from 'vitest';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';

/** Opens the settings of a hardware console, which this computer plays. No device has been entered. */
async function openConsoleSettings() {
  vi.stubEnv('VESKO_RUNTIME', 'orlanpro');
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1280, height: 800 });
  const operator = operate(page);
  const { click, goTo } = operator;
  await goTo('/device-setting');

  return {
    ...operator,
    simulator,
    page,
    openTab: (name: string) => click(`::-p-xpath(//*[@role="tab"][.="${name}"])`),
    answer: (label: string) => click(`::-p-xpath(//*[@role="dialog"]//button[.="${label}"])`),
    readFirstAddress: () =>
      page.$$eval('[data-port="0"] fieldset:has(#inputIp) input', (fields) =>
        fields.map((field) => (field as HTMLInputElement).value).join('.'),
      ),
    /** Types over one of the address's four numbers, which are counted from 1. */
    async typeOctet(number: number, text: string): Promise<void> {
      await operator.retype(`[data-port="0"] fieldset:has(#inputIp) input:nth-of-type(${number})`, text);
    },
  };
}

test('an address that is not applied is given up only by a Yes, whatever leads away from it', async () => {
  const settings = await openConsoleSettings();
  const { simulator, page, click, goTo, chooseFromMenu, text, untilGone, openTab, answer, readFirstAddress } = settings;
  const shownTab = text('[role=tab][aria-selected=true]');
  await openTab('Basic Info');
  await expect.poll(readFirstAddress).toBe('192.168.0.10');
  await settings.typeOctet(1, '193');

  for (const leave of [
    () => openTab('Light'),
    () => goTo('/device'),
    () => click('[data-command=back]'),
    () => chooseFromMenu('#settings', 'Peripherals'),
    async () => simulator.desk.press('functions', 'CAMERA UP'),
    () => page.close({ runBeforeUnload: true }),
  ]) {
    await leave();
    await answer('No');
    await untilGone('[role=dialog]');
    expect(await readFirstAddress()).toBe('193.168.0.10');
  }

  simulator.desk.press('functions', 'CAMERA UP');
  await answer('Yes');
  await shownTab.toBe('PTZ Control');
  simulator.desk.press('functions', 'TIMECODE');
  await shownTab.toBe('Smart Screen');
  await openTab('Basic Info');
  await expect.poll(readFirstAddress).toBe('192.168.0.10');
  // Now there is nothing left to lose, so the operator can leave the tab.
  await openTab('Button Skin');
  await click('[data-skin-choice="3"]');
  await text('[data-chosen=true]').toContain('Skin 3');
  await goTo('/device');
  await untilGone('.settings-page');
});

test('an address in use gives way to the old one, and the page outlasts a restart and a reset of the console', async () => {
  const settings = await openConsoleSettings();
  const { page, click, text, openTab, answer, readFirstAddress, typeOctet } = settings;
  const { service } = settings.simulator;
  await openTab('Basic Info');
  await expect.poll(readFirstAddress).toBe('192.168.0.10');
  await typeOctet(4, '31');
  await click('[data-port="0"] [data-command=apply]');
  await text('.toast').toContain('192.168.0.31 already exists');
  expect(await readFirstAddress()).toBe('192.168.0.10');
  await typeOctet(4, '11');
  await click('[data-port="0"] [data-command=apply]');
  await text('.toast').toContain('successfully');
  expect(service.state.consoleSystem.ethernet.infos[0]?.ip).toBe('192.168.0.11');

  await click('[data-field=time] input');
  await click('.ant-picker-time-panel-column:first-child .ant-picker-time-panel-cell:nth-child(3)');
  // The clock must go on while the page waits.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1500)));
  await click('::-p-xpath(//button[.="OK"])');
  await expect.poll(() => page.$eval('[data-field=time] input', ({ value }) => value)).toMatch(/^02:/);
  await click('[data-field=time] input');
  await click('.ant-picker-time-panel-column:first-child .ant-picker-time-panel-cell:nth-child(4)');
  // A clock that cannot be read is not changed, and no earlier time is shown. It is read before and after each change.
  const clockReading = 'GET vexhub/video-station/system/datetime';
  service.faults.add({ kind: 'refusal', endpoint: clockReading, code: 8257, times: 2 });
  await click('::-p-xpath(//button[.="OK"])');
  await settings.untilGone('[data-field=time]');
  await click('::-p-xpath(//button[.="Retry"])');
  await page.waitForSelector('[data-field=time]');

  await click('[data-command=restart-console]');
  await text('[role=dialog]').toContain('cannot be operated in the meantime: Main');
  await answer('Restart');
  await text('.top-bar').toContain('No connection');
  await text('.top-bar').not.toContain('No connection');

  service.cause('SIM30006A', 'cameraStatus', { signalId: 1, status: 0 });
  await click('[data-command=reset-console]');
  await answer('Factory Reset');
  await text('.toast').toContain('successfully reset');
  expect(service.state.cameras[0]?.status).toBe(1);
  await expect.poll(readFirstAddress).toBe('192.168.0.11');
});
