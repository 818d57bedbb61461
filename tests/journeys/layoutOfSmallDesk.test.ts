import { expect, test } from 'vitest';
import {
  PAGE_MESSAGES_EN_US,
  PAGE_MESSAGES_KO_KR,
  PAGE_MESSAGES_ZH_CN,
  PAGE_MESSAGES_ZH_HANT,
} from '../../web/orlanmini/messages/dictionaries';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { inspectWindows, listLayoutFaults } from '../support/pageFaults';
import { findPage } from '../support/runningConsole';
import { A } from '../support/showBench';

const MINI = 'SIM29711A';
/** The language in which the window is looked at, by theme. */
const LANGUAGES = {
  dark: [
    { name: 'English', locale: 'en-US', texts: PAGE_MESSAGES_EN_US },
    { name: '繁体中文', locale: 'zh-Hant', texts: PAGE_MESSAGES_ZH_HANT },
  ],
  light: [
    { name: '简体中文', locale: 'zh-CN', texts: PAGE_MESSAGES_ZH_CN },
    { name: '한국어', locale: 'ko-KR', texts: PAGE_MESSAGES_KO_KR },
  ],
};
/** A layer in the preview of the screen that the tab of the sources shows first. */
const GUEST = {
  layerIdObj: { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: 2 },
  general: { name: 'Guest' },
  source: { general: { sourceId: 1, sourceType: LayerSourceType.input } },
  window: { x: 100, y: 100, width: 640, height: 360 },
};
/** The tabs of the window, each with a part that comes last. */
const TABS = {
  deviceInfo: '#inputIp',
  switcher: '.binding-row .ant-select',
  sources: '.layer-box',
  tbar: '.lever-picture',
  maintenance: '[data-command=choose-package]',
};
/** The button that closes and opens all groups of sources. */
const TOGGLE_ALL = '.input-source-group-list__actions > :last-child';
const SIZES = [
  { width: 1280, height: 800 },
  { width: 1920, height: 1080 },
];

async function openSmallDesk() {
  const { browser, openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { other } = createOtherConsole(simulator.service);
  other('POST video-station/binding', { sn: MINI, body: { videoStationSn: MINI, deviceSn: A } });
  other('PUT layers/create', { sn: A, body: [GUEST] });
  const { enter, click, chooseFromMenu } = operate(page);
  await enter(A);

  /** Opens the window, and gives a way to look at each of its tabs. */
  async function open() {
    await chooseFromMenu('#settings', 'Orlan MINI');
    const small = await findPage(browser, 'orlanmini', '.desk-tabs');
    const { click: press, until } = operate(small);
    async function onEachTab(look: (tab: string) => Promise<void>): Promise<void> {
      for (const [tab, lastPart] of Object.entries(TABS)) {
        await press(`[data-node-key=${tab}]`);
        await until(lastPart);
        if (tab === 'sources') await press(lastPart);
        await look(tab);
      }
    }
    return { small, press, onEachTab };
  }
  return { click, open, devicesOwnWords: JSON.stringify(simulator.service.state) };
}

test.for(['dark', 'light'] as const)('the window of the small desks holds in the %s theme', async (theme) => {
  const { click, open, devicesOwnWords } = await openSmallDesk();
  const { faults, inspect } = inspectWindows(devicesOwnWords);
  await click('#theme');
  await click(`[data-menu-id$="-${theme}"]`);
  const { small, press, onEachTab } = await open();
  for (const { name, locale, texts } of LANGUAGES[theme]) {
    await press('.window-title-bar .ant-select');
    await press(`.ant-select-item-option[title="${name}"]`);
    await expect.poll(() => small.evaluate(() => document.documentElement.lang)).toBe(locale);
    await onEachTab((tab) => inspect(small, `${tab}, ${locale}`, { texts, english: PAGE_MESSAGES_EN_US }, SIZES));
  }
  expect(faults).toEqual({});
});

test('a finger has room on every control of the window', async () => {
  const { open, devicesOwnWords } = await openSmallDesk();
  const { small, press, onEachTab } = await open();
  const check = (message: string) =>
    expect
      .poll(() => listLayoutFaults(small, PAGE_MESSAGES_EN_US, { english: PAGE_MESSAGES_EN_US, devicesOwnWords }), {
        message,
      })
      .toEqual([]);
  const session = await small.createCDPSession();
  for (const size of SIZES) {
    await small.setViewport(size);
    // A new size ends the emulation.
    for (const enabled of [false, true]) await session.send('Emulation.setTouchEmulationEnabled', { enabled });
    await onEachTab((tab) => check(`${tab}, ${size.width}`));
    await press('[data-node-key=sources]');
    await press(TOGGLE_ALL);
    await check(`closed groups, ${size.width}`);
    await press(TOGGLE_ALL);
  }
});
