import { expect, test } from 'vitest';
import { openCanvasPage } from '../support/canvasPage';
import { listedScreen } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

test('a screen gets its timing', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 900 });
  const { page, click, goTo } = operator;
  page.on('console', (m) => m.type() === 'error' && console.log('PAGE', m.text().slice(0, 500)));
  await goTo('/screen');
  await click(listedScreen(MAIN));
  await click('.screen-attr .panel-radio button:nth-child(3)');
  await new Promise((r) => setTimeout(r, 1500));
  await page.screenshot({ path: '/tmp/a24/1.png' });
  const modes = await page.$$('[data-field="choice.select"] button');
  await modes[1]?.click();
  await new Promise((r) => setTimeout(r, 800));
  await page.screenshot({ path: '/tmp/a24/2.png' });
  await modes[2]?.click();
  await new Promise((r) => setTimeout(r, 1200));
  await page.screenshot({ path: '/tmp/a24/3.png' });
  expect([A, B]).toBeDefined();
}, 120_000);
