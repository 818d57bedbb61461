import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { writeUpgradePackage } from '../../simulator/model/nodes/upgradePackage';
import { readText, startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { verbsOn } from '../support/show/verbs';
import { A, B } from '../support/showBench';

const DIALOG = '.action-dialog';
const OK = `${DIALOG} .ant-btn-primary:not([disabled])`;
const stateOf = (sn: string) => `tr:has([data-maintain="${sn}"]) .status`;

test('a technician updates a switcher, reloads half-way and finds the progress, then the new version', async () => {
  const { platform, openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  await page.setViewport({ width: 1280, height: 800 });
  const open = vi.spyOn(platform.dialogs, 'showOpenDialog');
  const folder = makeFolder();
  const choose = (name: string, modelId: number) => {
    writeFileSync(join(folder, name), writeUpgradePackage({ version: 'V2.0.0', modelId }));
    open.mockResolvedValueOnce([join(folder, name)]);
  };

  const first = { ...verbsOn(page), text: (selector: string) => expect.poll(() => readText(page, selector)) };
  await first.text(`[data-sn=${A}] .device-activity`).toBe('Online');
  // No device has been entered.
  await first.click('#settings');
  await first.click('::-p-text(Maintain)');
  await first.click(`[data-maintain="${A}"] input`);
  await first.click('[data-command=device-upgrade-version]');
  choose('sender.img', 25116);
  await first.click(`${DIALOG} [data-command=choose]`);
  await first.text(`${DIALOG} .ant-alert-error`).toContain('It does not fit: Stage left');
  choose('switcher.img', 30006);
  await first.click(`${DIALOG} [data-command=choose]`);
  await first.text(DIALOG).toContain('update the device to V2.0.0?');
  await first.text(DIALOG).toContain('These screens go dark: Main');
  await first.click(OK);
  await first.text(stateOf(A)).toMatch(/Updating…\([1-9]\d*%\)/);
  await first.text(stateOf(B)).toBe('Online');

  await page.reload();
  const { text, goTo, click } = operate(page);
  await text(stateOf(A)).toMatch(/Updating…\([1-9]\d*%\)/);
  await goTo('/device');
  await click(`[data-sn=${A}] .upgrade-status`);
  // It restarts, and checks itself.
  await expect.poll(() => readText(page, stateOf(A)), { timeout: 45_000 }).toBe('Update successful');
  await text(`tr:has([data-maintain="${A}"])`).toContain('V2.0.0');
  expect(service.state.devices[B]?.baseInfo.version).toBe('V1.5.0');
  await goTo('/device');
  await text(`[data-sn=${A}] .device-activity`).toBe('Online');
});
