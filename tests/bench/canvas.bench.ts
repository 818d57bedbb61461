import { setTimeout as sleep } from 'node:timers/promises';
import { buildSync } from 'esbuild';
import type { JSHandle } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { isStacked, listLayers } from '../../simulator/model/layers/findLayers';
import type { Rectangle } from '../../web/common/geometry/shapes';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { openCanvasPage } from '../support/canvasPage';
import { rect } from '../support/rect';
import { A, B } from '../support/showBench';
import type { BareScene } from './canvas/bareScene';
import { compare, median } from './measure';

const WING = { screenId: 2, width: 1920, height: 1080 };
const WINGS = [A, B].map((sn) => ({ sn, guid: `${sn}-${WING.screenId}` }));
/** A card carries only a few layers with a 4K source. */
const SINGLE_LINK_INPUT = 4;

/** Of preview and of programme, which makes 32 layers a screen. */
const WINDOWS = Array.from({ length: 16 }, (_, at) =>
  rect(40 + (at % 4) * 440, 30 + Math.floor(at / 4) * 240, 512, 288),
);
const DRAG_FRAMES = 90;
const IDLE_MS = 10_000;

type Canvas = Awaited<ReturnType<typeof openCanvasPage>>;
type At = [number, number];

test('the canvas with two screens of 32 layers', async () => {
  const canvas = await openCanvasPage({ widthPx: 1920, heightPx: 1080 });
  const { page, service, countDrawnFrames } = canvas;
  const { screens, layers, grip } = await showFullWings(canvas);

  await sleep(2000);
  console.log(`canvas frames in ten idle seconds: ${await countDrawnFrames(() => sleep(IDLE_MS))}`);

  await timeRequests(canvas, grip);

  const [bundle] = buildSync({
    entryPoints: ['tests/bench/canvas/bareScene.ts'],
    bundle: true,
    minify: true,
    write: false,
  }).outputFiles;
  await page.evaluate(bundle?.text ?? '');

  async function dragOurs(): Promise<number> {
    await page.mouse.move(...grip);
    await page.mouse.down();
    const frameMs = await timeDrag(canvas, grip);
    await page.keyboard.press('Escape');
    await page.mouse.up();
    await sleep(500);
    return frameMs;
  }

  async function dragBare(): Promise<number> {
    const scene = await page.evaluateHandle((...scene) => window.showBareScene(...scene), screens, layers);
    const frameMs = await timeDrag(canvas, grip, scene);
    await scene.evaluate((shown) => shown.remove());
    return frameMs;
  }

  await compare('canvas frame while a layer is dragged, against the bare drawing kit', 7, dragOurs, dragBare);

  service.faults.clear();
  await expect.poll(() => countDrawnFrames(() => sleep(500))).toBeGreaterThan(3);
  console.log(`canvas frames in ten idle seconds with live pictures: ${await countDrawnFrames(() => sleep(IDLE_MS))}`);
});

async function showFullWings({ service, click, send, locateWindow, text }: Canvas) {
  for (const { sn } of WINGS) {
    const device = service.state.devices[sn];
    const old = device ? listLayers(device, WING.screenId, RegionFlag.PGM).filter(isStacked) : [];
    send(
      sn,
      'DELETE layers',
      old.map(({ layerId }) => ({ layerId })),
    );
    const general = { sourceId: SINGLE_LINK_INPUT, sourceType: LayerSourceType.input };
    for (const sceneType of [RegionFlag.PVW, RegionFlag.PGM]) {
      const layerIdObj = { type: LayerTypeBit.normal, sceneType, attachScreenId: WING.screenId };
      send(
        sn,
        'PUT layers/create',
        WINDOWS.map((window) => ({ layerIdObj, window, source: { general } })),
      );
    }
  }
  await click(`.screen-row[data-guid=${WINGS[0]?.guid}] > button`);
  await click(`.screen-row[data-guid=${WINGS[1]?.guid}] > label`);

  const screens: Rectangle[] = [];
  const layers: Rectangle[] = [];
  for (const { guid } of WINGS) {
    for (const scene of ['PGM', 'PVW'] as const) {
      await text(`.view-window[data-guid=${guid}][data-scene=${scene}] .resources`).toMatch(/^16\//);
      const locate = await locateWindow(guid, scene, WING);
      const toPage = ({ x, y, width, height }: Rectangle) => {
        const [[left, top], [right, bottom]] = [locate(x, y), locate(x + width, y + height)];
        return rect(left, top, right - left, bottom - top);
      };
      screens.push(toPage({ x: 0, y: 0, ...WING }));
      layers.push(...WINDOWS.map(toPage));
    }
  }
  const { x = 0, y = 0, width = 0, height = 0 } = layers.at(-1) ?? {};
  return { screens, layers, grip: [x + width / 2, y + height / 2] as At };
}

/**
 * All that the page's thread does for one frame of a drag: event, stores, views, the mirror to the command thread,
 * requests and their reports, and drawing. Reading a pixel back makes it wait for the graphics card too.
 */
async function timeDrag({ page, countDrawnFrames }: Canvas, grip: At, bare?: JSHandle<BareScene>): Promise<number> {
  const readBusyMs = async () => ((await page.metrics()).TaskDuration ?? Number.NaN) * 1000;
  const startMs = await readBusyMs();
  const drawn = await countDrawnFrames(() =>
    page.evaluate(
      async ([x, y], frames, bare) => {
        const canvas = [...document.querySelectorAll<HTMLCanvasElement>('.layer-canvas canvas')].at(-1);
        const gl = canvas?.getContext('webgl2');
        for (let frame = 0; frame < frames; frame++) {
          const [clientX, clientY] = [x - 120 - (frame % 45) * 4, y - 60 - (frame % 45) * 2];
          if (bare) bare.moveTo(clientX, clientY);
          else window.dispatchEvent(new PointerEvent('pointermove', { pointerId: 1, clientX, clientY, altKey: true }));
          await new Promise(requestAnimationFrame);
          gl?.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
        }
      },
      grip,
      DRAG_FRAMES,
      bare,
    ),
  );
  expect(drawn, 'every step is drawn').toBeGreaterThanOrEqual(DRAG_FRAMES);
  return ((await readBusyMs()) - startMs) / DRAG_FRAMES;
}

/**
 * With the browser's own mouse: from the moment of each move until a request with its rectangle, or a newer one, is
 * handed to the browser. In a steady drag a move may have to wait for the answer to the one before.
 */
async function timeRequests({ page, passFrames }: Canvas, [x, y]: At): Promise<void> {
  const delays = await page.evaluateHandle(() => {
    const [delaysMs, waiting]: [number[], number[]] = [[], []];
    window.addEventListener('pointermove', ({ buttons, timeStamp }) => buttons && waiting.push(timeStamp), true);
    const { fetch } = window;
    window.fetch = (url, options) => {
      const nowMs = performance.now();
      if (String(url).includes('layers/window')) delaysMs.push(...waiting.splice(0).map((movedMs) => nowMs - movedMs));
      return fetch(url, options);
    };
    return delaysMs;
  });
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.keyboard.down('Alt');
  for (const [manner, restMs, down] of [
    ['single moves', 100, -20],
    ['a steady drag', 0, -40],
  ] as const) {
    const startMs = performance.now();
    for (let step = 0; step < DRAG_FRAMES; step++) {
      await page.mouse.move(x - step * 3, y + down);
      // The browser hands a move over with its next frame, so the moves must fall anywhere between two frames.
      if (restMs > 0) await sleep(restMs + (step % 17));
    }
    const stepMs = (performance.now() - startMs) / DRAG_FRAMES;
    await passFrames(30);
    const delayMs = median(await delays.evaluate((delaysMs) => delaysMs.splice(0)));
    console.log(
      `pointer move to request out, ${manner}: ${delayMs.toFixed(2)} ms (a move every ${stepMs.toFixed(2)} ms)`,
    );
  }
  await page.keyboard.up('Alt');
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await passFrames(30);
}
