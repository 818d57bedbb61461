import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { A } from '../support/showBench';

const MAIN_SIZE = { width: 3840, height: 1080 };
const SWITCH = '.bkg-switch-container [role=switch]';

test('a background is dropped, taken back, coloured and taken to air', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { page, click, until, holdSource, locateWindow, readColour, take } = operator;
  const preview = await locateWindow(`${A}-1`, 'PVW', MAIN_SIZE);
  const programme = await locateWindow(`${A}-1`, 'PGM', MAIN_SIZE);
  // A place in the preview beside all layers. The sky of "Dusk" is red there.
  const spot = [60, 560] as const;
  const isRed = async () => {
    const [red = 0, , blue = 0] = await readColour(preview(...spot));
    return red > blue + 60;
  };
  const ground = await readColour(preview(...spot));

  await click('.source-library [role=tab][title=BKG]');
  await holdSource(A, 'Dusk', programme(100, 950), false);
  await page.mouse.up();
  await holdSource(A, 'Dusk', preview(100, 950));
  await page.mouse.up();
  await expect.poll(isRed).toBe(true);
  await page.keyboard.press('Escape');
  await operator.withKey('Control', () => page.keyboard.press('z'));
  await until(`${SWITCH}[aria-checked=false]`);
  await expect.poll(() => readColour(preview(...spot))).toEqual(ground);

  await click('.background-tool[aria-pressed=false]');
  await until(`${SWITCH}[aria-checked=true]`);
  await click('.background-tab [role=tab][title="Solid Color"]');
  await click('.solid-bkg-panel .color-indicator');
  await until('.color-content-body .palette');
  await click('.color-content-body .palette .fenn-color-chip:nth-child(3)');
  await page.keyboard.press('Escape');
  // The third colour of the palette is a grey.
  await expect.poll(async () => new Set(await readColour(preview(...spot))).size).toBe(1);
  const colour = await readColour(preview(...spot));
  await take();
  await expect.poll(() => readColour(programme(...spot))).toEqual(colour);
});
