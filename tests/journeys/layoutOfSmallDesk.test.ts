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
import { inspectWindows } from '../support/pageFaults';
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
const SIZES = [
  { width: 1280, height: 800 },
  { width: 1920, height: 1080 },
];

test.for(['dark', 'light'] as const)('the window of the small desks holds in the %s theme', async (theme) => {
  const { browser, openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { other } = createOtherConsole(simulator.service);
  other('POST video-station/binding', { sn: MINI, body: { videoStationSn: MINI, deviceSn: A } });
  other('PUT layers/create', { sn: A, body: [GUEST] });
  const { faults, inspect } = inspectWindows(JSON.stringify(simulator.service.state));
  const { enter, click, chooseFromMenu } = operate(page);
  await enter(A);
  await click('#theme');
  await click(`[data-menu-id$="-${theme}"]`);
  await chooseFromMenu('#settings', 'Orlan MINI');
  const small = await findPage(browser, 'orlanmini', '.desk-tabs');
  const { click: press, until } = operate(small);
  for (const { name, locale, texts } of LANGUAGES[theme]) {
    await press('.window-title-bar .ant-select');
    await press(`.ant-select-item-option[title="${name}"]`);
    await expect.poll(() => small.evaluate(() => document.documentElement.lang)).toBe(locale);
    for (const [tab, lastPart] of Object.entries(TABS)) {
      await press(`[data-node-key=${tab}]`);
      await until(lastPart);
      if (tab === 'sources') await press(lastPart);
      await inspect(small, `${tab}, ${locale}`, { texts, english: PAGE_MESSAGES_EN_US }, SIZES);
    }
  }
  expect(faults).toEqual({});
});
