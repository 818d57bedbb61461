import { mkdirSync, readdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import type { ElementHandle } from 'puppeteer-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { CabinetDisplayMode, DisplayModeKind } from '../../web/veskos/foundation/enums/cabinets';
import { makeFolder } from '../support/isolatedRun';
import { openPage } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { listedScreen } from '../support/show/screenVerbs';

const BOX = 'SIM25116A';
/** The tab "Cabinet" of the maintenance page. */
const CABINETS = 'main ::-p-text(Cabinet)';
const [SOUND, HOT] = [1009, 1010];

test('a cabinet overheats, is found on the wall and is updated', async () => {
  const { page, click, goTo, text, service } = await openPage('/monitor');
  await text(`[data-device=${BOX}] strong`).toBe('Side wall');
  await text('[data-count=error]').toBe('0');

  service.cause(BOX, 'cabinet', { cabinetID: HOT, temperature: 82 });
  // The port is a backup for another one, whose lost cable still counts as a fault.
  const list = [{ masterNetportId: 1, backupNetportId: 3 }];
  createOtherConsole(service).other('PUT vexhub/screen/netport-backup', { body: { sn: BOX, list } });
  service.cause(BOX, 'cable', { netportID: 3, isLinked: false });
  await text('[data-count=error]').toBe('1');
  await text('[data-alarm="temperature error"] .state').toBe('Receiving card temperature 82 °C');
  await text('[data-colour=red]').toBe('3');
  await click('[data-alarm="temperature error"] button');

  service.cause(BOX, 'cabinet', { cabinetID: HOT, errorBits: 7 });
  await text('[data-alarm="errorBit warning"] .state').toBe('Bit errors on the receiving card 7');
  await click('[data-command=clean]');
  await click('.action-dialog .ant-btn-primary');
  const findCabinet = (id: number) => service.state.devices[BOX]?.cabinetList.find(({ cabinetID }) => cabinetID === id);
  await expect.poll(() => findCabinet(HOT)?.monitor.errorBits).toBe(0);
  await expect.poll(() => page.$('.action-dialog')).toBeNull();

  service.cause(BOX, 'failingUpdates', { cabinetIDs: [SOUND] });
  await goTo('/device-upgrade');
  await click(CABINETS);
  for (const id of [SOUND, HOT]) await click(`[data-cabinet="${BOX}_${id}"] input`);
  await click('[data-command=cabinet-upgrade]');
  const file = join(makeFolder({ 'Receiver V2.1.zip': 'firmware' }), 'Receiver V2.1.zip');
  const input = (await page.waitForSelector('.action-dialog input[type=file]')) as ElementHandle<HTMLInputElement>;
  await input.uploadFile(file);
  await click('.action-dialog .ant-btn-primary:not([disabled])');
  await text('.cabinet-report').toBe('1 cabinet(s) updated, 1 failed.');
  expect([SOUND, HOT].map((id) => findCabinet(id)?.version)).toEqual(['V1.2.0', 'V2.1']);
  const readState = (id: number) => text(`tr:has([data-cabinet="${BOX}_${id}"]) .state`);
  await readState(SOUND).toBe('Update failed');
  await readState(HOT).toBe('Update successful');
});

test('the settings of one cabinet are copied to another, at the second attempt', async () => {
  const { click, text, until, untilGone, goTo, service } = await openPage('/device-upgrade');
  const [SOURCE, TARGET] = [1001, 1002];
  const readLight = (id: number) =>
    service.state.devices[BOX]?.cabinetList.find(({ cabinetID }) => cabinetID === id)?.cabinetDisplayParam.brightness;
  service.happen(({ getDevice }) => {
    const source = getDevice(BOX).cabinetList.find(({ cabinetID }) => cabinetID === SOURCE);
    if (source) source.cabinetDisplayParam.brightness.ratio = 123;
  });
  const start = async () => {
    await click('[data-command=start-format]:not([disabled])');
    await click('.action-dialog .ant-btn-primary');
  };

  await click(CABINETS);
  await click('[data-command=cabinet-format-painter]');
  await click(`[data-cabinet="${BOX}_${SOURCE}"] button`);
  await click(`[data-cabinet="${BOX}_${TARGET}"] input`);
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'PUT cabinet/config', times: 1 });
  await start();
  await text('.cabinet-report').toBe('0 cabinet(s) updated, 1 failed.');
  await click('[role=dialog] .ant-btn-primary');
  await untilGone('[role=dialog]');
  const state = `tr:has([data-cabinet="${BOX}_${TARGET}"]) .state`;
  await text(state).toBe('Cabinet update failed');

  await start();
  await text('.cabinet-report').toBe('1 cabinet(s) updated, 0 failed.');
  await text(state).toBe('Cabinet updated');
  expect(readLight(TARGET)).toEqual(readLight(SOURCE));
  expect(readLight(TARGET)?.ratio).toBe(123);

  // The source may be set differently by the next visit.
  await click('[role=dialog] .ant-btn-primary');
  await untilGone('[role=dialog]');
  await goTo('/device');
  await goTo('/device-upgrade');
  await until('[data-command=cabinet-format-painter]');
});

test('a seam is made brighter and kept, and the wall shows the programme again afterwards', async () => {
  const { page, click, goTo, text, service } = await openPage('/screen-led');
  const device = () => service.state.devices[BOX];
  await click('::-p-text(Calibration)');
  await click('.display-mode ::-p-text(Color)');
  await expect.poll(() => device()?.correction[1]?.displayMode).toBe(DisplayModeKind.color);

  const surface = await page.waitForSelector('.correction-view .surface');
  await surface?.click();
  await click('[data-command=wall-correction-brighter]:not([disabled])');
  await text('.wall-correction .state').toBe('Not saved to hardware yet');
  expect(Object.values(device()?.coefficients ?? {}).map(({ seams }) => Object.values(seams))).toEqual([[1.01]]);
  await click('[data-command=device-saving-params]');
  await expect.poll(() => page.$('.wall-correction .state')).toBeNull();

  await goTo('/screen');
  await expect.poll(() => device()?.correction[1]?.displayMode).toBe(DisplayModeKind.normal);
});

test('a changed setting of cabinets is to be saved, until it has been, and the whole wall goes black', async () => {
  const { page, click, goTo, service } = await openPage('/screen-led');
  const surface = await page.waitForSelector('.wall-diagram .surface');
  // The wall has been read once its details can be chosen.
  const light = '.led-wall-side [role=switch][aria-label="Status light"]:not([disabled])';
  await expect
    .poll(async () => {
      await surface?.click();
      return page.$(light);
    })
    .not.toBeNull();
  await click(light);
  await click(`[data-unsaved=${BOX}] button`);
  await click('.action-dialog .ant-btn-primary');
  await expect.poll(() => page.$('.harden-notice')).toBeNull();

  // A selection on the wall's own page has no meaning on the page of the screens.
  await goTo('/screen');
  await click(listedScreen(`${BOX}-1`));
  await click('.screen-attr [role=switch][aria-label="Blackout"]');
  const readModes = () => service.state.devices[BOX]?.cabinetList.map((one) => one.cabinetDisplayParam.displayMode);
  await expect.poll(() => [...new Set(readModes())]).toEqual([CabinetDisplayMode.Black]);
});

test('a hardware console takes the files for cabinets from a drive, and saves them there', async () => {
  vi.stubEnv('VESKO_RUNTIME', 'orlanpro');
  onTestFinished(() => void vi.unstubAllEnvs());
  const { click, text, untilGone, platform, service } = await openPage('/device-upgrade');
  const disks = join(platform.getPath('appData'), 'vesko-simulator/disks');
  mkdirSync(disks, { recursive: true });
  const drive = join(disks, 'Show');
  renameSync(makeFolder({ 'Receiver V2.1.zip': 'firmware' }), drive);
  const browser = '.action-dialog:has(.disk-bar)';

  await click(CABINETS);
  await click(`[data-cabinet="${BOX}_${SOUND}"] input`);
  await click('[data-command=cabinet-upgrade]');
  await click('.action-dialog [data-command=choose]');
  await click(`${browser} [title="Receiver V2.1.zip"]`);
  await click(`${browser} .ant-btn-primary:not([disabled])`);
  await untilGone(browser);
  await text('.action-dialog .file-choice').toContain('Receiver V2.1.zip');
  await click('.action-dialog .ant-btn-primary:not([disabled])');
  await text('.cabinet-report').toBe('1 cabinet(s) updated, 0 failed.');
  const cabinets = service.state.devices[BOX]?.cabinetList;
  expect(cabinets?.find(({ cabinetID }) => cabinetID === SOUND)?.version).toBe('V2.1');
  await click('.action-dialog .ant-btn-primary');

  await click('[data-command=box-magazine]');
  await click('.cabinet-library .export');
  await click(`${browser} .ant-btn-primary:not([disabled])`);
  await untilGone(browser);
  expect(readdirSync(drive)).toContain('Tile 2.6 V1.3.0.bcp');
});
