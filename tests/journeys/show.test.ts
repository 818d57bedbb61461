import { expect, test } from 'vitest';
import { isStacked } from '../../simulator/model/layers/findLayers';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { claimRun } from '../support/isolatedRun';
import { readShellLog } from '../support/shellInProcess';
import { distantService } from '../support/show/distantService';
import { screenRow, viewWindow } from '../support/show/layerVerbs';
import { presetItem } from '../support/show/presetVerbs';
import { output } from '../support/show/screenVerbs';
import { SWITCH_STATUS, switchKey } from '../support/show/switchingVerbs';
import { A, B } from '../support/showBench';
import { openStartedConsole } from '../support/startedConsole';

/** The password of the devices. The console's own account has another one, so the operator must log in. */
const PASSWORD = 'gala-2718';
const WALL = { width: 3840, height: 1080 };
const { PGM, PVW } = RegionFlag;

test.each([
  ['whole records', {}],
  ['the sparsest records', { VESKO_SIMULATOR_SPARSE: '1' }],
])('a show is built and run on %s, and is all there after a restart', { timeout: 240_000 }, async (_name, wording) => {
  const run = await claimRun();
  const env = { VESKO_SIMULATOR_PASSWORD: PASSWORD, ...wording };
  const { readState, readComplaints } = distantService(run);
  let operator = await openStartedConsole(run, env);

  for (const sn of [A, B]) {
    await operator.text(`[data-sn=${sn}] .device-activity`).toBe('Login needed');
    await operator.logIn(sn, PASSWORD);
    await operator.text(`[data-sn=${sn}] .device-activity`).toBe('Online');
  }
  await operator.createProject('Gala', [A, B]);
  await operator.text('#project strong').toBe('Gala');
  await operator.enter(B);

  await operator.goTo('/screen');
  const guid = await operator.createScreen('Wall', [A, B]);
  await operator.dropConnector(A, 103);
  await operator.dropConnector(B, 103, await operator.pointAt(output(A, 103), 1.1));

  /** Reads what the two devices have of the screen "Main". */
  async function readWall() {
    const { devices } = await readState();
    return [A, B].map((sn) => {
      const { mosaic, freeze, ftb } = devices[sn]?.screenList.find((screen) => screen.guid === guid) ?? {};
      const layers = devices[sn]?.layerList.filter((one) => isStacked(one) && one.layerIdObj.screenGuid === guid) ?? [];
      const sourcesIn = (region: RegionFlag) =>
        layers.filter(({ layerIdObj }) => layerIdObj.sceneType === region).map(({ source }) => source.general.sourceId);
      const outputs = mosaic?.outputs.map(({ interfaceId, pos }) => `${interfaceId} at ${pos.x},${pos.y}`);
      return { outputs, preview: sourcesIn(PVW), onAir: sourcesIn(PGM), freeze, black: ftb?.enable };
    });
  }
  async function untilWall(ofA: object, ofB: object): Promise<void> {
    await expect.poll(readWall).toMatchObject([ofA, ofB]);
    await operator.agreesWith(readState);
  }
  await untilWall({ outputs: ['103 at 0,0'] }, { outputs: ['103 at 1920,0'] });

  await operator.goTo('/editor');
  await operator.chooseScreens(guid);
  const preview = await operator.locateWindow(guid, 'PVW', WALL);
  const nameOf = async (sn: string, id: number) =>
    (await readState()).devices[sn]?.interfaceList.find(({ interfaceId }) => interfaceId === id)?.general.name ?? '';
  const drop = async (sn: string, id: number, x: number, y: number) =>
    operator.dropSource(sn, await nameOf(sn, id), preview(x, y));

  await drop(A, 1, 300, 200);
  await drop(B, 2, 2200, 200);
  await untilWall({ preview: [1] }, { preview: [2] });
  const welcome = await operator.savePreset('Welcome');
  await drop(A, 3, 1600, 900);
  await drop(B, 4, 3600, 900);
  await untilWall({ preview: [1, 3], onAir: [] }, { preview: [2, 4], onAir: [] });
  const debate = await operator.savePreset('Debate');

  await operator.loadPreset(welcome);
  await untilWall({ preview: [1], onAir: [] }, { preview: [2], onAir: [] });
  await operator.take();
  await untilWall({ onAir: [1] }, { onAir: [2] });
  await operator.text(`${presetItem(welcome)} .marks`).toBe('PGM');

  await operator.untilSwitchable();
  await operator.loadPreset(debate);
  await operator.moveTBar(50);
  await operator.text(SWITCH_STATUS).toContain('T-Bar in progress…');
  expect(await readWall()).toMatchObject([{ onAir: [1] }, { onAir: [2] }]);
  await operator.moveTBar(100);
  await untilWall({ onAir: [1, 3], preview: [1] }, { onAir: [2, 4], preview: [2] });

  await operator.toggleFreeze();
  await untilWall({ freeze: 1 }, { freeze: 1 });
  // Black would end a freeze, so the freeze is on another screen.
  await operator.toggleBlack();
  await untilWall({ freeze: 0, black: 1 }, { freeze: 0, black: 1 });
  await operator.chooseScreens(`${B}-2`);
  await operator.toggleFreeze();
  await operator.text(`${screenRow(`${B}-2`)} mark.frozen`).toBe('FRZ');
  await operator.chooseScreens(guid);
  await operator.agreesWith(readState);

  const readShow = async () =>
    Object.values((await readState()).devices).map(({ screenList, layerList, presetList }) => ({
      screenList,
      layerList,
      presetList,
    }));
  const before = await readShow();
  expect(await readComplaints()).toEqual([]);
  expect(await operator.quit()).toBe(0);
  await expect(readState(), 'the devices ended with the console').rejects.toThrow();

  operator = await openStartedConsole(run, env);
  await operator.text('#project strong').toBe('Gala');
  await operator.text('[data-device][aria-current=true]').toBe('Stage right');
  for (const sn of [A, B]) await operator.text(`[data-sn=${sn}] .device-activity`).toBe('Online');
  await operator.goTo('/editor');
  await operator.text(SWITCH_STATUS).toBe('Target: Wall');
  await operator.text(`${viewWindow(guid, 'PGM')} .marks`).toBe('FTB');
  await operator.text(`${presetItem(welcome)} .marks`).toBe('PVW');
  await operator.text(`${presetItem(debate)} .marks`).toBe('PGM');
  await operator.until(`${switchKey('BLACK')}[aria-pressed=true]`);
  await operator.agreesWith(readState);
  expect(await readShow()).toEqual(before);

  await operator.toggleBlack();
  await operator.cut();
  await untilWall({ black: 0, onAir: [1] }, { black: 0, onAir: [2] });
  expect(await readComplaints()).toEqual([]);
  // The console has tried its own account once on each device of the first project. There is no other error.
  expect(readShellLog(run).match(/\[ERROR\].*/g)).toEqual(Array(4).fill(expect.stringContaining('auth/login')));
});
