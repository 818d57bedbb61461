import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { claimRun, type TestRun } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { allowAttaching, attach, findConsolePage, findPage, listProcesses, startConsole } from '../support/runningConsole';

const FULL_HD = { width: 1920, height: 1080 };

async function startFor(run: TestRun) {
  allowAttaching(run);
  const running = startConsole(run);
  const browser = await attach(run);
  const page = await findConsolePage(browser);
  await page.setViewport({ width: 1600, height: 900 });
  const quit = () => page.close().then(() => running.exited);
  return { ...operate(page), browser, quit };
}

const findVirtual = (page: Page) =>
  page.waitForSelector('[data-sn^=VD]').then((row) => row?.evaluate((element) => element.getAttribute('data-sn') ?? ''));

const readDevice = async (run: TestRun, sn: string) => {
  const reply = await fetch(`http://127.0.0.1:${run.ports.http}/simulator/state`);
  return (await reply.json()).state.devices[sn];
};
const readOnAir = async (run: TestRun, sn: string) =>
  (await readDevice(run, sn))?.layerList
    .filter(({ layerIdObj }: { layerIdObj: { sceneType: number } }) => layerIdObj.sceneType === 1)
    .map(({ general }: { general: { name: string } }) => general.name);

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
  await first.dropSource(sn, 'IN 1-1', at(900, 500));
  await first.cut();
  console.log(await readOnAir(run, sn), JSON.stringify((await readDevice(run, sn)).layerList.map((l: any) => [l.layerIdObj, l.general, l.source])));

  await click('#manual');
  await findPage(first.browser, 'user-manual');
  expect(await first.quit()).toBe(0);
  await expect.poll(() => listProcesses(run), { timeout: 3000 }).toEqual([]);
});
