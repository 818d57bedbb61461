import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { openCanvasPage } from '../support/canvasPage';
import { listedScreen } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

const BORDER_WIDTH = '[data-field=borerWidth]';
const CONTRAST = '[data-field=contrast]';

test('the last value counts, whether it comes from the mouse, a fader or a knob', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 900 });
  const { page, service, simulator, device, click, drag, pointAt, press, selectLayer, withKey, goTo, take } = operator;
  const { desk } = simulator;
  const readWidths = (region: RegionFlag) =>
    [A, B].map((sn) => {
      const inRegion = device(sn).layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === region);
      const named = inRegion.find(({ general }) => ['Keynote', 'Panel'].includes(general.name));
      return named?.border.size.hWidth;
    });
  const readShown = (field: string) => page.$eval(`${field} input`, ({ value }) => Number(value));
  desk.connect();
  await expect.poll(() => desk.readLitKeys('screens')).toHaveProperty('Main');

  await selectLayer(A, 1);
  await withKey('Control', () => selectLayer(B, 1));
  await click('[role=switch][aria-label=Border]');
  await page.waitForSelector(`${BORDER_WIDTH} .ant-slider:not(.ant-slider-disabled)`);
  await expect.poll(() => desk.read().faders[0]?.boundTo).toBe('borerWidth');

  // One device is slow, which must not hold up the other.
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/border', sn: B, delayMs: 300 });
  await page.$eval(BORDER_WIDTH, (row) => row.scrollIntoView({ block: 'center' }));
  await drag(await pointAt(`${BORDER_WIDTH} .ant-slider-handle`), await pointAt(`${BORDER_WIDTH} .ant-slider-rail`));
  await expect.poll(() => readWidths(RegionFlag.PVW)).toEqual([128, 128]);
  await press('z', 'Control');
  await expect.poll(() => readWidths(RegionFlag.PVW)).toEqual([4, 4]);

  for (const percent of [20, 40, 60, 75]) desk.pushFader(1, percent);
  await page.waitForSelector(`${BORDER_WIDTH} .fenn-binding-badge.active`);
  await take();
  await expect.poll(() => readWidths(RegionFlag.PGM)).toEqual([192, 192]);

  await goTo('/screen');
  await click(listedScreen(MAIN));
  await click('.screen-attr .panel-radio button:nth-child(2)');
  await expect.poll(() => desk.read().knobs[0]?.boundTo).toBe('contrast');
  const before = await readShown(CONTRAST);
  for (let step = 0; step < 5; step++) desk.turnKnob(1, -1);
  await expect.poll(() => readShown(CONTRAST)).toBe(before - 5);
  const readHeld = (sn: string) =>
    device(sn).screenList.find(({ guid }) => guid === MAIN)?.imageQuality.contrast.coefficient;
  await expect.poll(() => [A, B].map(readHeld)).toEqual([before - 5, before - 5]);
});
