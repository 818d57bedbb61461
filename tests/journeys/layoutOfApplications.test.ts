import { expect, test, vi } from 'vitest';
import { ThemeId } from '../../web/kit/theme/tokens';
import { ConsoleDeviceModel } from '../../web/veskos/foundation/enums/deskConfig';
import { EN_MESSAGES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from '../../web/veskos/foundation/messages/dictionaries';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { inspectWindows } from '../support/pageFaults';
import { handsOn } from '../support/show/hands';
import { signInAtFactory } from '../support/signInAtFactory';

/** The applications of a hardware console, each with a part that comes last. */
const APPLICATIONS = {
  ect: '.lever-picture',
  veckeyboard: '.stage:not([inert]) [data-light=lit]',
  dorazi: '[data-state=shown]',
};

test.for([
  ['en-US', EN_MESSAGES, ThemeId.gray],
  ['zh-CN', ZH_CN_MESSAGES, ThemeId.default],
  ['zh-TW', ZH_TW_MESSAGES, ThemeId.gray],
] as const)('the other applications of a hardware console hold in %s', async ([locale, texts, theme]) => {
  vi.stubEnv('VESKO_RUNTIME', 'orlanpro');
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole({ deskModel: ConsoleDeviceModel.orlanpro });
  const { faults, inspect } = inspectWindows(JSON.stringify(simulator.service.state));
  const { click, until } = handsOn(page);
  const open = (name: string) =>
    page.goto(new URL(`/web/veskos/entry/${name}/index.html?locale=${locale}&theme=${theme}`, page.url()).href);
  const language = { texts, english: EN_MESSAGES };

  for (const [name, lastPart] of Object.entries(APPLICATIONS)) {
    await open(name);
    await until(lastPart);
    await inspect(page, `${name}, ${locale}`, language);
  }
  await open('production');
  await until('[name=employeeId]');
  await inspect(page, `production, ${locale}`, language);
  await signInAtFactory(page, texts);
  await until('.production-header nav a');
  const routes = await page.$$eval('.production-header nav a', (links) =>
    links.map((link) => (link as HTMLAnchorElement).hash.split('/').at(-1)),
  );
  for (const route of routes) {
    await click(`.production-header nav a[href$="/${route}"]`);
    await until(`.production-frame:has([aria-current=page][href$="/${route}"]) .test-layout-center > *`);
    await inspect(page, `${route}, ${locale}`, language);
  }
  expect(faults).toEqual({});
});

/** The pages that only a hardware console has, and that of the accounts, each with a part that comes last. */
const PAGES = {
  '/external-setting': '.peripherals',
  '/device-setting': '[role=tab]',
  '/desk-config': '.config-card',
  '/user-mode': '.user-mode',
};

test.for([
  ['English', EN_MESSAGES],
  ['中文', ZH_CN_MESSAGES],
  ['繁體中文', ZH_TW_MESSAGES],
] as const)('the pages of a hardware console hold in %s', { timeout: 180_000 }, async ([language, texts]) => {
  vi.stubEnv('VESKO_RUNTIME', 'orlanpro');
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole({ deskModel: ConsoleDeviceModel.orlanpro });
  const { faults, inspect } = inspectWindows(JSON.stringify(simulator.service.state));
  const { click, until, chooseFromMenu } = operate(page);
  await chooseFromMenu('#language', language);
  for (const [route, lastPart] of Object.entries(PAGES)) {
    await page.evaluate((wanted) => {
      location.hash = wanted;
    }, route);
    await until(lastPart);
    const tabCount = await page.$$eval('main [role=tab]', (tabs) => tabs.length);
    for (let tab = 0; tab < Math.max(tabCount, 1); tab++) {
      if (tab < tabCount) await click(`::-p-xpath((//main//*[@role="tab"])[${tab + 1}])`);
      await inspect(page, `${route} ${tab + 1}, ${language}`, { texts, english: EN_MESSAGES });
    }
  }
  expect(faults).toEqual({});
});
