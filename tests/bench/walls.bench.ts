import { setTimeout as sleep } from 'node:timers/promises';
import { buildSync } from 'esbuild';
import { expect, test } from 'vitest';
import { countCanvasFrames } from '../support/canvasPage';
import { openPage } from '../support/operator';
import { DIALOG_OK } from '../support/show/screenVerbs';
import { compare, timeOf } from './measure';

const SENDER = 'SIM25116L';
const CABINETS = 5000;
const COLUMNS = 100;
const DRAGGED = 500;
const FRAMES = 60;
const IDLE_MS = 10_000;

test('an LED wall of 5,000 cabinets', async () => {
  const { page, enter, goTo, tick, click, text, until, pointAt, chooseFromMenu } = await openPage('/device', {
    cabinets: CABINETS,
    widthPx: 1920,
    heightPx: 1080,
  });
  await chooseFromMenu('#project', 'Open project');
  await tick('PRJ4');
  await click(DIALOG_OK);
  await text(`[data-sn=${SENDER}] .device-activity`).toBe('Online');
  await enter(SENDER);
  await countCanvasFrames(page);
  const { outputFiles } = buildSync({
    entryPoints: ['tests/bench/canvas/bareRectangles.ts'],
    bundle: true,
    minify: true,
    write: false,
  });
  await page.evaluate(outputFiles[0]?.text ?? expect.unreachable());
  await goTo('/screen-led');
  await until('[data-port="100"]');
  await sleep(2000);

  const showBare = () =>
    page.evaluateHandle((count, columns) => window.showBareRectangles(count, columns), CABINETS, COLUMNS);

  async function open(): Promise<number> {
    await goTo('/device');
    await sleep(500);
    await page.evaluate(() => {
      window.canvasFrameCount = 0;
    });
    return timeOf(async () => {
      await goTo('/screen-led');
      await page.waitForFunction(() => window.canvasFrameCount > 0);
    });
  }

  /** Opens the bare page. Our own is opened by a button too, so the time of a click is in both. */
  async function openBare(): Promise<number> {
    const startMs = performance.now();
    await goTo('/screen-led');
    const shown = await showBare();
    const durationMs = performance.now() - startMs;
    await shown.evaluate((bare) => bare.remove());
    return durationMs;
  }
  await compare('opening an LED wall of 5,000 cabinets, against the bare drawing kit', 5, open, openBare);

  const readBusyMs = async () => ((await page.metrics()).TaskDuration ?? Number.NaN) * 1000;
  async function timeFrames(run: () => Promise<unknown>): Promise<number> {
    const startMs = await readBusyMs();
    await run();
    return ((await readBusyMs()) - startMs) / FRAMES;
  }

  /** Moves the mouse by the events that it would cause, one for each frame. */
  const moveOurs = (from: [number, number], init: PointerEventInit) =>
    page.evaluate(
      async ([x, y], init, frames) => {
        const gl = document.querySelector<HTMLCanvasElement>('.wall-diagram canvas')?.getContext('webgl2');
        for (let frame = 1; frame <= frames; frame++) {
          const place = { ...init, pointerId: 1, clientX: x + frame, clientY: y + (frame % 7), bubbles: true };
          window.dispatchEvent(new PointerEvent('pointermove', place));
          await new Promise(requestAnimationFrame);
          gl?.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
        }
      },
      from,
      init,
      FRAMES,
    );

  async function moveBare(count?: number): Promise<number> {
    const shown = await showBare();
    const frameMs = await timeFrames(() =>
      shown.evaluate(
        async (bare, count, frames) => {
          for (let frame = 1; frame <= frames; frame++) {
            bare.moveTo(frame, frame % 7, count);
            await new Promise(requestAnimationFrame);
          }
        },
        count,
        FRAMES,
      ),
    );
    await shown.evaluate((bare) => bare.remove());
    return frameMs;
  }

  const middle = (await pointAt('.wall-diagram .surface')) as [number, number];
  async function pan(): Promise<number> {
    await page.mouse.move(...middle);
    await page.mouse.down({ button: 'middle' });
    const frameMs = await timeFrames(() => moveOurs(middle, { buttons: 4 }));
    await page.mouse.up({ button: 'middle' });
    await click('.toolbar [aria-label^="Auto Fit"]');
    return frameMs;
  }
  await compare('a frame of panning it, against the bare drawing kit', 5, pan, () => moveBare());

  // The selected cabinets stand in ten rows of fifty.
  const corner = (await pointAt('.wall-diagram .surface', 0.02, 0.02)) as [number, number];
  await page.mouse.move(...corner);
  await page.mouse.down();
  await page.mouse.move(middle[0], middle[1] * 0.5, { steps: 4 });
  await page.mouse.up();
  const selected = (await pointAt('.wall-diagram .surface', 0.25, 0.15)) as [number, number];
  async function drag(): Promise<number> {
    await page.mouse.move(...selected);
    await page.mouse.down();
    const frameMs = await timeFrames(() => moveOurs(selected, { buttons: 1 }));
    await page.keyboard.press('Escape');
    await page.mouse.up();
    return frameMs;
  }
  await compare('a frame of dragging 500 of its cabinets, against the bare drawing kit', 5, drag, () =>
    moveBare(DRAGGED),
  );

  await sleep(1000);
  const before = await page.evaluate(() => window.canvasFrameCount);
  await sleep(IDLE_MS);
  console.log(`frames in ten idle seconds: ${(await page.evaluate(() => window.canvasFrameCount)) - before}`);
});
