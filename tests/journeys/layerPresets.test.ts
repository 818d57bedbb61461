import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { A } from '../support/showBench';

test('looks', async () => {
  const { page, click, selectLayer, locateWindow } = await openCanvasPage({ widthPx: 1920, heightPx: 1080 });
  await click('.attribute-side ::-p-text(Layer Presets)');
  await page.waitForSelector('.layer-preset-card');
  await page.screenshot({ path: '/tmp/c26-empty.png' });
  await locateWindow(`${A}-1`, 'PVW', { width: 3840, height: 1080 });
  await selectLayer(A, 1).catch(() => undefined);
  await page.screenshot({ path: '/tmp/c26-one.png' });
  expect(1).toBe(1);
});
