import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { isStacked } from '../../simulator/model/layers/findLayers';
import type { DeviceState } from '../../simulator/model/state';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { claimRun, type TestRun } from '../support/isolatedRun';
import { operate } from '../support/operator';
import {
  allowAttaching,
  attach,
  findConsolePage,
  findPage,
  listProcesses,
  startConsole,
} from '../support/runningConsole';

const FULL_HD = { width: 1920, height: 1080 };

async function startFor(run: TestRun) {
  allowAttaching(run);
  const running = startConsole(run);
  const browser = await attach(run);
  const page = await findConsolePage(browser);
  await page.setViewport({ width: 1600, height: 900 });
  const operator = operate(page);
  async function quit() {
    await operator.click('#quit');
    await operator.click('.ant-modal-confirm .ant-btn-dangerous');
    return running.exited;
  }
  return { ...operator, browser, quit };
}

const findVirtual = (page: Page) =>
  page
    .waitForSelector('[data-sn^=VD]')
    .then((row) => row?.evaluate((element) => element.getAttribute('data-sn') ?? ''));

/** The names of the layers that the device shows in its programme. */
async function readOnAir(run: TestRun, sn: string): Promise<string[]> {
  const reply = await fetch(`http://127.0.0.1:${run.ports.http}/simulator/state`);
  const device: DeviceState | undefined = (await reply.json()).state.devices[sn];
  const layers = device?.layerList.filter(isStacked) ?? [];
  return layers.filter(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM).map(({ general }) => general.name);
}

test('a show is prepared on a virtual device, and the look is there after a new start', async () => {
  const run = await claimRun();
  const first = await startFor(run);
  const { page, click, text, goTo, untilGone } = first;
  await click('#add-virtual-device');
  await first.answer('#virtual-name', 'Rehearsal');
  await untilGone('[role=dialog]');
  const sn = (await findVirtual(page)) ?? '';
  await text(`[data-sn=${sn}] .device-activity`).toBe('Online');
  await first.enter(sn);
  await goTo('/screen');
  const guid = await first.createScreen('Stage', [sn]);
  await first.dropConnector(sn, 101);
  await goTo('/editor');
  await first.chooseScreens(guid);
  const at = await first.locateWindow(guid, 'PVW', FULL_HD);
  await first.dropSource(sn, 'Camera 1', at(900, 500));
  await first.cut();
  await expect.poll(() => readOnAir(run, sn)).toHaveLength(1);
  const look = await readOnAir(run, sn);

  await click('#manual');
  await findPage(first.browser, 'user-manual');
  expect(await first.quit()).toBe(0);
  await expect.poll(() => listProcesses(run)).toEqual([]);

  const second = await startFor(run);
  const row = `[data-sn=${sn}]`;
  await second.text(`${row} .device-activity`).toBe('Offline');
  expect(await readOnAir(run, sn)).toEqual([]);
  await second.chooseFromMenu(`${row} .commands`, 'Start');
  await second.text(`${row} .device-activity`).toBe('Online');
  expect(await readOnAir(run, sn)).toEqual(look);

  await second.chooseFromMenu(`${row} .commands`, 'Delete');
  await second.click('[role=dialog] .ant-modal-footer button:last-child');
  await second.untilGone(row);
  expect(readdirSync(join(run.folder, 'data/Vesko/data/bxserver'))).toEqual([]);
}, 180_000);
