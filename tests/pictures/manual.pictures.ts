import { setTimeout as delay } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { test } from 'vitest';
import { chooseFromMenu } from '../support/hostedConsole';
import { openPage, operate } from '../support/operator';
import { findPage } from '../support/runningConsole';

const SIZE = { widthPx: 1920, heightPx: 1080 };
/** How long live pictures may take to come. No page says that it has them all. */
const PICTURES_MS = 8000;

/** The pages of the manual by their routes, each with its picture and a part that comes last. */
const PAGES = {
  '/device': ['devices', '.cards li'],
  '/screen': ['screens', '.connector-chip'],
  '/screen-led': ['led-walls', '.port-rows'],
  '/editor': ['operating', '.source-tile'],
  '/mvr': ['multiviewer', '.mvr-templates button'],
  '/monitor': ['monitoring', '.counts'],
  '/plan': ['schedule', '.plan-calendar .day'],
  '/audio-matrix': ['audio', '.audio-matrix-grid canvas'],
  '/device-upgrade': ['maintain', 'tbody tr'],
};

async function take(page: Page, name: string): Promise<void> {
  await delay(PICTURES_MS);
  await page.screenshot({ path: `docs/pictures/${name}.webp`, type: 'webp', quality: 80 });
}

/** Connects the first channels in order. The first arrow leads to the first crosspoint. */
async function connectSound(page: Page): Promise<void> {
  await page.focus('.audio-matrix-grid .surface');
  await page.keyboard.press('ArrowRight');
  for (let channel = 0; channel < 12; channel++) {
    for (const key of ['Enter', 'ArrowRight', 'ArrowDown'] as const) await page.keyboard.press(key);
    await delay(500);
  }
  await page.$eval('.audio-matrix-grid .surface', (surface) => (surface as HTMLElement).blur());
}

test('the pictures of the manual', async () => {
  const { page, goTo, until, click, loadPreset, cut, untilSwitchable } = await openPage('/device', SIZE);
  for (const [route, [name = '', lastPart = '']] of Object.entries(PAGES)) {
    await goTo(route);
    await until(lastPart);
    if (route === '/editor') {
      await loadPreset(4);
      await cut();
      await untilSwitchable();
      await loadPreset(2);
      await click('.scene-layers li:nth-child(2) button');
    }
    if (route === '/audio-matrix') await connectSound(page);
    await take(page, name);
  }

  await goTo('/editor');
  await click('[data-window=virtual-console]');
  const desk = await findPage(page.browser(), 'entry/virtual-console', '.stage:not([inert]) [data-light=lit]');
  await desk.setViewport({ width: SIZE.widthPx, height: SIZE.heightPx });
  await take(desk, 'event-controller');

  await chooseFromMenu(page, '#settings', 'Configuration mode');
  const editor = await findPage(page.browser(), 'entry/virtual-console', '.config-card');
  await editor.setViewport({ width: SIZE.widthPx, height: SIZE.heightPx });
  const operator = operate(editor);
  await operator.click('.config-card');
  await operator.click('button::-p-text(Edit)');
  await operator.until('.knobs .desk-control');
  await operator.click('.config-editor [data-key="73"]');
  await operator.until('.control-tab');
  await take(editor, 'configuration');
});
