import { setTimeout as sleep } from 'node:timers/promises';
import { buildSync } from 'esbuild';
import type { JSHandle, Page } from 'puppeteer-core';
import { expect, test, vi } from 'vitest';
import { isOsdLayer, isStacked, listLayers } from '../../simulator/model/layers/findLayers';
import type { Rectangle } from '../../web/common/geometry/shapes';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { openCanvasPage } from '../support/canvasPage';
import { rect } from '../support/rect';
import { A, B, MAIN } from '../support/showBench';
import type { BareScene } from './canvas/bareScene';
import { fillScreen, WINDOWS } from './fillScreen';
import { compare, median } from './measure';

const WING = { screenId: 2, width: 1920, height: 1080 };
/** A screen that two devices drive, each one half. */
const MAIN_SCREEN = { screenId: 1, width: 3840, height: 1080 };
const HALF_OF_MAIN = 1920;
const EXTRA_WINGS = ['SIM30006X001', 'SIM30006X002', 'SIM30006X003', 'SIM30006X004', 'SIM30006X005', 'SIM30006X006'];
const DRAG_FRAMES = 90;
const IDLE_MS = 10_000;
/** How long the streams of a device go on after the last view of them has closed. */
const LINGER_MS = 6000;
const LIVE_PICTURES = '.layer-canvas .videos';
const BORDER_WIDTH = '[data-field=borerWidth]';

type Canvas = Awaited<ReturnType<typeof openCanvasPage>>;
type At = [number, number];
/** The event that a drag listens to: the canvas follows the first, and a slider the second. */
type DragEventName = 'pointermove' | 'mousemove';

test('the canvas with two screens of 32 layers', async () => {
  const canvas = await openCanvasPage({ widthPx: 1920, heightPx: 1080 });
  const { page, service, countDrawnFrames } = canvas;
  const urls = await noteStreams(page);
  const wings = await showFullWings(canvas, [A, B]);
  const { grip } = wings;

  await sleep(2000);
  console.log(`canvas frames in ten idle seconds: ${await countDrawnFrames(() => sleep(IDLE_MS))}`);

  showClock(canvas);
  await sleep(2000);
  const clockFrames = await countDrawnFrames(() => sleep(IDLE_MS));
  console.log(`canvas frames in ten idle seconds with one clock: ${clockFrames}`);
  expect(clockFrames).toBeLessThanOrEqual(11);
  hideClock(canvas);

  await timeRequests(canvas, grip, 'stand-in pictures');

  const { dragFrom, dragLayer, dragBare } = await prepareDrags(canvas, wings);
  await compare('canvas frame while a layer is dragged, against the bare drawing kit', 7, dragLayer, dragBare);

  const handle = await showBorderWidth(canvas, grip);
  const borderPath = toPath(([x, y], step) => [x + 10 + step * 2, y], handle);
  const requests = vi.spyOn(service, 'answer');
  const requestGapsMs: number[] = [];

  async function dragBorder(): Promise<number> {
    requests.mockClear();
    const startMs = performance.now();
    const frameMs = await dragFrom(handle, borderPath, 'mousemove');
    const sent = requests.mock.calls.filter(([{ name }]) => name === 'PUT layers/border').length;
    requestGapsMs.push((performance.now() - startMs) / sent);
    return frameMs;
  }

  await compare('canvas frame while a border is dragged, against the bare drawing kit', 7, dragBorder, dragBare);
  console.log(`between two requests for a dragged border: ${median(requestGapsMs).toFixed(0)} ms`);
  requests.mockRestore();

  service.faults.clear();
  await page.waitForSelector(LIVE_PICTURES);
  console.log(`canvas frames in ten idle seconds with live pictures: ${await countDrawnFrames(() => sleep(IDLE_MS))}`);
  await timeRequests(canvas, grip, 'live pictures');
  await comparePlaying(canvas, [...urls]);
});

test('a layer that is dragged between the devices of a screen of 64 layers', async () => {
  const canvas = await openCanvasPage({ widthPx: 1920, heightPx: 1080 });
  const { page, service, locateWindow, text } = canvas;
  for (const [at, sn] of [A, B].entries()) {
    fillScreen(
      canvas,
      sn,
      MAIN_SCREEN.screenId,
      WINDOWS.map((window) => ({ ...window, x: window.x + at * HALF_OF_MAIN })),
    );
  }
  await text(`.view-window[data-guid=${MAIN}][data-scene=PVW] .resources`).toMatch(/^32\//);
  const preview = await locateWindow(MAIN, 'PVW', MAIN_SCREEN);
  const last = WINDOWS.at(-1) ?? expect.unreachable();
  const grip = preview(HALF_OF_MAIN + last.x + last.width / 2, last.y + last.height / 2);
  const reach = grip[0] - preview(last.x + last.width / 2, 0)[0];
  const { dragFrom } = await prepareDrags(canvas, { screens: [], layers: [], grip });
  const path = toPath(([x, y], step) => [x - reach * (1 - Math.abs(1 - step / 22)), y - 10 - step], grip);
  const requests = vi.spyOn(service, 'answer');

  async function drag(isJudgedByPlugin: boolean): Promise<number> {
    const setPlugin = (sn: string, isOn: boolean) => {
      const plugin = Reflect.get(window, '__RESOURCE_ASSESS_DEBUG__')?.getLayerAsser(sn);
      if (!plugin?.getWasmInstance()) return false;
      plugin.pluginEnable = isOn;
      return true;
    };
    for (const sn of [A, B]) await expect.poll(() => page.evaluate(setPlugin, sn, isJudgedByPlugin)).toBe(true);
    requests.mockClear();
    const frameMs = await dragFrom(grip, path, 'pointermove');
    const sent = requests.mock.calls.map(([{ name }]) => name);
    expect(sent).toContain('PUT layers/window');
    expect(sent.some((name) => name.includes('/assess/'))).toBe(!isJudgedByPlugin);
    return frameMs;
  }

  await compare(
    'canvas frame while a layer is dragged across cards with the plug-in, against the service',
    7,
    () => drag(true),
    () => drag(false),
  );
});

test('the canvas with changed colours on 16 of its 64 layers', async () => {
  const canvas = await openCanvasPage({ widthPx: 1920, heightPx: 1080 });
  const { dragLayer, dragBare } = await prepareDrags(canvas, await showFullWings(canvas, [A, B]));
  const device = canvas.service.state.devices[A];
  const looked = device ? listLayers(device, WING.screenId, RegionFlag.PVW).filter(isStacked) : [];
  expect(looked).toHaveLength(16);
  canvas.send(
    A,
    'PUT layers/monochrome',
    looked.map(({ layerId }) => ({ layerId, isMonochrome: OnOff.on })),
  );
  await sleep(1000);
  const figure = 'canvas frame with changed colours on 16 layers, against the bare kit with a filter on each';
  await compare(figure, 7, dragLayer, () => dragBare(looked.length));
});

test('the canvas with eight screens of 32 layers', async () => {
  const canvas = await openCanvasPage({ widthPx: 1920, heightPx: 1080, extraDevices: EXTRA_WINGS.length });
  const { dragLayer, dragBare } = await prepareDrags(canvas, await showFullWings(canvas, [A, B, ...EXTRA_WINGS]));
  await compare(
    'canvas frame while a layer is dragged on one of eight screens, against the bare kit',
    7,
    dragLayer,
    dragBare,
  );
});

const bundle = (name: string) =>
  buildSync({ entryPoints: [`tests/bench/canvas/${name}.ts`], bundle: true, minify: true, write: false }).outputFiles[0]
    ?.text ?? expect.unreachable();

type Wings = Awaited<ReturnType<typeof showFullWings>>;

async function prepareDrags(canvas: Canvas, { screens, layers, grip }: Wings) {
  const { page } = canvas;
  await page.evaluate(bundle('bareScene'));

  async function dragFrom(start: At, path: At[], event: DragEventName): Promise<number> {
    await page.mouse.move(...start);
    await page.mouse.down();
    const frameMs = await timeDrag(canvas, path, event);
    await page.keyboard.press('Escape');
    await page.mouse.up();
    await sleep(500);
    return frameMs;
  }

  const reach = (screens[0]?.width ?? 0) / 2;
  const layerPath = toPath(([x, y], step) => [x - reach * (0.4 + step / 75), y - reach * (0.2 + step / 150)], grip);
  const dragLayer = () => dragFrom(grip, layerPath, 'pointermove');

  async function dragBare(filteredCount = 0): Promise<number> {
    const scene = await page.evaluateHandle(
      (...scene) => window.showBareScene(...scene),
      screens,
      layers,
      filteredCount,
    );
    const frameMs = await timeDrag(canvas, layerPath, scene);
    await scene.evaluate((shown) => shown.remove());
    return frameMs;
  }

  return { dragFrom, dragLayer, dragBare };
}

/** Gathers the addresses of the preview streams that the page opens from now on. */
async function noteStreams(page: Page): Promise<Set<string>> {
  const urls = new Set<string>();
  const session = await page.createCDPSession();
  session.on('Network.webSocketCreated', ({ url }) => url.includes('/echo/') && urls.add(url));
  await session.send('Network.enable');
  return urls;
}

async function comparePlaying({ page, goTo }: Canvas, urls: string[]): Promise<void> {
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
    await page.waitForSelector(LIVE_PICTURES);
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

/** Shows a clock on a wing, in place of the OSD layer that the device has elsewhere. */
function showClock({ service, send }: Canvas): void {
  const { osdTemplateList, layerList } = service.state.devices[A] ?? expect.unreachable();
  const { layerId } = layerList.find(isOsdLayer) ?? expect.unreachable();
  const sourceId = osdTemplateList.find(({ name }) => name === 'Clock')?.id ?? 0;
  send(A, 'DELETE layers', [{ layerId }]);
  send(A, 'PUT layers/create', [
    {
      layerIdObj: { type: LayerTypeBit.osd, sceneType: RegionFlag.PGM, attachScreenId: WING.screenId },
      source: { general: { sourceId, sourceType: LayerSourceType.textOSD } },
      window: rect(0, 0, WING.width, WING.height),
    },
  ]);
}

function hideClock({ service, send }: Canvas): void {
  const { layerId } = service.state.devices[A]?.layerList.find(isOsdLayer) ?? expect.unreachable();
  send(A, 'PUT layers/switch', [{ layerId, enable: OnOff.off }]);
}

async function showFullWings(canvas: Canvas, snList: string[]) {
  const { click, locateWindow, text } = canvas;
  for (const sn of snList) fillScreen(canvas, sn, WING.screenId, WINDOWS);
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
  return { screens, layers, grip: [x + width / 2, y + height / 2] as At };
}

/** Selects the layer under the grip, switches its border on, and gives the place of the handle for its width. */
async function showBorderWidth({ page, click, pointAt }: Canvas, grip: At): Promise<At> {
  await page.mouse.click(...grip);
  await click('[role=switch][aria-label=Border]');
  await page.waitForSelector(`${BORDER_WIDTH} .ant-slider:not(.ant-slider-disabled)`);
  await page.$eval(BORDER_WIDTH, (field) => field.scrollIntoView({ block: 'center' }));
  return pointAt(`${BORDER_WIDTH} .ant-slider-handle`);
}

/** The way of the pointer, which it goes twice, so that each frame has a new place. */
const toPath = (toPlace: (start: At, step: number) => At, start: At) =>
  Array.from({ length: DRAG_FRAMES }, (_, frame) => toPlace(start, frame % 45));

/**
 * Times what the page's thread does for one frame of a drag: event, stores, views, the mirror to the command thread,
 * requests and their reports, and drawing. Reading a pixel back makes it wait for the graphics card too.
 */
async function timeDrag(
  { page, countDrawnFrames }: Canvas,
  path: At[],
  mover: DragEventName | JSHandle<BareScene>,
): Promise<number> {
  const readBusyMs = async () => ((await page.metrics()).TaskDuration ?? Number.NaN) * 1000;
  const startMs = await readBusyMs();
  const drawn = await countDrawnFrames(() =>
    page.evaluate(
      async (path, mover) => {
        const canvas = [...document.querySelectorAll<HTMLCanvasElement>('.layer-canvas canvas')].at(-1);
        const gl = canvas?.getContext('webgl2');
        for (const [clientX, clientY] of path) {
          const place = { pointerId: 1, clientX, clientY, altKey: true, bubbles: true };
          if (typeof mover !== 'string') mover.moveTo(clientX, clientY);
          // Some views listen at the window and others at the document.
          else document.dispatchEvent(new PointerEvent(mover, place));
          await new Promise(requestAnimationFrame);
          gl?.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
        }
      },
      path,
      mover,
    ),
  );
  const busyMs = (await readBusyMs()) - startMs;
  // On a busy machine two steps of a slider may share a frame.
  const leastDrawn = mover === 'mousemove' ? DRAG_FRAMES / 2 : DRAG_FRAMES;
  expect(drawn, 'the steps are drawn').toBeGreaterThanOrEqual(leastDrawn);
  return busyMs / Math.min(drawn, DRAG_FRAMES);
}

/**
 * Times requests with the browser's own mouse: from each move until a request with its rectangle, or a newer one, is
 * handed to the browser, against the time until the page gets the move. In a steady drag a move may have to wait for
 * the answer to the one before.
 */
async function timeRequests({ page, passFrames }: Canvas, [x, y]: At, pictures: string): Promise<void> {
  const sender = page.workers().find((worker) => worker.url().includes('requestThread')) ?? expect.unreachable();
  const requests = await sender.evaluateHandle(() => {
    const sentMs: number[] = [];
    const { fetch } = globalThis;
    globalThis.fetch = (url, options) => {
      if (String(url).includes('layers/window')) sentMs.push(performance.timeOrigin + performance.now());
      return fetch(url, options);
    };
    return { take: () => sentMs.splice(0), stop: () => void Object.assign(globalThis, { fetch }) };
  });
  const moves = await page.evaluateHandle(() => {
    const eventsMs: number[] = [];
    let waiting: number[] = [];
    /** The times of the moves that each request covers. */
    const covered: number[][] = [];
    const onMove = ({ buttons, timeStamp }: PointerEvent) => {
      if (!buttons) return;
      eventsMs.push(performance.now() - timeStamp);
      waiting.push(performance.timeOrigin + timeStamp);
    };
    window.addEventListener('pointermove', onMove, true);
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (message, ...others: []) {
      if (message.request?.url.includes('layers/window')) {
        covered.push(waiting);
        waiting = [];
      }
      postMessage.call(this, message, ...others);
    };
    const stop = () => {
      window.removeEventListener('pointermove', onMove, true);
      Worker.prototype.postMessage = postMessage;
    };
    return { take: () => ({ eventsMs: eventsMs.splice(0), covered: covered.splice(0) }), stop };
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
      // The browser hands a move over with its next frame, so the moves fall anywhere between two frames.
      if (restMs > 0) await sleep(restMs + (step % 17));
    }
    const stepMs = (performance.now() - startMs) / DRAG_FRAMES;
    await passFrames(30);
    const { eventsMs, covered } = await moves.evaluate(({ take }) => take());
    const sentMs = await requests.evaluate(({ take }) => take());
    const eventMs = median(eventsMs);
    const requestMs = median(covered.flatMap((moved, at) => moved.map((ms) => (sentMs[at] ?? Number.NaN) - ms)));
    console.log(
      `pointer move to request out, ${manner} with ${pictures}, against the page getting the move: ` +
        `${(requestMs / eventMs).toFixed(2)} x (${requestMs.toFixed(2)} ms against ${eventMs.toFixed(2)} ms, ` +
        `a move every ${stepMs.toFixed(2)} ms)`,
    );
  }
  await moves.evaluate(({ stop }) => stop());
  await requests.evaluate(({ stop }) => stop());
  await page.keyboard.up('Alt');
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await passFrames(30);
}
