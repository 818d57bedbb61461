import { expect, test } from 'vitest';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { openCanvasPage } from '../support/canvasPage';
import { rect } from '../support/rect';
import { switchKey, T_BAR } from '../support/show/switchingVerbs';
import { A, B, MAIN } from '../support/showBench';

const WALL = { width: 3840, height: 1080 };
/** Two layers in the preview. The other device has a layer with the id of the first. */
const [SLIDES, INSET] = [98304, 98305];
const ON_AIR = 65537;
const EMPTY_SCREEN = [33, 38, 48];

async function openCanvas() {
  const canvas = await openCanvasPage({ widthPx: 1600, heightPx: 900 });
  const { service } = canvas;
  const readWindow = (sn: string, id: number) =>
    service.state.devices[sn]?.layerList.find(({ layerId }) => layerId === id)?.window;

  return {
    ...canvas,
    readWindow,
    windowOf: (sn: string, id: number) => expect.poll(() => readWindow(sn, id)),
  };
}

test('layers are moved, sized and put back with mouse, keys and fingers, and the programme only on purpose', async () => {
  const { page, press, click, untilGone, setPgmEdit, locateWindow, readColour, readWindow, windowOf, hold, drag } =
    await openCanvas();
  const preview = await locateWindow(MAIN, 'PVW', WALL);
  const programme = await locateWindow(MAIN, 'PGM', WALL);

  // Near the corner the layer snaps into it, and is drawn there.
  expect(await readColour(preview(80, 200))).toEqual(EMPTY_SCREEN);
  await drag(preview(1400, 800), preview(168, 128));
  await windowOf(A, INSET).toEqual(rect(0, 0, 480, 270));
  await expect.poll(() => readColour(preview(80, 200))).not.toEqual(EMPTY_SCREEN);

  await drag(preview(480, 270), preview(955, 535));
  await windowOf(A, INSET).toEqual(rect(0, 0, 960, 540));

  await page.keyboard.press('ArrowRight');
  await click(switchKey('SWAP'));
  await press('ArrowDown', 'Shift');
  const placed = rect(1, 10, 960, 540);
  await windowOf(A, INSET).toEqual(placed);

  await hold(preview(400, 300), preview(800, 500));
  await windowOf(A, INSET).not.toEqual(placed);
  await expect.poll(() => readColour(preview(80, 200)), { message: 'it leaves no trail' }).toEqual(EMPTY_SCREEN);
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await windowOf(A, INSET).toEqual(placed);

  // A rubber band over the halves of both devices catches a layer of each, and the two move as one.
  await drag(preview(1900, 1050), preview(1600, 800));
  await page.keyboard.down('Control');
  await drag(preview(1950, 1050), preview(2300, 800));
  await page.keyboard.up('Control');
  await drag(preview(2800, 500), preview(2800, 402));
  await windowOf(A, SLIDES).toEqual(rect(160, 0, 1600, 900));
  await windowOf(B, SLIDES).toEqual(rect(2080, 0, 1600, 900));
  expect(readWindow(A, INSET)).toEqual(placed);

  const onAir = readWindow(A, ON_AIR);
  await drag(programme(500, 400), programme(414, 314));
  await page.waitForSelector('[data-scene=PGM][data-active=true]');
  await page.waitForSelector('.toast[data-kind=warning]');
  expect(readWindow(A, ON_AIR)).toEqual(onAir);
  await setPgmEdit(MAIN, true);
  await page.keyboard.press('ArrowRight');
  await windowOf(A, ON_AIR).toEqual({ ...onAir, x: 81 });
  await drag(programme(500, 400), programme(414, 314));
  await windowOf(A, ON_AIR).toEqual(rect(0, 0, 1120, 630));

  // A second finger ends the drag of the first, and the two zoom.
  const first = await page.touchscreen.touchStart(...preview(400, 300));
  await first.move(...preview(700, 500));
  await windowOf(A, INSET).not.toEqual(placed);
  const second = await page.touchscreen.touchStart(...preview(1200, 500));
  await second.move(...preview(1700, 500));
  await second.end();
  await first.end();
  await windowOf(A, INSET).toEqual(placed);
  const zoomed = await locateWindow(MAIN, 'PVW', WALL);
  expect((zoomed(1000, 0)[0] - zoomed(0, 0)[0]) / (preview(1000, 0)[0] - preview(0, 0)[0])).toBeCloseTo(2, 1);

  const hasGrid = () =>
    page.$eval('.layer-canvas .surface', (surface) => getComputedStyle(surface).backgroundImage !== 'none');
  expect(await hasGrid()).toBe(true);
  for (const isShown of [false, true]) {
    await click('.zoom-figure');
    await click(`[role=menuitemcheckbox][aria-checked=${!isShown}]`);
    await expect.poll(hasGrid).toBe(isShown);
    await untilGone('[role=menu]');
  }
});

test('the canvas draws only what changes, follows the T-bar and outlives its WebGL context', async () => {
  const { page, service, other, locateWindow, readColour, countDrawnFrames, passFrames, pointAt, holdTBar } =
    await openCanvas();
  const preview = await locateWindow(MAIN, 'PVW', WALL);
  const programme = await locateWindow(MAIN, 'PGM', WALL);
  const framesAtRest = () => expect.poll(() => countDrawnFrames(() => passFrames(20)));
  await framesAtRest().toBe(0);
  expect(await countDrawnFrames(() => page.mouse.move(...preview(900, 500), { steps: 10 }))).toBe(0);

  other('PUT layers/switch', { sn: B, body: [{ layerId: SLIDES, enable: OnOff.off }] });
  await expect.poll(() => readColour(preview(2800, 500))).toEqual(EMPTY_SCREEN);
  const slides = await readColour(preview(900, 500));
  expect(slides).not.toEqual(EMPTY_SCREEN);

  await page.$eval('.layer-canvas canvas', (canvas) => {
    canvas.dataset.lost = '';
    canvas.getContext('webgl2')?.getExtension('WEBGL_lose_context')?.loseContext();
  });
  await page.waitForSelector('.layer-canvas canvas:not([data-lost])');
  await expect.poll(() => readColour(preview(900, 500))).toEqual(slides);

  // Half way, the programme is the mean of both looks, also where the new one has nothing.
  const old = await readColour(programme(2800, 500));
  const grip = await pointAt(T_BAR);
  await holdTBar(50);
  const mean = old.map((value, at) => (value + (EMPTY_SCREEN[at] ?? 0)) / 2);
  const readDistance = async () =>
    Math.hypot(...(await readColour(programme(2800, 500))).map((value, at) => value - (mean[at] ?? 0)));
  expect(Math.hypot(...old.map((value, at) => value - (mean[at] ?? 0)))).toBeGreaterThan(12);
  await expect.poll(readDistance).toBeLessThan(4);
  await framesAtRest().toBe(0);
  await page.mouse.move(...grip);
  await page.mouse.up();

  service.faults.clear();
  await expect.poll(() => readColour(preview(900, 500))).not.toEqual(slides);
});
