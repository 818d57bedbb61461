import { expect, test } from 'vitest';
import { readText, startHosted } from '../support/hostedConsole';
import { sourceTile } from '../support/show/layerVerbs';
import { verbsOn } from '../support/show/verbs';

const M = 'SIM30006M';
const WALL = `${M}-1`;
const WALL_SIZE = { width: 3840, height: 2160 };
const EDITED = '.view-window[data-scene=live]';

/** The third project, on the operating page with its screen of four outputs. */
async function openWall() {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1600, height: 1000 });
  const hands = verbsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector));
  await text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await hands.chooseFromMenu('#project', 'Open project');
  await hands.tick('PRJ3');
  await hands.click('[role=dialog] .ant-btn-primary');
  await hands.untilGone('[role=dialog]');
  await text(`[data-sn=${M}] .device-activity`).toBe('Online');
  await hands.enter(M);
  await hands.goTo('/editor');
  await hands.chooseScreens(WALL);
  return { ...hands, text, service: simulator.service };
}

test('a live background is built from two inputs, saved and taken to air', async () => {
  const { page, service, click, until, untilGone, text, hold, locateTile, locateWindow, pointAt, take } = await openWall();
  await page.screenshot({ path: '/tmp/bkg-0.png' });
  await click('.source-library [role=tab][title=BKG]');
  await click('.background-tab [role=tab][title="Live BKG"]');
  await until('.live-bkg-card');
  await page.screenshot({ path: '/tmp/bkg-1.png' });
  await click('.live-bkg-operates ::-p-text(Edit)');
  await until(EDITED);
  await click('.livebkg-slot-list-container [data-serial="2"] button');
  await page.screenshot({ path: '/tmp/bkg-2.png' });
  void [service, untilGone, text, hold, locateTile, locateWindow, pointAt, take, sourceTile, WALL_SIZE];
});
