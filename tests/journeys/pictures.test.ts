import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { makeFolder } from '../support/isolatedRun';
import { findPage } from '../support/runningConsole';
import { galleryVerbs } from '../support/show/galleryVerbs';
import { A, LEFT_WING } from '../support/showBench';

const WING = { width: 1920, height: 1080 };
const [RED, BLUE] = [
  [255, 0, 0],
  [0, 0, 255],
];

test('an oversized picture is cropped, becomes the background and goes on air, and is exported again', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { page, click, until, untilGone, chooseScreens, locateWindow, dropSource, readColour, device } = operator;
  const { openTab, dropFiles, tile } = galleryVerbs(operator);
  await chooseScreens(LEFT_WING);
  const preview = await locateWindow(LEFT_WING, 'PVW', WING);
  const programme = await locateWindow(LEFT_WING, 'PGM', WING);
  const readNames = () => device(A).pictureList.map(({ general }) => general.name);

  await openTab('BKG');
  await dropFiles(A, [
    { name: 'Wide.png', width: 5000, height: 2500, colours: ['red', 'blue'] },
    { name: 'Plain.png', width: 1920, height: 1080, colours: ['lime', 'lime'] },
  ]);
  await until('.crop-pictures');
  // The frame now begins where the right half does.
  await page.locator('[aria-label=X] input, input[aria-label=X]').fill('580');
  await page.keyboard.press('Enter');
  await click('.action-dialog .ant-btn-primary');
  await untilGone('.crop-pictures');
  await expect.poll(readNames).toEqual(expect.arrayContaining(['Wide', 'Plain']));
  expect(device(A).pictureList[4]?.general).toEqual({ name: 'Wide', width: 3840, height: 2160 });

  await dropSource(A, 'Wide', preview(960, 540));
  await expect.poll(() => readColour(preview(400, 540))).toEqual(RED);
  await click('::-p-text(TAKE)');
  await expect.poll(() => readColour(programme(400, 540))).toEqual(RED);
  expect(await readColour(programme(1100, 540))).toEqual(BLUE);

  await click(`[data-device=${A}] [aria-label="Select images"]`);
  await click(tile(A, 'Wide'));
  await click(tile(A, 'Plain'));
  await click(`[data-device=${A}] [aria-label="Export"]`);
  const target = join(makeFolder(), 'Pictures.zip');
  const dialog = await findPage(page.browser(), 'listbox', '#name');
  await dialog.locator('#name').fill(target);
  await dialog.keyboard.press('Enter');
  await expect.poll(() => Object.keys(unzipSync(readFileSync(target)))).toEqual(['Wide.bmp', 'Plain.bmp']);
  const sizes = Object.values(unzipSync(readFileSync(target))).map((bmp) => {
    const view = new DataView(bmp.buffer, bmp.byteOffset);
    return [view.getInt32(18, true), Math.abs(view.getInt32(22, true))];
  });
  expect(sizes).toEqual([
    [3840, 2160],
    [1920, 1080],
  ]);
});
