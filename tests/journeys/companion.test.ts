import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { writeSamples } from '../../simulator/writeSamples';
import { PluginState } from '../../web/veskos/foundation/enums/plugins';
import { startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { findPage } from '../support/runningConsole';
import { A, B } from '../support/showBench';

const SHOTS = process.env.SHOTS;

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
  const shoot = (name: string) => SHOTS && managerPage.screenshot({ path: `${SHOTS}/${name}.png` as `${string}.png` });
  const { click, until } = operate(managerPage);
  await until('#enable-plug-in');
  await shoot('1-off');
  await click(`[data-device=${B}]`);
  await click('#import-plug-in');
  await until('::-p-text(The update package is incomplete)');
  await shoot('2-damaged');
  expect(readStatus(B)).toBe(PluginState.noPlugin);

  showOpenDialog.mockResolvedValue([join(samples, 'Plug-in.vplg')]);
  await click('#import-plug-in');
  await until('.plug-in-progress');
  await until('::-p-text(10%)');
  await shoot('3-upgrade');
  await click('#enable-plug-in');
  await until('.starting-overlay');
  await shoot('4-starting');
  await until('.embedded-page iframe');
  await expect.poll(() => managerPage.$('.starting-overlay')).toBeNull();
  await shoot('5-running');

  const embedded = await vi.waitUntil(() => managerPage.frames().find((frame) => frame.url().includes('/connections')));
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
  await embedded.click('#export');
  await expect.poll(() => existsSync(target) && readFileSync(target, 'utf8')).toContain('Stage right');

  expect(state.devices[A]?.plugin.status).toBe(PluginState.exit);
}, 120_000);
