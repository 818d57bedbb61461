import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { openPage } from '../support/operator';
import { A } from '../support/showBench';

const MULTIVIEWER = `${A}-4`;
const SIZE = { width: 1920, height: 1080 };

test('an operator lays out the multiviewer', async () => {
  const operator = await openPage('/device', { widthPx: 1600, heightPx: 1000 });
  const { page, goTo, until, locateWindow } = operator;
  await goTo('/mvr');
  await until('.view-window');
  const at = await locateWindow(MULTIVIEWER, 'PGM', SIZE);
  await new Promise((r) => setTimeout(r, 2500));
  await page.screenshot({ path: '/tmp/mvr-1.png' });
  await page.mouse.click(...at(100, 700));
  await new Promise((r) => setTimeout(r, 500));
  await page.screenshot({ path: '/tmp/mvr-2.png' });
  expect(RegionFlag.PGM).toBe(2);
});
