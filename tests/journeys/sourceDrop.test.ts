import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { openCanvasPage } from '../support/canvasPage';
import type { Spot } from '../support/show/hands';
import { sourceTile } from '../support/show/layerVerbs';
import { A } from '../support/showBench';

const MAIN_SIZE = { width: 3840, height: 1080 };

async function openLibrary() {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { service, locateWindow } = operator;
  return {
    ...operator,
    preview: await locateWindow(`${A}-1`, 'PVW', MAIN_SIZE),
    programme: await locateWindow(`${A}-1`, 'PGM', MAIN_SIZE),
    readSources: (region = RegionFlag.PVW) =>
      service.state.devices[A]?.layerList
        .filter(
          ({ enable, layerIdObj }) => enable && layerIdObj.sceneType === region && layerIdObj.attachScreenId === 1,
        )
        .map(({ source }) => source.general.sourceName),
  };
}

test('the mouse and the keyboard put sources on the preview, and nothing on air', async () => {
  const operator = await openLibrary();
  const { page, service, preview, programme, hold, locateTile, holdSource, dropSource, readSources } = operator;
  const { click, answer, text, untilGone } = operator;
  const onAir = readSources(RegionFlag.PGM);

  await holdSource(A, 'Camera 3', preview(60, 40));
  await page.keyboard.press('Escape');
  await untilGone('.drag-box');
  await page.mouse.up();
  await holdSource(A, 'Camera 3', programme(600, 400), false);
  await text('.drag-box').toContain('PGM edit');
  await page.mouse.up();

  await dropSource(A, 'Camera 2', preview(60, 40));
  await expect.poll(readSources).toEqual(['Presenter laptop', 'Camera 1', 'Camera 2']);
  await page.waitForSelector('[data-pvw=true][data-name="Camera 2"]');
  await dropSource(A, 'Speaker close-up', preview(1500, 800));
  await expect.poll(readSources).toEqual(['Presenter laptop', 'Speaker close-up', 'Camera 2']);

  // The keys that follow a drop are not for the card, but for the layer.
  expect(await page.$('.grip:focus')).toBeNull();
  const findPlace = () =>
    service.state.devices[A]?.layerList.find(({ source }) => source.general.sourceName === 'Speaker close-up')?.window;
  const { x = 0 } = findPlace() ?? {};
  await page.waitForSelector('.scene-layers [aria-pressed=true][title="Speaker close-up"]');
  await page.keyboard.press('ArrowRight');
  await expect.poll(() => findPlace()?.x).toBe(x + 1);
  await page.focus(sourceTile(A, 'Camera 3'));
  await click(`[data-device=${A}] [aria-label="More for Camera 3"]`);
  await click('::-p-text(New cropped source)');
  await answer('#crop-name', 'Lectern shot');
  await untilGone('.action-dialog');
  await page.type('#source-search', 'lectern s');
  await text('.source-library [role=tabpanel]').not.toContain('Camera');
  await text('.source-library .search-hit').toBe('Lectern s');
  await click(sourceTile(A, 'Lectern shot'));
  await page.keyboard.press('Enter');
  await expect.poll(readSources).toContain('Lectern shot');

  await click('.source-library .ant-input-clear-icon');
  await click('.source-library [role=tab][title=Screen]');
  service.cause(A, 'layerLimit', { count: 2 });
  const holdWing = async () => {
    await hold(await locateTile(A, 'Left wing'), preview(1850, 40));
    await page.waitForSelector('.drag-box .scene-thumbnail');
  };
  await holdWing();
  // The page judges anew at each move, by the new limit once it has read the description again.
  let down = 40;
  const isAllowed = async () => {
    down += down < 400 ? 10 : -360;
    await page.mouse.move(...preview(1850, down));
    return page.$eval('.drag-box', (box) => box.getAttribute('data-allowed'));
  };
  await expect.poll(isAllowed).toBe('false');
  await text('.drag-box').toContain('layer limit');
  await page.mouse.up();
  await untilGone('.drag-box');
  service.cause(A, 'layerLimit', { count: 16 });
  await holdWing();
  await expect.poll(isAllowed).toBe('true');
  await page.mouse.up();
  await expect.poll(() => readSources()?.slice(3)).toEqual(['Lectern shot', 'Left wing']);
  expect(readSources(RegionFlag.PGM)).toEqual(onAir);
});

test('a finger drags a source or scrolls the list, and a second finger cancels', async () => {
  const { page, preview, locateTile, readSources, untilGone } = await openLibrary();
  const readScroll = () => page.$eval('.source-library [data-virtuoso-scroller]', (list) => list.scrollTop);
  async function slide([x, y]: Spot, ...way: Spot[]) {
    const finger = await page.touchscreen.touchStart(x, y);
    for (const spot of way) await finger.move(...spot);
    return finger;
  }
  async function drag(name: string) {
    const [x, y] = await locateTile(A, name);
    const finger = await slide([x, y], [x + 14, y - 25], [x + 20, y - 60], preview(60, 40));
    await page.waitForSelector('.drag-box[data-allowed=true]');
    return finger;
  }

  const first = await drag('Camera 3');
  const second = await page.touchscreen.touchStart(...preview(3000, 40));
  await untilGone('.drag-box');
  await second.end();
  await first.end();
  await (await drag('Camera 2')).end();
  await expect.poll(readSources).toEqual(['Presenter laptop', 'Camera 1', 'Camera 2']);
  expect(await readScroll()).toBe(0);

  // The events carry their own times. On a busy machine the finger would otherwise seem to have rested.
  const [x, y] = await locateTile(A, 'Camera 3');
  const session = await page.createCDPSession();
  const timestamp = Date.now() / 1000;
  for (const [step, risePx] of [0, 25, 50, 75].entries()) {
    const touchPoints = [{ x, y: y - risePx }];
    const type = step === 0 ? 'touchStart' : 'touchMove';
    await session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: timestamp + step / 50 });
  }
  await expect.poll(readScroll).toBeGreaterThan(0);
  expect(await page.$('.drag-box')).toBeNull();
});
