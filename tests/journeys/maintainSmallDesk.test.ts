import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { writeUpgradePackage } from '../../simulator/model/nodes/upgradePackage';
import { readText, startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { findPage } from '../support/runningConsole';
import { verbsOn } from '../support/show/verbs';

const DESK = 'SIM29711A';
const PANE = '[role=tabpanel][aria-hidden=false]';
const CHOOSE = `${PANE} [data-command=choose-package]`;

test('a technician gives a small desk an address, and updates it with the right package only', async () => {
  const { browser, platform, openConsole } = await startHosted();
  const { page, simulator } = await openConsole();
  const { service } = simulator;
  await page.evaluate(() => window.desktopBridge?.openOrlanMini({ x: 0, y: 0 }));
  const small = await findPage(browser, 'orlanmini', '.desk-tabs');
  await small.setViewport({ width: 1000, height: 700 });
  const { click, retype, untilGone } = verbsOn(small);
  const text = (selector: string) => expect.poll(() => readText(small, selector));
  const readAddress = () => service.state.devices[DESK]?.networkPort.ip;
  const typeLast = (number: string) => retype(`${PANE} #inputIp ~ input:nth-of-type(4)`, number);

  await text(`${PANE} .facts`).toContain(DESK);
  // Another device already has this address.
  await typeLast('11');
  await click(`${PANE} [data-command=apply]`);
  await text(`${PANE} .ant-alert-error`).toContain('IP addresses conflict');
  expect(readAddress()).toBe('192.168.0.14');
  await typeLast('99');
  await click(`${PANE} [data-command=apply]`);
  await expect.poll(readAddress).toBe('192.168.0.99');

  const open = vi.spyOn(platform.dialogs, 'showOpenDialog');
  const folder = makeFolder();
  const choose = async (name: string, bytes: Uint8Array) => {
    writeFileSync(join(folder, name), bytes);
    open.mockResolvedValueOnce([join(folder, name)]);
    await click(CHOOSE);
  };
  const write = (version: string, modelId = 29711) => writeUpgradePackage({ version, modelId });
  await click('[data-node-key=maintenance]');
  await choose('cut.img', write('V2.0.0').subarray(0, -1));
  await text(`${PANE} .ant-alert-error`).toContain('damaged');
  await choose('switcher.img', write('V2.0.0', 30006));
  await text(`${PANE} .ant-alert-error`).toContain('another model');
  await choose('older.img', write('V1.0.0'));
  await text('.ant-modal').toContain('deletion of all user configurations');
  await click('#deleteModal-cancel');
  await untilGone('#deleteModal-cancel');
  expect(service.state.devices[DESK]?.baseInfo.status).toBe(1);

  await choose('newer.img', write('V2.0.0'));
  await text('.ant-modal').toContain('update the device to V2.0.0?');
  await click('#deleteModal-ok');
  await text(`${PANE} [role=status]`).toMatch(/Updating…[1-9]\d*%/);
});
