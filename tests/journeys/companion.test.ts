import { existsSync, mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { writeSamples } from '../../simulator/writeSamples';
import { ConsoleDeviceModel } from '../../web/veskos/foundation/enums/deskConfig';
import { PluginState } from '../../web/veskos/foundation/enums/plugins';
import { EN_MESSAGES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from '../../web/veskos/foundation/messages/dictionaries';
import { connectDesk } from '../support/connectDesk';
import { startHosted } from '../support/hostedConsole';
import { claimRun, makeFolder } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { inspectWindows } from '../support/pageFaults';
import { allowAttaching, attach, findPage, listWindows, startConsole } from '../support/runningConsole';
import { verbsOn } from '../support/show/verbs';
import { A, B } from '../support/showBench';

const HALF_SCREEN = { width: 960, height: 1080 };
const LANGUAGES = { 中文: ZH_CN_MESSAGES, 繁體中文: ZH_TW_MESSAGES, English: EN_MESSAGES };

test('a switcher gets the companion plug-in, runs it, and hands out its buttons', async () => {
  const samples = makeFolder();
  await writeSamples(samples);
  const showOpenDialog = vi.fn(async () => [join(samples, 'Plug-in (damaged).vplg')]);
  const target = join(samples, 'exported.companionconfig');
  const { browser, openConsole } = await startHosted({
    dialogs: { showOpenDialog, showSaveDialog: async () => target },
  });
  const { simulator, page } = await openConsole();
  const { state } = simulator.service;
  const readStatus = (sn: string) => simulator.service.state.devices[sn]?.plugin.status;
  const console = operate(page);
  await console.chooseFromMenu('#settings', 'Manage Companion');

  const managerPage = await findPage(browser, 'companion-manage', '.companion-device');
  await managerPage.setViewport({ width: 1280, height: 800 });
  const { click, text, until } = operate(managerPage);
  await until('#enable-plug-in');
  const choose = (locale: string) => page.evaluate((chosen) => localStorage.setItem('locale', chosen), locale);
  await choose('zh-CN');
  await expect.poll(() => managerPage.title()).toBe('Companion管理');
  await choose('en-US');
  await expect.poll(() => managerPage.title()).toBe('Manage Companion');
  await click(`[data-device=${B}]`);
  await click('#import-plug-in');
  await until('::-p-text(The update package is incomplete)');
  expect(readStatus(B)).toBe(PluginState.noPlugin);

  showOpenDialog.mockResolvedValue([join(samples, 'Plug-in.vplg')]);
  await click('#import-plug-in');
  await text('.plug-in-progress').toMatch(/^[1-9]\d?%$/);
  await click('#enable-plug-in');
  await until('.starting-overlay');
  await until('.embedded-page iframe');
  await expect.poll(() => managerPage.$('.starting-overlay')).toBeNull();

  const embedded = await managerPage.waitForFrame((frame) => frame.url().includes('/connections'));
  expect(await embedded.evaluate(() => 'desktopBridge' in window)).toBe(false);
  expect(
    await embedded.evaluate(() => {
      try {
        window.top?.location.assign('about:blank');
        return 'went';
      } catch (error) {
        return (error as Error).name;
      }
    }),
  ).toBe('SecurityError');
  await embedded.locator('#export').click();
  await expect.poll(() => existsSync(target) && readFileSync(target, 'utf8')).toContain('Stage right');

  expect(state.devices[A]?.plugin.status).toBe(PluginState.exit);
}, 120_000);

test('the desk unfolds below the page, and its keys and knobs work there', async () => {
  const { simulator, page } = await (await startHosted()).openConsole();
  const { service } = simulator;
  await page.setViewport({ width: 1920, height: 1080 });
  const { enter, goTo, click, until, untilGone } = verbsOn(page);
  await enter(A);
  await goTo('/editor');
  await click('#settings');
  await click('::-p-xpath(//*[@role="menuitemcheckbox"][.="Event Controller Companion"])');
  await click('[data-toggle="/companion-console"]');
  await until('.companion-console .stage:not([inert]) [data-light=lit]');
  const answer = vi.spyOn(service, 'answer');
  const count = (name: string) => answer.mock.calls.filter(([command]) => command.name === name).length;
  await click('.companion-console [aria-label^=FRZ]');
  await until('.companion-console [aria-label="FRZ, On"]');
  expect(count('POST vexhub/screen/freeze')).toBe(1);

  await click('[data-toggle="/companion-console"]');
  await untilGone('.companion-console');
}, 120_000);

test('the companion key gives half of a larger console to the page of its own companion', async () => {
  vi.stubEnv('VESKO_RUNTIME', 'skeldapro');
  const { run, browser, openConsole } = await startHosted();
  const { simulator, page } = await openConsole({ deskModel: ConsoleDeviceModel.skeldapro });
  const { enter, chooseFromMenu } = verbsOn(page);
  await enter(A);
  // A key that is pressed before the console listens does nothing.
  await connectDesk(simulator.desk);
  const press = () => simulator.desk.press('functions', 'COMPANION');
  const readWidth = () => page.evaluate(() => outerWidth);
  const whole = await readWidth();
  press();
  const setting = await findPage(browser, 'companionTag=companionSetting', '.embedded-page iframe');
  await expect.poll(readWidth).toBeLessThan(whole);

  const { faults, inspect } = inspectWindows(JSON.stringify(simulator.service.state));
  for (const [language, texts] of Object.entries(LANGUAGES)) {
    await chooseFromMenu('#language', language);
    await inspect(setting, language, { texts, english: EN_MESSAGES }, [HALF_SCREEN]);
  }
  expect(faults).toEqual({});

  const disk = join(run.folder, 'user-data/vesko-simulator/disks/Show');
  mkdirSync(disk, { recursive: true });
  const embedded = await setting.waitForFrame((frame) => frame.url().includes('/connections'));
  await embedded.locator('#export').click();
  await operate(setting).click('::-p-xpath(//*[@role="dialog"]//button[.="Export"])');
  await expect.poll(() => readdirSync(disk)).toEqual(['companion-buttons.json.companionconfig']);

  // The button in the window's title bar does the same as the key.
  await setting.click('.window-title-bar button:last-child').catch(() => {});
  await expect.poll(() => listWindows(browser)).toHaveLength(1);
  await expect.poll(readWidth).toBe(whole);
  const isLit = () => simulator.service.state.desk.panel?.isCompanionOn;
  await expect.poll(isLit).toBe(false);
  press();
  const next = await findPage(browser, 'companionTag=companionSetting', '.embedded-page iframe');
  expect(isLit()).toBe(true);

  // The window stays when the console is reloaded, and the console still takes its half of the keys back.
  await page.reload();
  await page.waitForSelector('#settings');
  expect(await readWidth()).toBeLessThan(whole);
  await next.click('.window-title-bar button:last-child').catch(() => {});
  await expect.poll(readWidth).toBe(whole);
  await expect.poll(isLit).toBe(false);
}, 120_000);

test('the companion hears of its own keys on the key screen, which switch nothing on the console', async () => {
  const run = await claimRun();
  allowAttaching(run);
  startConsole(run, { command: 'npm start -- APP=veckeyboard', env: { VESKO_RUNTIME: 'orlanpro' } });
  const page = await findPage(await attach(run), 'entry/veckeyboard', '.stage:not([inert]) [data-light=lit]');
  const deviceModel = ConsoleDeviceModel.orlanpro;
  const address = `http://127.0.0.1:${run.ports.http}/vesko/v1/vexhub/video-station/key`;
  const list = await (await fetch(`${address}/custom-config-list?deviceModel=${deviceModel}`)).json();
  const { configID } = list.data.find(({ configName }: { configName: string }) => configName === 'Companion');
  const body = JSON.stringify({ configID, deviceModel });
  await fetch(`${address}/active-custom-config`, { method: 'PUT', body });

  await operate(page).until('[aria-label=COMPANION]');
  const FIRST_KEY = 104;
  const readPresses = async () => (await fetch(`http://127.0.0.1:${run.ports.companion}/presses`)).json();
  await expect
    .poll(async () => {
      await page.click(`[data-key="${FIRST_KEY}"]`);
      return readPresses();
    })
    .toContainEqual(expect.objectContaining({ key: FIRST_KEY }));
  const { state } = await (await fetch(`http://127.0.0.1:${run.ports.http}/simulator/state`)).json();
  expect(state.desk.panel.isCompanionOn).toBe(false);
}, 120_000);
