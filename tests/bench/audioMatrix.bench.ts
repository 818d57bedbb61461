import { setTimeout as sleep } from 'node:timers/promises';
import { buildSync } from 'esbuild';
import { expect, test } from 'vitest';
import { countCanvasFrames } from '../support/canvasPage';
import { openPage } from '../support/operator';
import { compare } from './measure';

const A = 'SIM30006A';
const CHANNELS = 512;
const UNIT_PX = 24;
const FRAMES = 60;
const IDLE_MS = 10_000;

test('an audio matrix of 512 by 512 channels', async () => {
  const { page, service, until, click, measure } = await openPage('/device', { widthPx: 1920, heightPx: 1080 });
  service.cause(A, 'danteModule', { channelCount: CHANNELS });
  await countCanvasFrames(page);
  const { outputFiles } = buildSync({
    entryPoints: ['tests/bench/canvas/bareRectangles.ts'],
    bundle: true,
    minify: true,
    write: false,
  });
  await page.evaluate(outputFiles[0]?.text ?? expect.unreachable());
  await click('nav [data-route="/audio-matrix"]');
  for (const filter of ['from', 'to']) await click(`[data-filter=audio-matrix-${filter}] .panel-radio > :nth-child(3)`);
  await until('.audio-matrix-grid canvas');
  await sleep(2000);

  const readBusyMs = async () => ((await page.metrics()).TaskDuration ?? Number.NaN) * 1000;
  async function timeFrames(run: () => Promise<unknown>): Promise<number> {
    const startMs = await readBusyMs();
    await run();
    return ((await readBusyMs()) - startMs) / FRAMES;
  }

  const surface = await measure('.audio-matrix-grid .surface');
  const corner = await measure('.audio-matrix-grid .corner');
  const [columns, rows] = [surface.width - corner.width, surface.height - corner.height].map((length) =>
    Math.ceil(length / UNIT_PX),
  ) as [number, number];

  /** Scrolls by the events that a wheel and a mouse would cause, both for each frame. */
  const scroll = () =>
    timeFrames(() =>
      page.evaluate(
        async (x, y, frames) => {
          const element = document.querySelector('.audio-matrix-grid .surface');
          const gl = element?.querySelector('canvas')?.getContext('webgl2');
          for (let frame = 1; frame <= frames; frame++) {
            const place = { clientX: x + frame * 3, clientY: y + frame, bubbles: true, cancelable: true };
            element?.dispatchEvent(new WheelEvent('wheel', { ...place, deltaY: frame % 2 ? 40 : 7 }));
            element?.dispatchEvent(new PointerEvent('pointermove', { ...place, pointerId: 1 }));
            await new Promise(requestAnimationFrame);
            gl?.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
          }
        },
        surface.x + corner.width + 100,
        surface.y + corner.height + 100,
        FRAMES,
      ),
    );

  async function scrollBare(): Promise<number> {
    const shown = await page.evaluateHandle(
      (count, across) => window.showBareRectangles(count, across),
      columns * rows,
      columns,
    );
    const frameMs = await timeFrames(() =>
      shown.evaluate(async (bare, frames) => {
        for (let frame = 1; frame <= frames; frame++) {
          bare.moveTo(0, -(frame % 24));
          await new Promise(requestAnimationFrame);
        }
      }, FRAMES),
    );
    await shown.evaluate((bare) => bare.remove());
    return frameMs;
  }
  await compare('a frame of scrolling it with the crosshair, against the bare drawing kit', 5, scroll, scrollBare);

  await sleep(1000);
  const before = await page.evaluate(() => window.canvasFrameCount);
  await sleep(IDLE_MS);
  console.log(`frames in ten idle seconds: ${(await page.evaluate(() => window.canvasFrameCount)) - before}`);
});
