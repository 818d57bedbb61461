import { readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { writeUpgradePackage } from '../../simulator/model/nodes/upgradePackage';
import { readText, startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { openPage, operate } from '../support/operator';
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
  // The settings can be opened although no device has been entered.
  await first.click('#settings');
  await first.click('::-p-text(Maintain)');
  await first.click(`[data-maintain="${A}"] input`);
  await first.click('[data-command=device-upgrade-version]');
  choose('sender.img', 25116);
  await first.click(`${DIALOG} [data-command=choose]`);
  await first.text(`${DIALOG} .ant-alert-error`).toContain('It does not fit these devices: Stage left');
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
  // The device restarts, and checks itself.
  await expect.poll(() => readText(page, stateOf(A)), { timeout: 45_000 }).toBe('Update successful');
  await text(`tr:has([data-maintain="${A}"])`).toContain('V2.0.0');
  expect(service.state.devices[B]?.baseInfo.version).toBe('V1.5.0');
  await goTo('/device');
  await text(`[data-sn=${A}] .device-activity`).toBe('Online');
});

test('devices are restarted, tell their logs and get a login', async () => {
  const { page, click, text, untilGone, platform, service } = await openPage('/device-upgrade', { widthPx: 1440 });
  const BOX = 'SIM25116A';
  const folder = makeFolder();
  vi.spyOn(platform.dialogs, 'showSaveDialog').mockResolvedValue(join(folder, 'show.log'));

  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT node/power', sn: B, times: 1 });
  for (const sn of [B, BOX]) await click(`[data-maintain="${sn}"] input`);
  await click('[data-command=device-upgrade-restart]');
  await click(`${DIALOG} .ant-btn-dangerous`);
  await text(stateOf(B)).toBe('Restart failed');
  await text(stateOf(BOX)).toMatch(/Restarting…/);
  await expect.poll(() => readText(page, stateOf(BOX))).toBe('Restart successful');

  await click(`[data-maintain="${B}"] input`);
  await click('[data-command=device-log-export-title]');
  await expect.poll(() => readText(page, stateOf(B))).toContain('Logs exported');
  expect(readdirSync(folder)).toEqual([`show-${B}.log`]);

  await click(`tr:has([data-maintain="${BOX}"]) [data-command=card-test]`);
  await click('.card-test [data-command=start]');
  await text('.card-test .answers').toContain('Bit errors');
  await click('.card-test [data-command=close]');
  await untilGone('.card-test');

  await click('[data-command=login-control]');
  await click(`[data-login-control=${BOX}] [role=switch]:not([disabled])`);
  await click('#account-name');
  await page.keyboard.type('crew');
  await click('#account-password');
  await page.keyboard.type('secret');
  await page.keyboard.press('Enter');
  await text(`[data-login-control=${BOX}]`).toContain('crew');
  await untilGone(DIALOG);
  await click(`[data-login-control=${BOX}] [role=switch]`);
  await expect.poll(() => service.state.devices[BOX]?.loginControl).toBe(1);
});
