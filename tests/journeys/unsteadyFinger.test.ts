import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { openPage } from '../support/operator';
import { listedScreen, output } from '../support/show/screenVerbs';
import { switchKey, T_BAR } from '../support/show/switchingVerbs';
import { A, MAIN } from '../support/showBench';

const WALL = { width: 3840, height: 1080 };
const ON_AIR = 65537;
const DELETE = ' [aria-label="Delete"]';
const BOX = 'SIM25116A';

test('on air, a finger that pans or rolls moves no layer, and a palm stops no T-bar', async () => {
  const { page, service, until, setPgmEdit, locateWindow, pointAt, measure } = await openCanvasPage({
    widthPx: 1600,
    heightPx: 900,
  });
  const readWindow = () => service.state.devices[A]?.layerList.find(({ layerId }) => layerId === ON_AIR)?.window;
  const onAir = readWindow();
  await setPgmEdit(MAIN, true);
  const findLayer = async () => (await locateWindow(MAIN, 'PGM', WALL))(500, 400);
  await swipe(page, await findLayer(), [80, 40]);
  expect(readWindow()).toEqual(onAir);
  const [x, y] = await findLayer();
  const rolling = await page.touchscreen.touchStart(x, y);
  await rolling.move(x + 9, y + 4);
  await rolling.end();
  await until(`${DELETE}:not(:disabled)`);
  expect(readWindow()).toEqual(onAir);
  await swipe(page, [x, y], [80, 40]);
  await expect.poll(readWindow).not.toEqual(onAir);

  const readPercent = () => service.state.devices[A]?.screenList.find(({ guid }) => guid === MAIN)?.tbar.percent;
  const { height: travelPx } = await measure('.switching-block .track');
  const sign = await page.$eval(T_BAR, (handle) => (handle.closest('[data-direction=up]') ? -1 : 1));
  const grip = await pointAt(T_BAR);
  const hand = await page.touchscreen.touchStart(...grip);
  await hand.move(grip[0], grip[1] + sign * travelPx * 0.4);
  await expect.poll(readPercent).toBeGreaterThan(20);
  const palm = await page.touchscreen.touchStart(...(await findLayer()));
  await hand.move(grip[0], grip[1] + sign * travelPx * 0.7);
  await expect.poll(readPercent).toBeGreaterThan(60);
  await hand.move(...grip);
  await hand.end();
  await until(`${switchKey('BLACK')}[aria-disabled=false]`);
  await page.touchscreen.tap(...(await pointAt(switchKey('BLACK'))));
  await until(`${switchKey('BLACK')}[aria-pressed=true]`);
  await palm.end();
});

async function swipe(page: Page, from: readonly [number, number], by: readonly [number, number]): Promise<void> {
  const finger = await page.touchscreen.touchStart(...from);
  for (const part of [0.3, 0.6, 1]) await finger.move(from[0] + by[0] * part, from[1] + by[1] * part);
  await finger.end();
  // A request would have left by then.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 500)));
}

test('a finger that pans over the outputs of a screen moves only one that is selected', async () => {
  const { page, service, click, until, pointAt } = await openPage('/screen');
  await click(listedScreen(MAIN));
  const readOutputs = () =>
    structuredClone(service.state.devices[A]?.screenList.find(({ guid }) => guid === MAIN)?.mosaic.outputs);
  const before = readOutputs();
  await until(output(A, 101));
  await swipe(page, await pointAt(output(A, 101)), [80, 40]);
  expect(readOutputs()).toEqual(before);
  const [x, y] = await pointAt(output(A, 101));
  await page.touchscreen.tap(x, y);
  await swipe(page, [x, y], [80, 40]);
  await expect.poll(readOutputs).not.toEqual(before);
});

test('a finger that swipes over the ports of a wall or over its cabinets changes neither', async () => {
  const { page, service, until, pointAt } = await openPage('/screen-led');
  await until('.wall-diagram canvas');
  const readWall = () => {
    const { netPortList, canvasList } = service.state.devices[BOX] ?? {};
    return structuredClone({ netPortList, canvasList });
  };
  const before = readWall();
  await until('[data-port="2"]');
  await swipe(page, await pointAt('[data-port="1"]'), [0, 50]);
  await swipe(page, await pointAt('[data-port="1"]'), [200, 0]);
  await swipe(page, await pointAt('.wall-diagram .surface', 0.3, 0.5), [80, 40]);
  expect(readWall()).toEqual(before);
});
