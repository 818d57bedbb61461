import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { openCanvasPage } from '../support/canvasPage';
import { A, MAIN } from '../support/showBench';

const MAIN_SIZE = { width: 3840, height: 1080 };

async function openOsdTab() {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { service, click, locateWindow, pointAt, drag } = operator;
  const programme = await locateWindow(MAIN, 'PGM', MAIN_SIZE);
  await click('.source-library [role=tab][title=OSD]');
  const locatePreset = (name: string) => pointAt(`[data-device=${A}] .osd-preset[data-name="${name}"]`);
  return {
    ...operator,
    programme,
    dropPreset: async (name: string) => drag(await locatePreset(name), programme(600, 400)),
    readOsd: () =>
      service.state.devices[A]?.layerList.find(
        ({ layerIdObj }) => layerIdObj.type === LayerTypeBit.osd && layerIdObj.sceneType === RegionFlag.PGM,
      ),
  };
}

test('a clock goes on air by a drop, is moved and set there, and costs one frame a second', async () => {
  const operator = await openOsdTab();
  const { programme, dropPreset, readOsd, setPgmEdit, countDrawnFrames, drag, text, click, page } = operator;
  await dropPreset('Clock');
  expect(readOsd()?.enable).toBe(0);
  await setPgmEdit(MAIN, true);
  await dropPreset('Clock');
  await expect.poll(() => readOsd()).toMatchObject({ enable: 1, osd: { preset: { name: 'Clock' } } });
  const readBox = () => readOsd()?.osd?.osdInfo.text?.components[0];
  await sleep(1500);

  const frames = await countDrawnFrames(() => sleep(10_000));
  expect(frames).toBeGreaterThan(5);
  expect(frames).toBeLessThanOrEqual(11);

  const before = readBox()?.position;
  // A click on empty ground selects nothing. A finger that pans then leaves the clock where it is.
  await page.mouse.click(...programme(-60, 400));
  const [x, y] = programme(1500, 90);
  const finger = await page.touchscreen.touchStart(x, y);
  for (const part of [0.3, 0.6, 1]) await finger.move(x - 60 * part, y + 40 * part);
  await sleep(500);
  expect(readBox()?.position).toEqual(before);
  await finger.move(x, y);
  await finger.end();
  await drag(programme(1500, 90), programme(1300, 390));
  await expect.poll(() => readBox()?.position.x).toBeLessThan((before?.x ?? 0) - 150);
  await text('.layer-attributes').toContain('Network Time');
  await click('::-p-text(Local Time)');
  await expect.poll(() => readBox()?.date?.timeSource).toBe(0);

  await dropPreset('Event board');
  await expect.poll(() => readOsd()?.osd?.osdInfo.text?.components.length).toBe(4);
});
