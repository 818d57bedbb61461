import { expect, test } from 'vitest';
import { getLever, TBAR } from '../../../simulator/model/desk/levers';
import { drag } from '../../../tests/support/liveLayers';
import { startLivePresets } from '../../../tests/support/livePresets';
import { emitReport } from '../../../tests/support/liveReports';
import { readShown, startLiveSwitching, untilAtRest } from '../../../tests/support/liveSwitching';
import { OPENING, PREPARED } from '../../../tests/support/looks';
import { A } from '../../../tests/support/showBench';
import { OWN_DESK } from '../api/contract/desk/addressees';
import { setMidiBarState } from '../api/endpoints/stationRequests';
import { putSystemCtrlSourceBackup } from '../api/endpoints/system';
import { OrlanMiniControlModel } from '../api/stores/miniControlStore';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { deviceManager } from '../device/core/DeviceManager';
import { BarSendState, LeverDirection } from '../foundation/enums/deskConfig';
import { RegionFlag } from '../foundation/enums/deviceData';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { useEditorStore } from '../layers/layerEditorStore';
import { tbarDirectionAtom } from '../scenes/switching/tbarTravel';

const { up, down } = LeverDirection;
const readPercent = () => useEditorStore.getState().tbarPercent;

/** Gives the T-bar of the page after each report. */
const reportLever = (direction: LeverDirection, percents: number[], sn = '') =>
  percents.map((percent) => {
    emitReport(sn, DeviceReportTag.tBarPositionTag, { index: 0, direction, percent });
    return readPercent();
  });

test('the keys TAKE and CUT switch on any page but the settings, and say why they cannot', async () => {
  const { desk, toasts, fromWorker, readSent } = await startLiveSwitching();
  desk.press('functions', 'TAKE');
  desk.press('functions', 'CUT');
  await expect.poll(readShown).toEqual(PREPARED);
  await untilAtRest();
  expect(toasts).toEqual(['Sending to PGM… Please wait.']);
  desk.press('functions', 'CUT');
  await expect.poll(readShown).toEqual(OPENING);

  currentRouteAtom.set('/device-setting');
  desk.press('functions', 'TAKE');
  await expect.poll(() => JSON.stringify(fromWorker)).toContain('页面屏蔽');
  expect(reportLever(up, [0, 5, 30])).toEqual([0, 0, 0]);
  expect(readSent('POST vexhub/screen/take')).toHaveLength(1);
});

test.for([
  ['FREEZE', 'POST vexhub/screen/freeze'],
  ['BLACK', 'POST vexhub/screen/ftb'],
] as const)('the operator is told when the devices have not done what %s asked for', async ([key, endpoint]) => {
  const { desk, service, toasts } = await startLiveSwitching();
  service.faults.add({ kind: 'verdict', state: 0, endpoint, times: 1 });
  desk.press('functions', key);
  await expect.poll(() => toasts).toEqual([expect.stringContaining('did not confirm')]);
});

test('the key MATCH PGM waits for the last edit, which must not land on a layer of the programme', async () => {
  const { service, desk, readOnAir } = await startLiveSwitching();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 300, times: 1 });
  drag(['Keynote'], 700);
  desk.press('functions', 'MATCH PGM');
  await expect.poll(() => readShown(RegionFlag.PVW)).toEqual(OPENING);
  await untilAtRest();
  expect(readOnAir()).toEqual(OPENING);
  expect(service.state.devices[A]?.layerList.filter(({ window }) => window.x === 700)).toEqual([]);
});

test('the lever takes on its way up and again on its way down', async () => {
  const { desk, readTbar } = await startLiveSwitching();
  reportLever(up, [0]);
  for (const [first, midWay, end, onAir] of [
    [5, 40, 100, PREPARED],
    [95, 60, 0, OPENING],
  ] as const) {
    for (const height of [first, midWay]) desk.moveTbar(height);
    await expect.poll(() => readTbar()).toBe(40);
    desk.moveTbar(end);
    await expect.poll(readShown).toEqual(onAir);
    await untilAtRest();
  }
});

test('a lever that was left mid-way moves nothing until it has been at an end', async () => {
  const { readSent, toasts } = await startLiveSwitching({
    prepare: ({ service }) => service.cause(A, 'moveTbar', { percent: 60 }),
  });
  expect(reportLever(up, [61, 80, 100, 100, 98, 100])).toEqual([0, 0, 0, 0, 0, 0]);
  expect(toasts).toContainEqual(expect.stringContaining('to either end'));
  expect(readSent('POST vexhub/screen/tbar')).toEqual([]);

  expect(reportLever(down, [2, 20])).toEqual([2, 20]);
  // Neither a late report of the way up nor the lever of a small console counts.
  expect([...reportLever(down, [90], 'SIM29711A'), ...reportLever(up, [99])]).toEqual([20, 20]);
  expect(reportLever(down, [22])).toEqual([22]);
});

test('the lever of a small console moves nothing here, though the service has just restarted and does not list it', async () => {
  await startLiveSwitching();
  const sn = 'SIM29711A';
  OrlanMiniControlModel.getState().setMiniBindingConfig(sn, { pcBinding: { sn, uuid: '', bindingStatus: false } });
  deviceManager.removeDevice(sn);
  expect(reportLever(up, [0, 5, 40], sn)).toEqual([0, 0, 0]);
});

test('a lever that has taken up the transition after a lost connection keeps it while the service is read', async () => {
  await startLiveSwitching();
  expect(reportLever(up, [0, 5, 40])).toEqual([0, 5, 40]);
  serviceConnectionAtom.set({ state: 'lost' });
  expect(reportLever(up, [45, 38])).toEqual([40, 38]);
  serviceConnectionAtom.set({ state: 'connected' });
  expect(reportLever(up, [30])).toEqual([30]);
});

test('a place of the lever that was read before the connection was lost says nothing after it', async () => {
  const { service, answer, desk, readTbar } = await startLiveSwitching();
  reportLever(up, [0]);
  desk.moveTbar(5);
  await expect.poll(() => readTbar()).toBe(5);
  const endpoint = 'GET vexhub/video-station/midi/tbar-position';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  answer.mockClear();
  serviceConnectionAtom.set({ state: 'connected' });
  await expect.poll(() => answer.mock.calls.some(([{ name }]) => name === endpoint)).toBe(true);
  serviceConnectionAtom.set({ state: 'lost' });
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(reportLever(up, [60])).toEqual([5]);
});

test('a lever that was moved while its desk was unplugged moves nothing until it has been at an end', async () => {
  const { desk, service, readSent } = await startLiveSwitching();
  reportLever(up, [0]);
  service.happen(({ state }) => {
    Object.assign(getLever(state.desk, TBAR), { direction: up, percent: 60 });
  });
  desk.connect();
  await expect.poll(() => readSent('GET vexhub/video-station/midi/tbar-position')).toHaveLength(2);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(reportLever(up, [61, 100])).toEqual([0, 0]);
  expect(reportLever(down, [2, 20])).toEqual([2, 20]);
});

test('a lever that is calibrated takes nothing, and then begins again at an end', async () => {
  const { desk, service, readSent } = await startLiveSwitching();
  const hold = (isNotSend: BarSendState) => setMidiBarState({ isNotSend }, OWN_DESK);
  reportLever(up, [0]);
  await hold(BarSendState.not);
  for (const height of [50, 100, 60, 0, 30]) desk.moveTbar(height);
  await hold(BarSendState.need);
  for (const height of [40, 100]) desk.moveTbar(height);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([readPercent(), readSent('POST vexhub/screen/tbar')]).toEqual([0, []]);

  desk.moveTbar(70);
  await expect.poll(readPercent).toBe(30);
  desk.moveTbar(0);
  await expect.poll(readShown).toEqual(PREPARED);
  expect(service.state.desk.barSendState).toBe(BarSendState.need);
});

test('a preset key loads into the preview, and the TAKE right after it brings its look, never the old one', async () => {
  const { desk, expectTruePage, readOnAir, toasts } = await startLivePresets();
  desk.connect();
  await expect.poll(() => desk.readLitKeys('presets')).toHaveProperty('Opening');
  desk.press('presets', 'Film');
  desk.press('functions', 'TAKE');
  await expect.poll(readShown).not.toEqual(OPENING);
  await expectTruePage();
  expect([readOnAir(), readShown(), toasts]).toEqual([['Film', 'Film'], ['Film', 'Film'], []]);
});

test('BACKUP and a source key put the other source of its pair on air, each press in turn, or say why not', async () => {
  const { service, desk, toasts } = await startLiveSwitching();
  const pair = { primarySourceId: 1, primarySourceType: 2, backupSourceId: 2, backupSourceType: 2 } as const;
  const backup = [{ ...pair, id: 1, switchMode: 0, usingSourceId: 0, usingSourceType: 0, primaryFirst: 1 } as const];
  await putSystemCtrlSourceBackup({ sourceBackup: { enable: 1, backup } }, { sn: A });
  desk.connect();
  const readNotes = () => desk.read().keys.sources.find(({ label }) => label === 'Camera 1')?.notes;
  const press = () => {
    desk.press('functions', 'BACKUP');
    desk.press('sources', 'Camera 1');
  };
  const readUsed = () => service.state.devices[A]?.sourceBackup.backup[0]?.usingSourceId;
  await expect.poll(readNotes).toEqual([]);
  press();
  await expect.poll(readNotes).toEqual(['backup']);
  expect(readUsed()).toBe(2);
  for (let count = 0; count < 3; count++) press();
  await expect.poll(readNotes).toEqual([]);
  await expect.poll(readUsed).toBe(1);

  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT system/ctrl/source-backup', sn: A, times: 1 });
  press();
  await expect.poll(() => toasts.splice(0)).toEqual([expect.stringContaining('Camera 1')]);
  // This refusal has the same words as in the list of the backups.
  service.faults.add({ kind: 'refusal', code: 8297, endpoint: 'PUT system/ctrl/source-backup', sn: A, times: 1 });
  press();
  await expect.poll(() => toasts).toEqual([expect.stringMatching(/Camera 1.*Cut & Fill/)]);
  // The key shows what the device has also when that reports nothing.
  service.faults.add({ kind: 'dropReports', endpoint: 'PUT system/ctrl/source-backup', times: 1 });
  press();
  await expect.poll(readUsed).toBe(2);
  await expect.poll(readNotes).toEqual(['backup']);
});

test.each([
  ['at the top', up, 100, down],
  ['at the top, from where it goes on', down, 0, down],
  ['at the lower end', down, 100, up],
])('the T-bar of the page starts where the lever rests: %s', async (_, direction, percent, next) => {
  tbarDirectionAtom.set(next === up ? down : up);
  await startLiveSwitching({
    prepare: ({ service }) =>
      service.happen(({ state }) => {
        Object.assign(getLever(state.desk, TBAR), { direction, percent });
      }),
  });
  await expect.poll(() => tbarDirectionAtom.get()).toBe(next);
});
