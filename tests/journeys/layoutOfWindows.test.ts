import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { EN_MESSAGES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from '../../web/veskos/foundation/messages/dictionaries';
import { readText, startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { inspectWindows } from '../support/pageFaults';
import { findPage } from '../support/runningConsole';
import { A } from '../support/showBench';

/** The languages, each with the theme in which the windows are looked at. */
const LANGUAGES = [
  { name: 'English', locale: 'en-US', texts: EN_MESSAGES, theme: 'dark' },
  { name: '中文', locale: 'zh-CN', texts: ZH_CN_MESSAGES, theme: 'light' },
  { name: '繁體中文', locale: 'zh-TW', texts: ZH_TW_MESSAGES, theme: 'dark' },
];
const MANUAL = { width: 1080, height: 800 };
const COMPANION = { width: 1280, height: 800 };
const WIDE = { width: 1920, height: 1080 };

// Each check reads the whole window, which takes long on a busy machine.
test.for(LANGUAGES)(
  'desk, companion and manual hold beside a console in $name',
  { timeout: 300_000 },
  async ({ name, locale, texts, theme }) => {
    const { browser, openConsole } = await startHosted();
    const { simulator, page } = await openConsole();
    const { faults, inspect } = inspectWindows(JSON.stringify(simulator.service.state));
    const { enter, goTo, click, chooseFromMenu } = operate(page);
    await enter(A);
    await goTo('/editor');
    await click('#manual');
    const manual = await findPage(browser, 'user-manual', '.user-manual table');
    await chooseFromMenu('#settings', 'Manage Companion');
    const companion = await findPage(browser, 'companion-manage', '.companion-device');
    await click('[data-window=virtual-console]');
    const desk = await findPage(browser, 'entry/virtual-console', '.stage:not([inert]) [data-light=lit]');
    const { click: press, until } = operate(desk);
    const speaksIt = (window: Page) =>
      expect.poll(() => window.evaluate(() => document.documentElement.lang)).toBe(locale);

    /** The views of the desk's window, each with the way to it. */
    const deskViews: Record<string, () => Promise<void>> = {
      'the live desk': () => until('.stage:not([inert]) [data-light=lit]'),
      async 'the list of configurations'() {
        await press('.to-config');
        await until('.config-card .tools');
      },
      async 'the calibration'() {
        await press('.title-bar .panel-radio > :last-child');
        await until('.lever-picture');
      },
      async 'the layout of a configuration'() {
        await press('.title-bar .panel-radio > :first-child');
        await press('.configs .tools .ant-btn');
        await press('.config-editor [data-key="73"]');
        await until('.control-tab');
      },
      async 'the places of the objects'() {
        await press('.config-editor header .ant-btn');
        await press('.habits .config-card:last-child .choose');
        await press('.habits .tools .ant-btn');
        await until('.habit-editor .desk-key');
      },
    };

    await chooseFromMenu('#language', name);
    await click('#theme');
    await click(`[data-menu-id$="-${theme}"]`);
    const language = { texts, english: EN_MESSAGES };
    await speaksIt(companion);
    await inspect(companion, `companion, ${locale}`, language, [COMPANION, WIDE]);
    await speaksIt(manual);
    await expect.poll(() => readText(manual, '.user-manual h1')).toBe(texts['common-nav-user-manual']);
    await inspect(manual, `manual, ${locale}`, language, [MANUAL, COMPANION]);
    await speaksIt(desk);
    for (const [view, open] of Object.entries(deskViews)) {
      await open();
      await inspect(desk, `${view}, ${locale}`, language);
    }
    expect(faults).toEqual({});
  },
);
