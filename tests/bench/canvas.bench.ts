import { setTimeout as sleep } from 'node:timers/promises';
import { buildSync } from 'esbuild';
import type { JSHandle, Page } from 'puppeteer-core';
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
const EXTRA_WINGS = ['SIM30006X001', 'SIM30006X002', 'SIM30006X003', 'SIM30006X004', 'SIM30006X005', 'SIM30006X006'];
/** Of preview and of programme, which makes 32 layers a screen. */
const WINDOWS = Array.from({ length: 16 }, (_, at) =>
  rect(40 + (at % 4) * 440, 30 + Math.floor(at / 4) * 240, 512, 288),
);
const DRAG_FRAMES = 90;
const IDLE_MS = 10_000;
/** A device's streams go on for a while after the last view of them has closed. */
const LINGER_MS = 6000;

type Canvas = Awaited<ReturnType<typeof openCanvasPage>>;
type At = [number, number];

/** Where the last layer is held, and how far it is dragged at most. */
interface Grip {
  at: At;
  reach: number;
}

test('the canvas with two screens of 32 layers', async () => {
  const canvas = await openCanvasPage({ widthPx: 1920, heightPx: 1080 });
  const { page, service, countDrawnFrames } = canvas;
  const urls = await noteStreams(page);
  const wings = await showFullWings(canvas, [A, B]);

  await sleep(2000);
  console.log(`canvas frames in ten idle seconds: ${await countDrawnFrames(() => sleep(IDLE_MS))}`);

  await timeRequests(canvas, wings.grip, 'stand-in pictures');
  await compareDrag(canvas, wings, 'two screens');

  service.faults.clear();
  await expect.poll(() => countDrawnFrames(() => sleep(500))).toBeGreaterThan(3);
  console.log(`canvas frames in ten idle seconds with live pictures: ${await countDrawnFrames(() => sleep(IDLE_MS))}`);
  await timeRequests(canvas, wings.grip, 'live pictures');
  await comparePlaying(canvas, [...urls]);
});

test('the canvas with eight screens of 32 layers', async () => {
  const canvas = await openCanvasPage({ widthPx: 1920, heightPx: 1080, extraDevices: EXTRA_WINGS.length });
  await compareDrag(canvas, await showFullWings(canvas, [A, B, ...EXTRA_WINGS]), 'eight screens');
});

const bundle = (name: string) =>
  buildSync({ entryPoints: [`tests/bench/canvas/${name}.ts`], bundle: true, minify: true, write: false }).outputFiles[0]
    ?.text ?? expect.unreachable();

type Wings = Awaited<ReturnType<typeof showFullWings>>;

async function compareDrag(canvas: Canvas, { screens, layers, grip }: Wings, what: string): Promise<void> {
  const { page } = canvas;
  await page.evaluate(bundle('bareScene'));

  async function dragOurs(): Promise<number> {
    await page.mouse.move(...grip.at);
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

  await compare(`canvas frame while a layer is dragged, ${what}, against the bare drawing kit`, 7, dragOurs, dragBare);
}

/** The addresses of the preview streams that the page opens from now on. */
async function noteStreams(page: Page): Promise<Set<string>> {
  const urls = new Set<string>();
  const session = await page.createCDPSession();
  session.on('Network.webSocketCreated', ({ url }) => url.includes('/echo/') && urls.add(url));
  await session.send('Network.enable');
  return urls;
}

async function comparePlaying({ page, goTo, countDrawnFrames }: Canvas, urls: string[]): Promise<void> {
  const session = await page.browser().target().createCDPSession();
  await page.evaluate(bundle('bareStreams'));

  async function readProcessorMs(): Promise<number> {
    const { processInfo } = await session.send('SystemInfo.getProcessInfo');
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime * 1000, 0);
  }

  async function measure(): Promise<number> {
    await sleep(2000);
    const startMs = await readProcessorMs();
    await sleep(IDLE_MS);
    return (await readProcessorMs()) - startMs;
  }

  async function playOurs(): Promise<number> {
    await goTo('/editor');
    await expect.poll(() => countDrawnFrames(() => sleep(500))).toBeGreaterThan(3);
    return measure();
  }

  async function playBare(): Promise<number> {
    await goTo('/screen');
    await sleep(LINGER_MS);
    const stop = await page.evaluateHandle((urls) => window.playBareStreams(urls), urls);
    const processorMs = await measure();
    await stop.evaluate((stop) => stop());
    return processorMs;
  }

  const figure = 'processor time of all processes in ten idle seconds with live pictures, against decoding the streams';
  await compare(figure, 3, playOurs, playBare);
}

async function showFullWings({ service, click, send, locateWindow, text }: Canvas, snList: string[]) {
  for (const sn of snList) {
    const device = service.state.devices[sn];
    const old = device ? listLayers(device, WING.screenId, RegionFlag.PGM).filter(isStacked) : [];
    send(
      sn,
      'DELETE layers',
      old.map(({ layerId }) => ({ layerId })),
    );
    const general = old[0]?.source.general ?? { sourceId: 0, sourceType: LayerSourceType.empty };
    for (const sceneType of [RegionFlag.PVW, RegionFlag.PGM]) {
      const layerIdObj = { type: LayerTypeBit.normal, sceneType, attachScreenId: WING.screenId };
      send(
        sn,
        'PUT layers/create',
        WINDOWS.map((window) => ({ layerIdObj, window, source: { general } })),
      );
    }
  }
  const guids = snList.map((sn) => `${sn}-${WING.screenId}`);
  for (const [at, guid] of guids.entries()) {
    await click(`.screen-row[data-guid=${guid}] > ${at === 0 ? 'button' : 'label'}`);
  }

  const screens: Rectangle[] = [];
  const layers: Rectangle[] = [];
  for (const guid of guids) {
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
  const grip: Grip = { at: [x + width / 2, y + height / 2], reach: (screens[0]?.width ?? 0) / 2 };
  return { screens, layers, grip };
}

/**
 * All that the page's thread does for one frame of a drag: event, stores, views, the mirror to the command thread,
 * requests and their reports, and drawing. Reading a pixel back makes it wait for the graphics card too.
 */
async function timeDrag({ page, countDrawnFrames }: Canvas, grip: Grip, bare?: JSHandle<BareScene>): Promise<number> {
  const readBusyMs = async () => ((await page.metrics()).TaskDuration ?? Number.NaN) * 1000;
  const startMs = await readBusyMs();
  const drawn = await countDrawnFrames(() =>
    page.evaluate(
      async ({ at: [x, y], reach }, frames, bare) => {
        const canvas = [...document.querySelectorAll<HTMLCanvasElement>('.layer-canvas canvas')].at(-1);
        const gl = canvas?.getContext('webgl2');
        for (let frame = 0; frame < frames; frame++) {
          const way = reach * (0.4 + (frame % 45) / 75);
          const [clientX, clientY] = [x - way, y - way / 2];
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
 * handed to the browser, against the time until the page gets the move. In a steady drag a move may have to wait for the
 * answer to the one before.
 */
async function timeRequests({ page, passFrames }: Canvas, { at: [x, y] }: Grip, pictures: string): Promise<void> {
  const delays = await page.evaluateHandle(() => {
    const [eventsMs, requestsMs, waiting]: [number[], number[], number[]] = [[], [], []];
    const onMove = ({ buttons, timeStamp }: PointerEvent) => {
      if (!buttons) return;
      eventsMs.push(performance.now() - timeStamp);
      waiting.push(timeStamp);
    };
    window.addEventListener('pointermove', onMove, true);
    const { fetch } = window;
    window.fetch = (url, options) => {
      const nowMs = performance.now();
      if (String(url).includes('layers/window'))
        requestsMs.push(...waiting.splice(0).map((movedMs) => nowMs - movedMs));
      return fetch(url, options);
    };
    const stop = () => {
      window.removeEventListener('pointermove', onMove, true);
      window.fetch = fetch;
    };
    return { take: () => [eventsMs.splice(0), requestsMs.splice(0)] as const, stop };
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
    const [eventMs, requestMs] = (await delays.evaluate(({ take }) => take())).map(median) as [number, number];
    console.log(
      `pointer move to request out, ${manner} with ${pictures}, against the page getting the move: ` +
        `${(requestMs / eventMs).toFixed(2)} x (${requestMs.toFixed(2)} ms against ${eventMs.toFixed(2)} ms, ` +
        `a move every ${stepMs.toFixed(2)} ms)`,
    );
  }
  await delays.evaluate(({ stop }) => stop());
  await page.keyboard.up('Alt');
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await passFrames(30);
}
