import { expect, test } from 'vitest';
import { openDeskWindow } from '../support/deskWindow';
import { startHosted } from '../support/hostedConsole';
import { listWindows } from '../support/runningConsole';
import { handsOn } from '../support/show/hands';
import { verbsOn } from '../support/show/verbs';
import { A } from '../support/showBench';

/** The first function key, which gets a macro, and the fifth key for presets. */
const MACRO_KEY = '[data-key="73"]';
const FIFTH_PRESET_KEY = '[data-key="100"]';
const FTB_DELAY_MS = 600;

test('an operator gives a key a macro and another one a preset, and both work after a restart', async () => {
  const { simulator, page } = await (await startHosted()).openConsole();
  const { enter, goTo } = verbsOn(page);
  await enter(A);
  await goTo('/editor');
  const { desk } = await openDeskWindow(page);
  const { click, until, untilGone } = handsOn(desk);
  const button = (text: string) => `::-p-xpath(//button[.="${text}"])`;
  const card = (name: string) => `.config-card:has([title="${name}"])`;
  /** Chooses an option by typing, since a long list draws only what is in view. */
  async function choose(name: string, within = '.desk-config'): Promise<void> {
    const item = `${within} .desk-item[title="${name}"]`;
    await desk.waitForFunction(
      (wanted, lists) => {
        if (document.querySelector(wanted)) return true;
        for (const list of document.querySelectorAll(lists)) list.scrollTop += 96;
        return false;
      },
      {},
      item,
      `${within} [data-virtuoso-scroller]`,
    );
    await click(item);
  }

  await click('.to-config');
  await click('.configs .ant-btn-primary');
  await until('.config-card input');
  await desk.keyboard.type('Gala');
  await desk.keyboard.press('Enter');
  await click(`${card('Gala')} .tools > .ant-btn:nth-last-child(2)`);

  await choose('Multiple Operations');
  await click(MACRO_KEY);
  await click('.event-card button');
  for (const name of ['FRZ', 'FTB']) {
    await choose(name, '.macro-editor');
    await click(button(`Add ${name}`));
  }
  await desk.locator('.macro-cards li:last-child input').fill(String(FTB_DELAY_MS));
  await desk.keyboard.press('Enter');
  await click('.macro-editor .ant-modal-footer .ant-btn-primary');
  await untilGone('.macro-editor');
  // The function that was chosen for the macro must not go to the next key.
  await click('[data-key="74"]');
  expect(await desk.$eval('[data-key="74"]', ({ textContent }) => textContent)).toBe('');
  await click(MACRO_KEY);
  await desk.locator('.control-tab input').fill('Doors');
  await click('.key-background-box');
  await click('.fenn-color-chip');

  // The operator is asked, because quitting now would lose the layout.
  await handsOn(page).click('#quit');
  await handsOn(page).until('.ant-modal-confirm [role=alert]');
  await handsOn(page).click('.ant-modal-confirm-btns .ant-btn:first-child');
  await click(button('Save'));
  await until('.config-editor header .ant-btn-primary:disabled');
  await click(button('Exit event controller layout editing'));
  await click(`${card('Gala')} .tools .ant-btn-primary`);
  await until('.habits .note::-p-text(Gala)');

  await click(`${card('Custom Configuration 1')} .choose`);
  await click(`${card('Custom Configuration 1')} .tools > .ant-btn`);
  await choose('Panel talk');
  await click(FIFTH_PRESET_KEY);
  await until(`${FIFTH_PRESET_KEY}[aria-label="Panel talk"]`);
  await click(button('Exit Switcher Layout Editing'));
  await click(`${card('Custom Configuration 1')} .tools .ant-btn-primary`);
  await until(`${card('Custom Configuration 1')} .tag`);

  await desk.evaluate(() => window.desktopBridge?.closeWindow());
  await expect.poll(() => listWindows(page.browser())).toHaveLength(1);
  await page.reload();
  await page.waitForSelector('.console-frame');
  const { desk: live, press, readLights } = await openDeskWindow(page);
  await handsOn(live).click(`${FIFTH_PRESET_KEY}[aria-label="Panel talk"]`);
  await expect.poll(readLights).toContain('Panel talk, PVW');
  const looks: string[] = [];
  simulator.service.watch(() => {
    const { freeze, ftb } = simulator.service.state.devices[A]?.screenList[0] ?? expect.unreachable();
    const look = `frozen ${freeze}, black ${ftb.enable}`;
    if (look !== looks.at(-1)) looks.push(look);
  });
  await press('Doors');
  // A black screen is no longer frozen.
  await expect.poll(() => looks.slice(-2)).toEqual(['frozen 1, black 0', 'frozen 0, black 1']);
});
