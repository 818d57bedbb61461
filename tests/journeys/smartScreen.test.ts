import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { writeSamples } from '../../simulator/writeSamples';
import { ConsoleDeviceModel } from '../../web/veskos/foundation/enums/deskConfig';
import { connectDesk } from '../support/connectDesk';
import { startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { attach, findPage, startConsole } from '../support/runningConsole';

const READ_TIME = '.preview-time';

test('a hardware console is set up, and its smart screen follows while the desk takes a show to air', async () => {
  vi.stubEnv('VESKO_RUNTIME', 'orlanpro');
  const { run, openConsole } = await startHosted();
  const { simulator, page } = await openConsole({ deskModel: ConsoleDeviceModel.orlanpro });
  const { service, desk } = simulator;
  await page.setViewport({ width: 1600, height: 1000 });
  const { click, goTo, text, until, untilGone, hold, pointAt, retype } = operate(page);
  const openTab = (name: string) => click(`::-p-xpath(//*[@role="tab"][.="${name}"])`);
  const answer = (label: string) => click(`::-p-xpath(//*[@role="dialog"]//button[.="${label}"])`);
  const samples = makeFolder();
  await writeSamples(samples);

  await goTo('/device-setting');
  await click('[data-command=add-camera]');
  await page.locator('[name=camera-name]').fill('Balcony');
  await click('.camera-form .input-ip input');
  await page.keyboard.type('192.168.0.33');
  for (const field of ['account', 'password']) await page.locator(`[name=camera-${field}]`).fill('operator');
  await answer('OK');
  await expect.poll(() => service.state.cameras.map(({ name }) => name)).toContain('Balcony');

  await openTab('Smart Screen');
  const readPictures = () =>
    page.$$eval('.static-picture', (cards) => cards.map((card) => card.getAttribute('data-picture')));
  await expect.poll(readPictures).toEqual(['1', '2', '3']);
  const input = await page.waitForSelector('input#smart-screen-pictures');
  await input?.uploadFile(...['Picture.png', 'Picture.jpg'].map((name) => join(samples, name)));
  await expect.poll(readPictures).toEqual(['1', '2', '3', '4', '5']);
  const rest = () => page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 300)));
  await hold(await pointAt('[data-picture="5"]', 0.5, 0.4), await pointAt('[data-picture="1"]', 0.4, 0.4));
  // The other pictures first make room.
  await rest();
  await page.mouse.up();
  await expect.poll(() => service.state.picturePolling.pictureList.map(({ id }) => id)).toEqual([5, 1, 2, 3, 4]);
  await page.focus('[data-picture="4"]');
  for (const key of ['Space', 'ArrowLeft', 'Space'] as const) {
    await page.keyboard.press(key);
    await rest();
  }
  await expect.poll(() => service.state.picturePolling.pictureList.map(({ id }) => id)).toEqual([5, 1, 2, 4, 3]);
  expect(await readPictures()).toEqual(['5', '1', '2', '4', '3']);
  await page.locator('.slideshow-fields [role=spinbutton]').fill('1');
  await page.keyboard.press('Enter');
  await click('[data-command=play-timecode]');
  await text(READ_TIME).toMatch(/^00:00:0[1-9]:\d\d$/);

  await openTab('Basic Info');
  const address = '[data-port="0"] fieldset:has(#inputIp) input';
  await until(`${address}[value="192"]`);
  await retype(address, '193');
  await goTo('/external-setting');
  await answer('No');
  await untilGone('[role=dialog]');
  await goTo('/external-setting');
  await answer('Yes');

  await click('[data-program="2"]');
  await click('.cue-binding [data-key="72"]');
  await text('.cue-keys [data-key="72"]').toBe('Opening film');
  expect(service.state.cueKeys).toMatchObject([{ key: 72, serverId: 1, programId: 2 }]);

  startConsole(run, { command: 'npm start -- APP=dorazi', env: { VESKO_RUNTIME: 'orlanpro' } });
  // The second application debugs on the next port.
  const ports = { ...run.ports, debugging: Number(run.ports.debugging) + 1 };
  const screen = await findPage(await attach({ ...run, ports }), 'entry/dorazi', '[data-state=shown]');
  const shown: string[] = [];
  await expect
    .poll(
      async () => {
        const [id = ''] = await screen.$$eval('[data-state=shown]', (all) =>
          all.map((one) => one.getAttribute('data-picture')),
        );
        if (id !== shown.at(-1)) shown.push(id ?? '');
        return shown.join();
      },
      { interval: 100 },
    )
    .toContain('5,1,2,4,3');
  const readTime = () => screen.$eval(READ_TIME, (time) => time.textContent);
  const before = await readTime();
  await expect.poll(readTime).not.toBe(before);

  await goTo('/device-setting');
  await openTab('Smart Screen');
  await click('[data-document="1"] .ant-btn');
  // The frame of a document stays empty when the browser cannot show it.
  await expect.poll(() => screen.frames().some((frame) => /\.pdf#/.test(frame.url()))).toBe(true);

  // On the pages of the console's own settings the keys that go on air do nothing.
  await goTo('/device');
  await until('[data-sn]');
  await connectDesk(desk);
  const answers = vi.spyOn(service, 'answer');
  desk.press('functions', 'TAKE');
  const readTakes = () => answers.mock.calls.filter(([{ name }]) => name === 'POST vexhub/screen/take');
  await expect.poll(readTakes).toHaveLength(1);
  // A second command worker would send another take, and at once.
  await screen.evaluate(() => new Promise((resolve) => setTimeout(resolve, 500)));
  expect(readTakes()).toHaveLength(1);
});
