import { mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { readProjectFile, writeProjectFile } from '../../simulator/model/nodes/projectFile';
import { answerFileDialog } from '../support/fileDialog';
import { chooseFromMenu, startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { readLookOnAir } from '../support/looks';
import { operate } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { presetItem, presetTool } from '../support/show/presetVerbs';
import { DIALOG } from '../support/show/screenVerbs';
import { A, B } from '../support/showBench';

const OK = `${DIALOG} .ant-btn-primary`;
const IMPORTED = 'Project file imported.';

async function openConsoleOn(runtime?: string) {
  if (runtime) {
    vi.stubEnv('VESKO_RUNTIME', runtime);
    onTestFinished(() => void vi.unstubAllEnvs());
  }
  const { platform, browser, openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1280, height: 1000 });
  const operator = operate(page);
  await operator.text(`[data-sn=${A}] .device-activity`).toBe('Online');
  return { ...operator, ...createOtherConsole(simulator.service), platform, browser, service: simulator.service };
}

/** Waits until the devices have packed their files. An import before that is refused. */
const untilFree = (device: ReturnType<typeof createOtherConsole>['device']) =>
  expect.poll(() => [A, B].map((sn) => device(sn).baseInfo.status)).toEqual([1, 1]);

test('a hardware console keeps a project on a drive and gets back what was deleted', async () => {
  const { page, platform, service, other, device, click, text, untilGone, enter, goTo, pressPreset } =
    await openConsoleOn('orlanpro');
  const disks = join(platform.getPath('appData'), 'vesko-simulator/disks');
  mkdirSync(disks, { recursive: true });

  await chooseFromMenu(page, '#project', 'Export project file');
  await text(DIALOG).toContain('No USB drive detected.');
  const drive = join(disks, 'Show');
  renameSync(makeFolder({ 'old/notes.txt': 'x' }), drive);
  await click(`${DIALOG} [title=old]`);
  // The drive is pulled out and plugged in again while the dialog is open.
  renameSync(drive, join(disks, '.pulled'));
  await text(DIALOG).toContain('No USB drive detected.');
  renameSync(join(disks, '.pulled'), drive);
  await page.locator(`${DIALOG} [title=old]`).click({ count: 2 });
  await text(`${DIALOG} .disk-path`).toBe('Showold');
  await click(`${DIALOG} .folder-step`);
  await click(`${DIALOG} ::-p-text(Details)`);
  await text(`${DIALOG} tbody`).toContain('Folder');
  await click(OK);
  await untilGone(DIALOG);
  expect(readdirSync(drive)).toContain('Main stage.vprj');

  const screens = device(A).screenList;
  const presets = device(A).presetList.map(({ name }) => name);
  await untilFree(device);
  for (const sn of [A, B]) {
    const guids = device(sn)
      .presetList.slice(4, 5)
      .map(({ guid }) => guid);
    other('POST vexhub/preset/delete', { body: [{ sn, data: guids }] });
  }
  other('POST vexhub/screen/normal-delete', { body: { guidList: screens.slice(-1).map(({ guid }) => guid) } });

  await chooseFromMenu(page, '#project', 'Import project file');
  await click(`${DIALOG} [title="Main stage.vprj"]`);
  await click(OK);
  await text(`${DIALOG} .ant-alert-warning`).toContain('On air and about to change: Main');
  await click(`${DIALOG} .ant-btn-dangerous`);
  await text(`${DIALOG} tbody`).toMatch(/[1-9] %/);
  await text('body').toContain(IMPORTED);
  await untilGone(DIALOG);
  expect(device(A).screenList).toHaveLength(screens.length);
  expect(device(A).presetList.map(({ name }) => name)).toEqual(presets);

  await enter(A);
  await goTo('/editor');
  await click(presetTool('Load to PVW'));
  await pressPreset(5);
  await text(`${presetItem(5)} .marks`).toContain('PGM');
  expect(readLookOnAir(service)).toEqual(['Film', 'Film']);
});

test('on a desktop, the files are chosen in its dialogs, and a foreign file is refused in words', async () => {
  const { page, browser, service, device, text, click, untilGone } = await openConsoleOn();
  const folder = makeFolder({ 'foreign.vprj': 'no project' });
  const answerDialog = (path: string) => answerFileDialog(browser, path);
  await chooseFromMenu(page, '#project', 'Export project file');
  await answerDialog(join(folder, 'show'));
  await text('body').toContain('Project file exported.');
  const path = join(folder, 'show.vprj');
  const { info, content } = readProjectFile(readFileSync(path));
  const devices = info.devices.map((device) => (device.sn === A ? { ...device, version: 'V0.1' } : device));
  writeFileSync(
    path,
    writeProjectFile({ ...info, devices }, () => content),
  );

  await chooseFromMenu(page, '#project', 'Import project file');
  await answerDialog(join(folder, 'foreign.vprj'));
  await text('body').toContain('not a valid project file');
  await chooseFromMenu(page, '#project', 'Import project file');
  await answerDialog(path);
  await text(`${DIALOG} table`).toContain('Stage left');

  await text(`${DIALOG} .differences`).toContain('The firmware of Stage left');
  await untilFree(device);
  // Without this device only half of the screen would be left, so the import is refused.
  await page.hover(`${DIALOG} [data-file-sn=${B}]`);
  await click(`${DIALOG} [data-file-sn=${B}] .ant-select-clear`);
  await click(`${DIALOG} .ant-btn-dangerous`);
  await text(`${DIALOG} .ant-alert-error`).toContain('A screen needs all its devices.');

  await page.keyboard.press('Escape');
  await untilGone(DIALOG);
  service.cause(B, 'condition', { online: 0 });
  await text(`[data-sn=${B}] .device-activity`).toBe('Offline');
  await chooseFromMenu(page, '#project', 'Export project file');
  await answerDialog(join(folder, 'without B'));
  await text('body').toContain('is offline. Check its connection.');
  const readMissing = () => {
    const partial = readProjectFile(readFileSync(join(folder, 'without B.vprj'))).info.devices.map(({ sn }) => sn);
    return devices.map(({ sn }) => sn).filter((sn) => !partial.includes(sn));
  };
  await expect.poll(readMissing).toEqual([B]);
});
