import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { getWellKnownFolder } from '../../platform/wellKnownFolders';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { openCanvasPage } from '../support/canvasPage';
import { claimRun, simulate, type TestRun } from '../support/isolatedRun';
import { OPENING, PREPARED, readLookOnAir } from '../support/looks';
import { startConsole } from '../support/runningConsole';
import { distantService } from '../support/show/distantService';
import { presetItem, presetTool } from '../support/show/presetVerbs';
import { SWITCH_STATUS, switchKey, T_BAR } from '../support/show/switchingVerbs';
import { A, B, MAIN } from '../support/showBench';
import { openStartedConsole } from '../support/startedConsole';

/** Where all messages are shown, with the alarm first. */
const MESSAGE = '.toasts';
const NOTE = '.switching-block .action-note';
const NOTICE = '.service-notice';
const FILM = 5;
/** The seconds that an effect takes, long enough to be interrupted on any machine. */
const SLOW = 10;

const dataFolderOf = (run: TestRun) => join(getWellKnownFolder('appData', run.folder), 'vesko-simulator');

async function startServiceProcess(run: TestRun) {
  const service = startConsole(run, { command: 'node scripts/simulator.mjs' });
  await expect.poll(service.output).toContain('runs at');
  return service;
}

/** Opens the operating page on a service in a process of its own, which can be killed without warning. */
async function openShow() {
  const run = await claimRun();
  let serviceProcess = await startServiceProcess(run);
  const service = distantService(run);
  const operator = await openStartedConsole(run);
  const { text } = operator;
  await text(`[data-sn=${A}] .device-activity`).toBe('Online');
  await operator.enter(A);
  await operator.goTo('/editor');
  await text(SWITCH_STATUS).toBe('Target: Main');

  async function untilOnAir(look: string[]): Promise<void> {
    await expect.poll(async () => readLookOnAir({ state: await service.readState() })).toEqual(look);
    await operator.agreesWith(service.readState);
  }

  /** Waits until the state is on disk. Devices keep theirs when the service dies, and simulated ones need the file. */
  async function untilKept(): Promise<void> {
    const readSaved = () => readFileSync(join(dataFolderOf(run), 'state.json'), 'utf8');
    await expect.poll(async () => JSON.stringify(await service.readState()) === readSaved()).toBe(true);
  }

  return {
    ...operator,
    run,
    service,
    untilOnAir,
    untilKept,
    deviceOf: (sn: string) => expect.poll(async () => (await service.readState()).devices[sn]),

    async kill(): Promise<void> {
      expect(await service.readComplaints()).toEqual([]);
      await untilKept();
      serviceProcess.signal('SIGKILL');
      await serviceProcess.exited;
      await text(NOTICE).toContain('No connection to the device service');
    },
    async revive(): Promise<void> {
      serviceProcess = await startServiceProcess(run);
      await operator.untilGone(NOTICE);
    },
    async goOnTo(look: string[]): Promise<void> {
      await operator.untilSwitchable();
      await operator.setTakeDuration(0.2);
      await operator.take();
      await untilOnAir(look);
      await operator.untilSwitchable();
    },
  };
}

/** Ends the take while the service is dead, as devices would. A second simulator works on the same state, unseen. */
async function finishTakeUnseen(run: TestRun): Promise<void> {
  const { service, stop } = await simulate(await claimRun(), { dataFolder: dataFolderOf(run) });
  const body = [{ screenGuid: MAIN, screenId: 1, screenName: 'Main', direction: 0 }];
  const reply = service.carryOut({ name: 'POST vexhub/screen/cut', query: new URLSearchParams(), headers: {}, body });
  expect(reply).toMatchObject({ code: 0 });
  await stop();
}

const TAKING = { baseInfo: { status: DeviceBusinessState.isTake } };

test('the service is killed in the middle of a take', { timeout: 180_000 }, async () => {
  const { run, text, click, take, setTakeDuration, deviceOf, kill, revive, untilOnAir, goOnTo } = await openShow();

  // The take dies with the service. What is pressed meanwhile must not happen later.
  await setTakeDuration(SLOW);
  await take();
  await deviceOf(B).toMatchObject(TAKING);
  await kill();
  await text(MESSAGE).toBe('The connection was lost during the switch. Check what is on air.');
  await click(switchKey('CUT'));
  await text(NOTE).toContain('No connection');
  await click(switchKey('BLACK'));
  await text(NOTE).toContain('Black failed');
  await revive();
  await untilOnAir(OPENING);
  await deviceOf(B).toMatchObject({ screenList: [{ ftb: { enable: 0 } }, {}] });

  // This time the devices bring the take to its end.
  await take();
  await deviceOf(B).toMatchObject(TAKING);
  await kill();
  await text(MESSAGE).toContain('Check what is on air');
  await finishTakeUnseen(run);
  await revive();
  await untilOnAir(PREPARED);
  await goOnTo(OPENING);
});

test('the service is killed in the middle of a T-bar move', { timeout: 180_000 }, async () => {
  const show = await openShow();
  const { page, service, text, holdTBar, moveTBar, pointAt, untilKept, kill, revive, untilOnAir, goOnTo } = show;
  const readHandle = () => page.$eval(T_BAR, (handle) => Number(handle.getAttribute('aria-valuenow')));
  const readLevers = async () => {
    const { devices } = await service.readState();
    return [await readHandle(), ...[A, B].map((sn) => devices[sn]?.screenList[0]?.tbar.percent)];
  };

  await holdTBar(40);
  await expect.poll(readLevers).toEqual([40, 40, 40]);
  await kill();
  const [x, y] = await pointAt(T_BAR);
  await page.mouse.move(x, y - 300, { steps: 4 });
  await page.mouse.up();
  await text(MESSAGE).toMatch(/Stage left, Stage right.*on air/);
  await revive();
  await expect.poll(readLevers).toEqual([40, 40, 40]);
  await text(SWITCH_STATUS).toContain('T-Bar in progress…');

  // The last step gets lost. So the T-bar is still under way, and goes on in the same direction.
  await page.focus(T_BAR);
  for (const _ of [1, 2]) await page.keyboard.press('PageUp');
  await expect.poll(readLevers).toEqual([90, 90, 90]);
  // The service must die within 3 seconds, before the page gives up waiting for the answer.
  await untilKept();
  await service.addFault({ kind: 'drop', endpoint: 'POST vexhub/screen/tbar' });
  await page.keyboard.press('PageUp');
  await text(SWITCH_STATUS).toContain('Please wait');
  await kill();
  await text(MESSAGE).toContain('lost during the switch');
  await revive();
  await expect.poll(readLevers).toEqual([90, 90, 90]);
  await page.keyboard.press('PageUp');
  await untilOnAir(PREPARED);
  await moveTBar(100);
  await untilOnAir(OPENING);
  await goOnTo(PREPARED);
});

test('the service is killed in the middle of a preset load', { timeout: 180_000 }, async () => {
  const show = await openShow();
  const { service, text, click, until, pressPreset, loadPreset, deviceOf, kill, revive, untilOnAir, goOnTo } = show;

  // The page shows a preset that never reaches a device.
  await service.addFault({ kind: 'drop', endpoint: 'POST vexhub/preset/apply' });
  await pressPreset(FILM);
  await until(`${presetItem(FILM)} [aria-busy=true]`);
  await kill();
  await text(MESSAGE).toMatch(/Stage left, Stage right/);
  await revive();
  await untilOnAir(OPENING);
  await text(`${presetItem(FILM)} .marks`).toBe('');

  // This load goes straight to air. It ends with the same message, so the first message must have gone.
  await show.untilGone('.toast[data-kind=error]');
  await show.setTakeDuration(SLOW);
  await click(presetTool('Load to PVW'));
  await pressPreset(FILM);
  await deviceOf(B).toMatchObject(TAKING);
  await kill();
  await text(MESSAGE).toMatch(/Stage left, Stage right.*on air/);
  await revive();
  await untilOnAir(OPENING);

  await click(presetTool('Load to PGM'));
  await loadPreset(FILM);
  await goOnTo(['Film', 'Film']);
});

test('a device refuses a layer, and the look goes on air without it', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 900 });
  const { service, text, dropSource, drag, take, agreesWith } = operator;
  const preview = await operator.locateWindow(MAIN, 'PVW', { width: 3840, height: 1080 });
  const readWindows = (sn: string) => service.state.devices[sn]?.layerList.map(({ window }) => window);
  const before = [A, B].map(readWindows);

  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'PUT layers/create', times: 1 });
  await dropSource(A, 'Camera 2', preview(60, 40));
  await text(MESSAGE).toMatch(/^Stage left: .*4711/);
  await agreesWith(() => service.state);

  service.faults.add({ kind: 'refusal', code: 4712, endpoint: 'PUT layers/source', times: 1 });
  await dropSource(A, 'Camera 2', preview(600, 400));
  await text(MESSAGE).toMatch(/^Stage left: .*4712/);
  await agreesWith(() => service.state);

  service.faults.add({ kind: 'refusal', code: 4713, endpoint: 'PUT layers/window', sn: B });
  await drag(preview(2800, 500), preview(2600, 300));
  await text(MESSAGE).toMatch(/^Stage right: .*4713/m);
  await agreesWith(() => service.state);
  expect([A, B].map(readWindows)).toEqual(before);

  await take();
  await expect.poll(() => readLookOnAir(service)).toEqual(PREPARED);
  await agreesWith(() => service.state);
});
