import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import type { ElementHandle } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { answerFileDialog } from '../support/fileDialog';
import { makeFolder } from '../support/isolatedRun';
import { galleryVerbs } from '../support/show/galleryVerbs';
import { A, LEFT_WING, MAIN } from '../support/showBench';

const SERIF = createRequire(import.meta.url).resolve('dejavu-fonts-ttf/ttf/DejaVuSerif.ttf');
const WING = { width: 1920, height: 1080 };
const [RED, BLUE] = [
  [255, 0, 0],
  [0, 0, 255],
];

test('a cropped picture goes on air as the background, below a clock, and is exported again', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { page, click, until, untilGone, chooseScreens, locateWindow, dropSource, readColour, device } = operator;
  const { setPgmEdit, hold, pointAt } = operator;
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
  // The frame begins where the right half of the picture does.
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
  await expect.poll(() => readColour(programme(1100, 540))).toEqual(BLUE);

  // The clock lies over the programme of its device, which is edited on air.
  await chooseScreens(MAIN);
  const wall = await locateWindow(MAIN, 'PGM', { width: 3840, height: 1080 });
  await setPgmEdit(MAIN, true);
  await openTab('OSD');
  await hold(await pointAt(`[data-device=${A}] .osd-preset[data-name=Clock]`), wall(600, 400));
  await until('.drag-box[data-allowed=true]');
  await page.mouse.up();
  await click('.osd-components ::-p-text(Time)');
  const fontFile = await page.waitForSelector('.font-tools input[type=file]');
  await (fontFile as ElementHandle<HTMLInputElement>).uploadFile(SERIF);
  await expect.poll(() => device(A).osdFontList).toHaveLength(2);
  await click('[data-field=fontId] .ant-select');
  await click('.ant-select-item-option ::-p-text(DejaVuSerif)');
  const readFonts = () =>
    device(A).layerList.flatMap(({ osd }) => osd?.osdInfo.text?.components.map(({ fontId }) => fontId) ?? []);
  await expect.poll(readFonts).toEqual([device(A).osdFontList[1]?.id]);

  await openTab('BKG');
  await click(`[data-device=${A}] [aria-label="Select images"]`);
  await click(tile(A, 'Wide'));
  await click(tile(A, 'Plain'));
  await click(`[data-device=${A}] [aria-label="Export"]`);
  const target = join(makeFolder(), 'Pictures.zip');
  await answerFileDialog(page.browser(), target);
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
