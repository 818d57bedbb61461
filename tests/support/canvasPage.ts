import { PNG } from 'pngjs';
import type { Page } from 'puppeteer-core';
import { openPage } from './operator';
import { createOtherConsole } from './otherConsole';

declare global {
  interface Window {
    canvasFrameCount: number;
  }
}

/** Has a page count the frames that its canvases draw from now on. Every frame begins by clearing. */
export const countCanvasFrames = (page: Page) =>
  page.evaluate(() => {
    const { clear } = WebGL2RenderingContext.prototype;
    window.canvasFrameCount = 0;
    WebGL2RenderingContext.prototype.clear = function (mask) {
      window.canvasFrameCount++;
      clear.call(this, mask);
    };
  });

/** The colour of the slides on the presenter's laptop, beside what is written on them. */
export const SLIDES_COLOUR = [148, 131, 31];

/** Opens the operating page. Stand-ins take the place of live pictures until the test clears the faults. */
export async function openCanvasPage(options?: Parameters<typeof openPage>[1]) {
  const operator = await openPage('/screen', options);
  const { page, service } = operator;
  service.faults.add({ kind: 'streamRefusal' });
  await countCanvasFrames(page);
  await operator.goTo('/editor');
  await page.waitForFunction(() => window.canvasFrameCount > 0 && document.querySelector('.view-window'));

  return {
    ...operator,
    ...createOtherConsole(service),

    /** Counts the frames that the canvas draws meanwhile. */
    async countDrawnFrames(meanwhile: () => Promise<unknown>): Promise<number> {
      const before = await page.evaluate(() => window.canvasFrameCount);
      await meanwhile();
      return (await page.evaluate(() => window.canvasFrameCount)) - before;
    },

    async readColour([x, y]: [number, number]): Promise<number[]> {
      const { data, width } = PNG.sync.read(Buffer.from(await page.screenshot({ optimizeForSpeed: true })));
      const at = (Math.round(y) * width + Math.round(x)) * 4;
      return [...data.subarray(at, at + 3)];
    },
  };
}
