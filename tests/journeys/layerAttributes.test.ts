import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { openCanvasPage } from '../support/canvasPage';
import { toolButton } from '../support/show/layerVerbs';
import { A, MAIN } from '../support/showBench';

const sectionSwitch = (title: string) => `[role=switch][aria-label="${title}"]`;
const GREEN = { R: 26, G: 204, B: 51 };

test('an operator keys a guest, masks it by fader and takes it to air', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 900 });
  const { page, simulator, device, click, press, selectLayer, dropSource, locateWindow, pointAt, take } = operator;
  const { desk } = simulator;
  const find = (region = RegionFlag.PVW) =>
    device(A).layerList.find(
      ({ layerIdObj, source }) => layerIdObj.sceneType === region && source.general.sourceId === 10,
    );
  const openTab = (place: number) => click(`.layer-attr-tab button:nth-child(${place})`);
  desk.connect();
  await expect.poll(() => desk.readLitKeys('screens')).toHaveProperty('Main');

  const at = await locateWindow(MAIN, 'PVW', { width: 3840, height: 1080 });
  await dropSource(A, 'Remote feed', at(1480, 815));
  await expect.poll(() => find()?.general.name).toBe('Presenter');
  await selectLayer(A, 2);

  // To leave the layer also ends its colour pick on the device.
  await openTab(4);
  await click(sectionSwitch('DSK'));
  await click('.key-picker > button:last-child:enabled');
  await expect.poll(() => find()?.cutout.cursor.enable).toBe(1);
  await selectLayer(A, 1);
  await expect.poll(() => find()?.cutout.cursor.enable).toBe(0);
  await selectLayer(A, 2);
  await click('.key-picker > button:last-child:enabled');
  await page.waitForSelector('.source-view[data-picking=true]');
  const [x, y] = await pointAt('.source-view', 0.05);
  await page.mouse.click(x, y);
  await expect.poll(() => find()?.cutout.hue.color).toEqual(GREEN);

  await openTab(1);
  await click(sectionSwitch('Mask'));
  await expect.poll(() => desk.read().faders[2]?.boundTo).toBe('maskTop');
  for (const percent of [5, 10, 20]) desk.pushFader(3, percent);
  const top = 54;
  await expect.poll(() => find()?.mask.top).toBe(top);
  await press('z', 'Control');
  await expect.poll(() => find()?.mask.top).toBe(0);
  await press('y', 'Control');
  await expect.poll(() => find()?.mask.top).toBe(top);

  // On air nothing changes without PGM EDIT.
  await take();
  await expect.poll(() => find(RegionFlag.PGM)).toMatchObject({ mask: { top }, cutout: { hue: { color: GREEN } } });
  await click('.view-window[data-scene=PGM]');
  await selectLayer(A, 2);
  await page.waitForSelector(`${sectionSwitch('Mask')}[disabled]`);
  await page.waitForSelector(`${toolButton('Lock layer')}[disabled]`);
});
