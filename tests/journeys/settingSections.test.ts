import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { serveKitPage } from '../support/kitPage';

const openSection = serveKitPage();

const PANEL = '[data-specimen="one thing"]';
const WIDTH = `${PANEL} [data-field="width"]`;
const readWidth = (page: Page) =>
  page.$eval(`${WIDTH} [role=spinbutton]`, (field) => (field as HTMLInputElement).value);

/** Presses the handle, and moves it to this share of the rail without letting go. */
async function dragTo(page: Page, share: number): Promise<void> {
  const [handle, rail] = await Promise.all(
    ['.ant-slider-handle', '.ant-slider-rail'].map(async (part) => (await page.$(`${WIDTH} ${part}`))?.boundingBox()),
  );
  if (!handle || !rail) throw new Error('The slider is not there.');
  await page.mouse.move(handle.x + handle.width / 2, handle.y + handle.height / 2);
  await page.mouse.down();
  await page.mouse.move(rail.x + rail.width * share, rail.y, { steps: 10 });
}

test('a slider follows the pointer, goes back at Escape, and returns to what was accepted', async () => {
  const page = await openSection('settingSections');
  await dragTo(page, 0.6);
  await expect.poll(() => readWidth(page)).toBe('60');
  await page.keyboard.press('Escape');
  await expect.poll(() => readWidth(page)).toBe('40');
  await page.mouse.move(0, 0);
  await page.mouse.up();
  expect(await readWidth(page)).toBe('40');

  await dragTo(page, 0.7);
  await page.mouse.up();
  await expect.poll(() => readWidth(page)).toBe('70');

  // The receiver refuses everything above 80. The drag ends there, and the next one works again.
  await dragTo(page, 0.95);
  await expect.poll(async () => Number(await readWidth(page))).toBeLessThanOrEqual(80);
  await page.mouse.up();
  expect(Number(await readWidth(page))).toBeLessThanOrEqual(80);
  await dragTo(page, 0.3);
  await page.mouse.up();
  await expect.poll(() => readWidth(page)).toBe('30');
});
