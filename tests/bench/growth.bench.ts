import { setTimeout as sleep } from 'node:timers/promises';
import { afterAll, expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { A, MAIN } from '../support/showBench';
import { readThreadClock } from './threadClock';
import { timeUntilQuiet } from './timeUntilQuiet';

const [SMALL, LARGE] = [4, 200];
/** How many devices the first project has without extra ones. */
const OWN_DEVICES = 4;
const REPORTS = 300;
const REPORT_PAUSE_MS = 20;
const DRAG_FRAMES = 90;

type Canvas = Awaited<ReturnType<typeof openCanvasPage>>;

const reportMs = new Map<number, number>();
const frameMs = new Map<number, number>();

/** The time that the page's thread takes for the work, without what it also does in idle time. */
async function timeAgainstIdle({ page }: Canvas, work: () => Promise<unknown>): Promise<number> {
  const clock = await readThreadClock(page);
  const measure = async (act: () => Promise<unknown>) => {
    const [startMs, startedAt] = [await clock.readScriptMs(), performance.now()];
    await act();
    return { scriptMs: (await clock.readScriptMs()) - startMs, wallMs: performance.now() - startedAt };
  };
  const idle = await measure(() => sleep(5000));
  const busy = await measure(work);
  return busy.scriptMs - (idle.scriptMs * busy.wallMs) / idle.wallMs;
}

async function timeReport(canvas: Canvas): Promise<number> {
  const { device, send } = canvas;
  const { layerId, window } =
    device(A).layerList.find(({ layerIdObj }) => layerIdObj.screenGuid === MAIN) ?? expect.unreachable();
  const move = async (count: number) => {
    for (let step = 1; step <= count; step++) {
      send(A, 'PUT layers/window', [{ layerId, window: { ...window, x: window.x + step } }]);
      await sleep(REPORT_PAUSE_MS);
    }
  };
  await move(50);
  return (await timeAgainstIdle(canvas, () => move(REPORTS))) / REPORTS;
}

async function timeDragFrame(canvas: Canvas): Promise<number> {
  const { page, locateWindow, click, device } = canvas;
  await click(`.screen-row[data-guid=${MAIN}] > button`);
  const locate = await locateWindow(MAIN, 'PVW', { width: 3840, height: 1080 });
  const findKeynote = () =>
    device(A).layerList.find(({ general }) => general.name === 'Keynote') ?? expect.unreachable();
  const window = { ...findKeynote().window };
  const [x, y] = locate(window.x + window.width / 2, window.y + window.height / 2);
  const drag = (frames: number) =>
    page.evaluate(
      async (x, y, frames) => {
        for (let frame = 0; frame < frames; frame++) {
          const [clientX, clientY] = [x - 10 - (frame % 30) * 2, y - 10 - (frame % 30)];
          globalThis.dispatchEvent(new PointerEvent('pointermove', { pointerId: 1, clientX, clientY, altKey: true }));
          await new Promise(requestAnimationFrame);
        }
      },
      x,
      y,
      frames,
    );
  await page.mouse.move(x, y);
  await page.mouse.down();
  await drag(30);
  const ms = (await timeAgainstIdle(canvas, () => drag(DRAG_FRAMES))) / DRAG_FRAMES;
  expect(findKeynote().window, 'the layer follows the hand').not.toEqual(window);
  await page.keyboard.press('Escape');
  await page.mouse.up();
  return ms;
}

test.each([SMALL, LARGE])('one report and one drag frame with %d devices', async (devices) => {
  const canvas = await openCanvasPage({ extraDevices: devices - OWN_DEVICES });
  await timeUntilQuiet(canvas.simulator, async () => {});
  reportMs.set(devices, await timeReport(canvas));
  frameMs.set(devices, await timeDragFrame(canvas));
});

afterAll(() => {
  for (const [figure, times] of [
    ['one report', reportMs],
    ['the script of one drag frame', frameMs],
  ] as const) {
    const [small = Number.NaN, large = Number.NaN] = [times.get(SMALL), times.get(LARGE)];
    console.log(
      `${figure}, 200 devices against 4: ${(large / small).toFixed(2)} x (${large.toFixed(2)} ms against ${small.toFixed(2)} ms)`,
    );
  }
});
