import { expect, test } from 'vitest';
import { LightType } from '../../web/veskos/foundation/enums/consoleSettings';
import { claimRun, simulate } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { allowAttaching, attach, findPage, startConsole } from '../support/runningConsole';
import { signInAtFactory } from '../support/signInAtFactory';

const SN = 'SIM30006A';
const DRIVE_PORTS = ['USB-1', 'USB-2', 'USB 1', 'USB 2', 'USB 3', 'USB 4'] as const;

test('a technician tests a console with drives, fingers and eyes, and closing the tool puts its lights back', async () => {
  const run = await claimRun();
  const { service } = await simulate(run);
  allowAttaching(run);
  startConsole(run, { command: 'npm start -- APP=production', env: { VESKO_RUNTIME: 'skelda' } });
  const page = await findPage(await attach(run), 'entry/production', '.production-login');
  await page.setViewport({ width: 1920, height: 1080 });
  const { click, text } = operate(page);
  const openTest = async (key: string) => {
    await click(`[data-test=${key}]`);
    await click('[data-command=start-test]:not(:disabled)');
  };
  const untilPassed = (key: string) => page.waitForSelector(`[data-test=${key}] [data-tone=good]`);
  await signInAtFactory(page);

  await page.waitForSelector('[data-command=start-test]:disabled');
  await text('.test-buttons').toContain('Scan the number on the event controller first.');
  await click('[name=console-sn]');
  for (const sn of ['SKELDA-6', 'SKELDA-7']) {
    await page.keyboard.type(sn);
    await page.waitForSelector('[data-command=start-test]:disabled');
    await page.keyboard.press('Enter');
    await text('.result-upload').toContain(`${sn}: `);
  }
  await click('[data-command=start-test]:not(:disabled)');
  await page.waitForSelector('[data-port]');
  for (const port of DRIVE_PORTS) service.cause(SN, 'usbDrive', { port, isIn: true });
  await untilPassed('usb_plug');
  await text('.test-view h2').toBe('USB (Type-A) Read/Write');

  await openTest('screen_bad_spot');
  for (const colour of ['255, 0, 0', '0, 255, 0', '0, 0, 255', '255, 255, 255', '0, 0, 0']) {
    await click(`[data-colour="rgb(${colour})"]`);
  }
  await click('[data-command=pass-test]');
  await untilPassed('screen_bad_spot');

  await openTest('screen_touch');
  await page.waitForSelector('[data-block]');
  const { width, height } = await page.$eval('.touch-blocks', ({ clientWidth, clientHeight }) => ({
    width: clientWidth,
    height: clientHeight,
  }));
  await page.mouse.click(10, 10);
  expect(await page.$$('[data-touched=true]')).toEqual([]);
  for (let row = 0; row < 9; row++) {
    const y = ((row + 0.5) * height) / 9;
    const finger = await page.touchscreen.touchStart(10, y);
    for (let column = 0; column < 16; column++) await finger.move(((column + 0.5) * width) / 16, y);
    await finger.end();
  }
  await untilPassed('screen_touch');

  await openTest('interface_test');
  const area = await page.waitForSelector('.swipe-area');
  const { x, y } = (await area?.clickablePoint()) ?? expect.unreachable();
  const finger = await page.touchscreen.touchStart(x, y);
  await finger.move(x - 80, y);
  await finger.end();
  await expect.poll(() => service.state.consoleBench.shownSource).toBe(1);
  await click('[data-command=switch-source]');
  await expect.poll(() => service.state.consoleBench.shownSource).toBe(2);
  await text('.swipe-area').toContain('HDMI IN');
  await click('[data-command=fail-test]');
  await click('[role=dialog] ::-p-text(Continue Test)');

  const readScreens = () => service.state.lights.filter(({ lightType }) => lightType === LightType.screen);
  const before = readScreens();
  await openTest('screen_test');
  await expect.poll(() => readScreens()[0]?.brightness).toBe(30);
  await page.close({ runBeforeUnload: false });
  await expect.poll(readScreens).toEqual(before);
  await expect.poll(() => service.state.consoleBench.tests).toEqual({});
});

test('after a crash in the middle of a test the tool comes back, and the console is as it was', async () => {
  const run = await claimRun();
  const { service } = await simulate(run);
  allowAttaching(run);
  startConsole(run, { command: 'npm start -- APP=production', env: { VESKO_RUNTIME: 'skelda' } });
  const page = await findPage(await attach(run), 'entry/production', '.production-login');
  const { click } = operate(page);
  await signInAtFactory(page);
  await click('[name=console-sn]');
  await page.keyboard.type('SKELDA-6');
  await page.keyboard.press('Enter');
  await click('[data-test=screen_test]');
  const readScreens = () => service.state.lights.filter(({ lightType }) => lightType === LightType.screen);
  const before = readScreens();
  await click('[data-command=start-test]:not(:disabled)');
  await expect.poll(() => readScreens()[0]?.brightness).toBe(30);
  page.on('error', () => {});
  (await page.createCDPSession()).send('Page.crash').catch(() => {});
  await expect.poll(() => service.state.consoleBench.tests, { timeout: 60_000 }).toEqual({});
  await expect.poll(readScreens, { timeout: 60_000 }).toEqual(before);
});
