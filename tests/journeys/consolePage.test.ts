import { expect, test } from 'vitest';
import type { ServiceReply } from '../../web/veskos/api/client/serviceReply';
import { addRequestLayer } from '../support/addRequestLayer';
import { chooseFromMenu, readText, startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';

test('language and theme change at once, and are still the same after a reload', async () => {
  const { page } = await (await startHosted()).openConsole();
  const readLook = async () => [
    await readText(page, '[data-sn] .state'),
    await page.$eval('.top-bar', (bar) => getComputedStyle(bar).backgroundColor).catch(() => undefined),
  ];
  await expect.poll(readLook).toContain('Online');
  const [, dark] = await readLook();

  await chooseFromMenu(page, '#theme', 'Light');
  await chooseFromMenu(page, '#language', '中文');
  await expect.poll(readLook).toEqual(['在线', expect.not.stringContaining(String(dark))]);
  const chosen = await readLook();
  await page.reload();
  await expect.poll(readLook).toEqual(chosen);
});

test('a page whose code cannot be fetched says so beside the navigation, and opens when it is tried again', async () => {
  const { page } = await (await startHosted()).openConsole();
  const { click, goTo, text, until } = operate(page);
  await click('[data-sn=SIM30006A] .enter');
  await until('.device-details');

  let isCutOff = true;
  await page.setRequestInterception(true);
  page.on('request', (request) =>
    isCutOff && /ScreenEditPage.*js/.test(request.url()) ? request.abort() : request.continue(),
  );
  await goTo('/screen');
  await text('main').toContain('This view could not be shown');
  await goTo('/device');
  await until('.device-details');
  await goTo('/screen');
  await text('main').toContain('This view could not be shown');

  isCutOff = false;
  await click('main .ways-out button');
  await until('.screen-edit-page');
});

test('an upload tells its progress through the page server, and one that is cancelled leaves no picture', async () => {
  const { simulator, page } = await (await startHosted()).openConsole();
  await addRequestLayer(page);
  const device = () => simulator.service.state.devices.SIM30006A;
  const namesBefore = device()?.pictureList.map(({ general }) => general.name) ?? [];

  const upload = (name: string, isCancelled: boolean) =>
    page.evaluate(
      async (name, isCancelled, ip) => {
        const [width, height] = [1920, 1080];
        const canvas = new OffscreenCanvas(width, height);
        const noise = new Uint8ClampedArray(width * height * 4).map(() => Math.random() * 256);
        canvas.getContext('2d')?.putImageData(new ImageData(noise, width), 0, 0);

        const pictureFile = new File([await canvas.convertToBlob()], `${name}.png`);
        const description = { type: 1, pictureObj: { type: 1 }, general: { name, width, height } };
        const stopper = new AbortController();
        const shares: number[] = [];
        const reply = await requestLayer.send(
          'PUT picture/import',
          { pictureFile, description },
          {
            ip,
            port: 8088,
            signal: stopper.signal,
            onUploadProgress({ loadedBytes, totalBytes = Number.NaN }) {
              shares.push(loadedBytes / totalBytes);
              if (isCancelled) stopper.abort();
            },
          },
        );
        return { code: (reply as ServiceReply).code, shares };
      },
      name,
      isCancelled,
      device()?.baseInfo.ip,
    );

  const driver = await page.createCDPSession();
  await driver.send('Network.enable');
  await driver.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 0,
    downloadThroughput: -1,
    uploadThroughput: 8_000_000,
  });

  const cancelled = await upload('Given up', true);
  expect(cancelled.code).toBe(600);
  expect(cancelled.shares[0]).toBeLessThan(1);

  const { code, shares } = await upload('Whole', false);
  expect([code, shares.at(-1)]).toEqual([0, 1]);
  expect(shares.length).toBeGreaterThan(2);
  await expect.poll(() => device()?.pictureList.map(({ general }) => general.name)).toEqual([...namesBefore, 'Whole']);
});
