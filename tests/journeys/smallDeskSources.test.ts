import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import type { SimulatedService } from '../../simulator/SimulatedService';
import type { Body, EndpointName } from '../../web/veskos/api/contract/index';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { chooseFromMenu } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { findPage } from '../support/runningConsole';
import { listDifferences } from '../support/show/compareShow';
import { handsOn } from '../support/show/hands';
import { openStartedConsole } from '../support/startedConsole';

const MINI = 'SIM29711A';
const SWITCHER = 'SIM30006A';
const LEFT_WING = 2;
const LAPTOP = 3;

/** Sends a request that sets something up before the operator comes. */
function ask<Name extends EndpointName>(service: SimulatedService, sn: string, name: Name, body: Body<Name>): void {
  const { ip = '', port } = service.state.devices[sn]?.baseInfo ?? {};
  const headers = { ip, port: String(port), seq: '0', source: 'another page' };
  const reply = service.carryOut({ name, query: new URLSearchParams(), headers, body });
  expect(reply).toMatchObject({ code: 0 });
}

const newLayer = (name: string, x: number, y: number) => ({
  layerIdObj: { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: LEFT_WING },
  general: { name },
  source: { general: { sourceId: 1, sourceType: LayerSourceType.input } },
  window: { x, y, width: 640, height: 360 },
});

function workSources(small: Page) {
  const hands = handsOn(small);
  const findBox = (name: string) => `::-p-xpath(//*[contains(@class,"layer-box")][starts-with(@aria-label,"${name}")])`;
  return {
    ...hands,
    findBox,
    openTab: (name: string) => hands.click(`::-p-xpath(//*[@role="tab"][.="${name}"])`),
    press: (name: string) => hands.click(`::-p-xpath(//button[normalize-space(.)="${name}"])`),
    /** Drags a layer on the canvas by this distance, in pixels of the screen that it shows. */
    async dragBox(name: string, dx: number, dy: number): Promise<void> {
      const scale = (await hands.measure(findBox(name))).width / 640;
      const [x, y] = await hands.pointAt(findBox(name));
      await hands.drag([x, y], [x + dx * scale, y + dy * scale]);
    },
  };
}

test('an operator groups sources, and arranges the preview of a screen beside the console', async () => {
  const run = await claimRun();
  const { service } = await simulate(run);
  ask(service, MINI, 'POST video-station/binding', { videoStationSn: MINI, deviceSn: SWITCHER });
  ask(service, SWITCHER, 'PUT layers/create', [newLayer('Guest', 100, 100), newLayer('Slides', 1100, 500)]);
  const readLayers = (region: RegionFlag) =>
    service.state.devices[SWITCHER]?.layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === region) ?? [];
  const readLayer = (name: string) => readLayers(RegionFlag.PVW).find(({ general }) => general.name === name);
  const readGroup = (name: string) =>
    service.state.devices[SWITCHER]?.inputSourceGroupList.find(({ groupName }) => groupName === name);
  const programme = JSON.stringify(readLayers(RegionFlag.PGM));

  const console = await openStartedConsole(run, { SKIP_VEXHUB_STOP: '1' });
  await console.enter(SWITCHER);
  await console.goTo('/editor');
  await chooseFromMenu(console.page, '#settings', 'Orlan MINI');
  const small = await findPage(console.page.browser(), 'orlanmini', '.desk-tabs');
  await small.setViewport({ width: 1500, height: 900 });
  const desk = workSources(small);
  await desk.openTab('Sources and layers');

  await desk.press('Group');
  await desk.retype('[data-tester-id=create-custom-group-name-input]', 'Talks');
  await desk.click('[data-tester-id=create-custom-group-hierarchy-control] .ant-select');
  await desk.click('::-p-xpath(//*[contains(@class,"group-places")]//*[text()="Cameras"])');
  await desk.click('::-p-xpath(//label[contains(@class,"in-group")][.="Presenter laptop"])');
  await desk.press('OK');
  await expect
    .poll(() => readGroup('Talks'))
    .toMatchObject({
      parentId: readGroup('Cameras')?.groupId,
      sourceList: [{ sourceId: LAPTOP }],
    });

  await small.type('.input-source-group-list input', 'Presenter');
  const { groupId } = readGroup('Talks') ?? {};
  const source = `[data-islg-group-id="${groupId}"][data-islg-source-key="${LAPTOP}-2"]`;
  // The list is searched a moment after the last key.
  await desk.untilGone(`[data-islg-source-key]:not([data-islg-source-key="${LAPTOP}-2"])`);
  await desk.drag(await desk.pointAt(source), await desk.pointAt(desk.findBox('Guest')));
  await expect.poll(() => readLayer('Guest')?.source.general).toMatchObject({ sourceId: LAPTOP });
  const [x0, y0] = await desk.pointAt(source);
  const [x1, y1] = await desk.pointAt(desk.findBox('Slides'));
  const input = await small.createCDPSession();
  // The events carry their own time. On a busy machine the finger would otherwise seem to have rested, and scroll.
  const timestamp = Date.now() / 1000;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    input.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp });
  await touch('touchStart', { x: x0, y: y0 });
  await touch('touchMove', { x: x0 + 30, y: y0 });
  await touch('touchMove', { x: x1, y: y1 });
  await touch('touchEnd');
  await expect.poll(() => readLayer('Slides')?.source.general).toMatchObject({ sourceId: LAPTOP });

  // The right edge of the layer comes close enough to the left edge of the other to snap.
  await desk.dragBox('Guest', 355, 0);
  await expect.poll(() => readLayer('Guest')?.window).toMatchObject({ x: 1100 - 640, y: 100 });

  await desk.click('.layer-border-panel [role=switch]');
  await expect.poll(() => readLayer('Guest')?.border.enable).toBe(OnOff.on);
  await desk.press('Configure');
  await desk.drag(
    await desk.pointAt('.layer-border-panel [data-field$=hWidth]'),
    await desk.pointAt('[data-function=x]'),
  );
  await desk.press('Operate');
  const width = readLayer('Guest')?.border.size.hWidth ?? 0;
  const [x, y] = await desk.pointAt('[data-function=hWidth] .knob');
  await desk.drag([x, y], [x, y - 60]);
  await expect.poll(() => readLayer('Guest')?.border.size.hWidth).toBeGreaterThan(width);

  await console.page.waitForSelector('::-p-xpath(//button[.="Cameras / Talks"])');
  await expect.poll(() => listDifferences(console.page, () => service.state)).toEqual([]);
  expect(JSON.stringify(readLayers(RegionFlag.PGM))).toBe(programme);
});
