import { test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { presetItem } from '../support/show/presetVerbs';
import { T_BAR } from '../support/show/switchingVerbs';
import { type Press, timePresses } from './timePresses';

declare global {
  interface Window {
    /** When the page got the last click, and the first move of a pointer that is down. */
    heardAtMs: { click: number; drag: number };
  }
}

test('presses by mouse', async () => {
  const { page, simulator, click, pointAt, measure, untilSwitchable } = await openCanvasPage();
  await page.evaluate(() => {
    const heard = { click: 0, drag: 0 };
    window.heardAtMs = heard;
    const now = () => performance.timeOrigin + performance.now();
    addEventListener('pointerdown', () => Object.assign(heard, { drag: 0 }), true);
    addEventListener(
      'pointermove',
      ({ buttons }) => buttons && Object.assign(heard, { drag: heard.drag || now() }),
      true,
    );
    addEventListener('click', () => Object.assign(heard, { click: now() }), true);
  });
  const clickOn = (selector: string): Press => ({
    begin: () => click(selector),
    readTime: () => page.evaluate(() => window.heardAtMs.click),
  });
  const key = (name: string) => clickOn(`.switch-key[data-key=${name}]`);
  const { height: travelPx } = await measure('.switching-block .track');
  const grip = await pointAt(T_BAR);

  const presses = {
    FREEZE: key('freeze'),
    CUT: key('cut'),
    TAKE: key('take'),
    MATCH: key('match'),
    'a preset': clickOn(`${presetItem(1)} .load`),
    'the T-bar': {
      async begin() {
        await page.mouse.move(...grip);
        await page.mouse.down();
        await page.mouse.move(grip[0], grip[1] - travelPx / 3);
      },
      readTime: () => page.evaluate(() => window.heardAtMs.drag),
      async end() {
        await page.mouse.move(...grip);
        await page.mouse.up();
      },
    },
  };
  await timePresses('mouse', simulator, presses, untilSwitchable);
});
