import { expect, onTestFinished, test, vi } from 'vitest';
import { emitReport } from '../../../../tests/support/liveReports';
import { findRow, findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShare } from '../../../../tests/support/readShare';
import { A } from '../../../../tests/support/showBench';
import { noteMissedReports } from '../../device/reread/missedReports';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useScreenStore } from '../stores/screenStore';
import { runScreenMosaicTask } from './runScreenMosaicTask';

vi.mock('../../foundation/logging/logger');

const [MAIN, LEFT] = ['SIM30006A-1', 'SIM30006A-2'];
const endpoint = 'PUT vexhub/screen/mosaic';

const outputsOf = (guid: string) => findScreen(guid)?.mosaic.outputs ?? [];
const topOf = (guid: string) => findScreen(guid)?.mosaic.window.y;
const moveDown = (guid: string, y: number) =>
  runScreenMosaicTask({ guid, outputList: outputsOf(guid).map((one) => ({ ...one, pos: { ...one.pos, y } })) });

test('edits of one screen reach the devices in turn and never jump back, and other screens do not wait', async () => {
  const { service, other } = await startLiveScreens();
  const gate = new Promise<() => void>((held) => {
    const answer = service.answer.bind(service);
    service.answer = async (command) => {
      if (command.name === endpoint) {
        service.answer = answer;
        await new Promise<void>((release) => held(release));
      }
      return answer(command);
    };
  });
  const first = moveDown(MAIN, 10);
  const release = await gate;
  const second = moveDown(MAIN, 20);
  const shown = new Set([topOf(MAIN)]);
  onTestFinished(useScreenStore.subscribe(() => shown.add(topOf(MAIN))));
  expect([await moveDown(LEFT, 5), findRow(MAIN)?.state, findRow(LEFT)?.state]).toEqual([true, 1, 0]);

  release();
  expect(await Promise.all([first, second])).toEqual([true, true]);
  expect([[...shown], findRow(MAIN)?.state]).toEqual([[20], 0]);
  expect(other('GET screen/detail', { sn: 'SIM30006B' }).list[0]?.mosaic.window.y).toBe(20);
});

test('a refused edit is taken back and told, and keeps what was reported meanwhile', async () => {
  const { service, other, toasts } = await startLiveScreens();
  service.faults.add({ kind: 'refusal', code: 8210, endpoint, times: 1 });
  const refused = moveDown(MAIN, 10);
  other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [MAIN] } });
  expect(topOf(MAIN)).toBe(10);
  expect([await refused, topOf(MAIN), findRow(MAIN)?.state, toasts.length]).toEqual([false, 0, 0, 1]);
  await expect.poll(() => readShare(findScreen(MAIN))?.freeze).toBe(1);
});

test('an edit that was made on top of a refused one goes with it', async () => {
  const { service, other, toasts } = await startLiveScreens();
  service.faults.add({ kind: 'refusal', code: 8210, endpoint, times: 1 });
  const removal = runScreenMosaicTask({ guid: MAIN, outputList: outputsOf(MAIN).slice(1) });
  expect(await Promise.all([removal, moveDown(MAIN, 10)])).toEqual([false, false]);
  expect([outputsOf(MAIN).length, topOf(MAIN), toasts.length]).toEqual([2, 0, 1]);
  expect(other('GET screen/detail', { sn: 'SIM30006A' }).list[0]?.mosaic.outputs).toHaveLength(1);
  expect(await moveDown(MAIN, 10)).toBe(true);
});

test('a device whose last output is removed is told so, and the outcome shows even if its reports are lost', async () => {
  const { service } = await startLiveScreens();
  service.faults.add({ kind: 'dropReports', endpoint });
  expect(await runScreenMosaicTask({ guid: MAIN, outputList: outputsOf(MAIN).slice(1) })).toBe(true);
  expect(findScreen(MAIN)).toMatchObject({ sn: 'SIM30006B', mosaic: { window: { x: 1920, width: 1920 } } });
});

test('the reports of an earlier edit that come again do not undo a later one', async () => {
  const { simulator, other } = await startLiveScreens({ rereads: true });
  const broadcast = vi.spyOn(simulator.sockets, 'broadcast');
  await moveDown(LEFT, 10);
  const earlier = broadcast.mock.calls.map(([report]) => report);
  expect(earlier.length).toBeGreaterThan(1);
  await moveDown(LEFT, 20);

  for (const report of earlier) simulator.sockets.broadcast(report);
  // Reports keep their order. So once this one is in, the earlier ones are too.
  other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [LEFT] } });
  await expect.poll(() => [readShare(findScreen(LEFT))?.freeze, topOf(LEFT)]).toEqual([1, 20]);
});

test('an edit that waits behind a refused one does not bring that to the devices after all', async () => {
  const { service, readSent, toasts } = await startLiveScreens();
  service.faults.add({ kind: 'refusal', code: 8210, endpoint, times: 1 });
  const refused = moveDown(MAIN, 10);
  const waiting = runScreenMosaicTask({ guid: MAIN, outputList: outputsOf(MAIN).slice(1) });
  expect(await Promise.all([refused, waiting])).toEqual([false, false]);
  expect([readSent(endpoint).length, topOf(MAIN), outputsOf(MAIN).length, toasts.length]).toEqual([1, 0, 2, 1]);
  expect(await moveDown(MAIN, 20)).toBe(true);
});

test('an edit that was made on the outputs of a late report is not sent', async () => {
  const { other, readSent, toasts } = await startLiveScreens({ rereads: true });
  const late = other('GET screen/detail', { sn: A }).list;
  await moveDown(LEFT, 10);
  // Once this report is in, those of the edit are too.
  other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [LEFT] } });
  await expect.poll(() => readShare(findScreen(LEFT))?.freeze).toBe(1);
  emitReport(A, DeviceReportTag.screenListTag, late);
  const outputList = outputsOf(LEFT).map((one) => ({ ...one, pos: { ...one.pos, x: one.pos.x + 2 } }));
  expect(await runScreenMosaicTask({ guid: LEFT, outputList })).toBe(false);
  expect([readSent(endpoint).length, topOf(LEFT)]).toEqual([1, 10]);
  expect(toasts).toEqual(['The screen has been changed in the meantime, so your change was not made.']);
});

test('an edit is not sent on outputs that another console may have changed unseen', async () => {
  const { service, readSent, toasts } = await startLiveScreens();
  noteMissedReports(A, [DeviceStoreKey.screenList]);
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET screen/detail' });
  expect(await moveDown(LEFT, 10)).toBe(false);
  expect([readSent(endpoint), topOf(LEFT)]).toEqual([[], 0]);
  expect(toasts).toEqual([expect.stringContaining('the last change was not sent')]);

  service.faults.clear();
  expect(await moveDown(LEFT, 10)).toBe(true);
});
