/*
 * Pushes hand-made reports through the exported handlers and reads what the trackers behind them
 * leave in the stores. Before each test the maintain store goes back to its initial state, but the
 * trackers are single instances that live through the whole file, so export ids go on counting and
 * a test should compare with the id that `begin` gave it. Progress is keyed by serial number for a
 * device, and by serial number and slot for a card.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import {
  DeviceOperateResult,
  DeviceOperateType,
  LogExportStatus,
  WholeLogExportStatus,
} from '../../foundation/enums/tasks';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import type { DeviceRecord } from '../../foundation/types/device';
import { useDeviceDataStore } from './deviceData';
import { localLogExportSnListAtom, useDeviceMaintainStore as store } from './deviceMaintain';
import {
  DeviceInspection,
  DeviceLogExportProgress,
  deviceBaseInfoNameHandlers,
  hasBlockingDeviceStatus,
  onDeviceUpgradeProgressPush,
  onFactoryResetProgressPush,
  onLogExportProgressPush,
} from './taskProgress';

const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;
/**
 * The tables lean on both enums sharing numbers. At 100 per cent the tracker stores SUCCESS while
 * a row expects `finished`, and a stored `exporting` has to count as UPGRADING for a running
 * export to be recognised.
 */
const { NOT_LOGEXPORT, exporting, finished, COMPRESS_FAIL } = LogExportStatus;

const from = <Data>(sn: string, protocolData: Data) => ({ protocolHeader: { sn }, protocolData });
const shown = () => store.getState().upgradeProgress;

beforeEach(() => store.setState(store.getInitialState()));
afterEach(() => void vi.useRealTimers());

// The last column says whether the device is still in the list of running exports. A status of
// NOT_LOGEXPORT at 0 draws nothing, and a rate of 0 is raised to 1 once there is something to
// draw. COMPRESS_FAIL ends the export at 30, although it never reaches 100.
test.for([
  [NOT_LOGEXPORT, 0, undefined, true],
  [NOT_LOGEXPORT, 5, { rate: 5, result: NOT_LOGEXPORT }, true],
  [exporting, 0, { rate: 1, result: exporting }, true],
  [finished, 100, { rate: 100, result: finished }, false],
  [exporting, 100, { rate: 100, result: SUCCESS }, false],
  [COMPRESS_FAIL, 30, { rate: 30, result: ERROR }, false],
] as const)('log export status %i at %i per cent', ([status, progress, entry, isRunning]) => {
  localLogExportSnListAtom.set([{ sn: 'A' }]);
  const report = from('A', { nodeId: 1, progress, status });
  onLogExportProgressPush(report);
  // The same report twice must change nothing more: by then an ended device has left the list, so
  // its end is not told again.
  onLogExportProgressPush(report);
  expect(shown().A).toEqual(entry && { ...entry, operateType: DeviceOperateType.LOGEXPORT });
  expect(localLogExportSnListAtom.get().length > 0).toBe(isRunning);
});

// A's failure is only noted at first, because B still belongs to the same export. C ends the
// second export by itself, which tells `finished`. B then ends the first, and although B did well,
// A's noted failure makes the whole `failed`.
test('two log exports that run side by side are each told by their own end', () => {
  const exporting = DeviceLogExportProgress.getInstance();
  const readEnd = () => useDeviceDataStore.getState().deviceLogExportTotalProgressData?.status;
  const end = (sn: string, status: LogExportStatus) =>
    onLogExportProgressPush(from(sn, { nodeId: 1, progress: 100, status }));
  exporting.begin(['A', 'B']);
  exporting.begin(['C']);
  end('A', COMPRESS_FAIL);
  end('C', finished);
  expect(readEnd()).toBe(WholeLogExportStatus.finished);
  end('B', finished);
  expect(readEnd()).toBe(WholeLogExportStatus.failed);
});

test('a refusal that comes late does not end the next export of a device', () => {
  const exporting = DeviceLogExportProgress.getInstance();
  const first = exporting.begin(['A', 'B']);
  onLogExportProgressPush(from('A', { nodeId: 1, progress: 100, status: finished }));
  // A now stands in the list under the new id, so refusing the first id finds only B. A's bar
  // keeps its finished result, since `begin` writes no progress.
  exporting.begin(['A']);
  exporting.refuse(first);
  expect(localLogExportSnListAtom.get().map(({ sn }) => sn)).toEqual(['A']);
  expect([shown().A?.result, shown().B?.result]).toEqual([finished, ERROR]);
});

test('a log export goes on without an answer where a device has begun it', () => {
  const exports = DeviceLogExportProgress.getInstance();
  const exportId = exports.begin(['A', 'B']);
  onLogExportProgressPush(from('A', { nodeId: 1, progress: 40, status: exporting }));
  // With the last argument true, a device whose bar shows a running export is spared. A has
  // reported 40 per cent and stays, while B has reported nothing and fails.
  exports.refuse(exportId, 'no answer', true);
  expect(localLogExportSnListAtom.get()).toEqual([{ sn: 'A', exportId }]);
  expect([shown().A?.result, shown().B?.result]).toEqual([UPGRADING, ERROR]);
});

// The closing report has no slot, so it speaks for device A itself. Card 0 was running and takes
// over that end, with 37 turned into 100 on success. Card 1 had already failed and keeps its 5. A2
// guards the key prefix: a match on the bare serial number would end its card too.
test.for([
  [SUCCESS, 100],
  [ERROR, 37],
] as const)('an upgrade that ends with result %i ends its running cards, and no others', ([result, rate]) => {
  const cards = [
    { slotId: 0, result: UPGRADING, rate: 10 },
    { slotId: 1, result: ERROR, rate: 5 },
  ];
  for (const sn of ['A', 'A2']) onDeviceUpgradeProgressPush(from(sn, { list: cards }));
  onDeviceUpgradeProgressPush(from('A', { list: [{ result, rate: 37 }] }));
  expect(shown()).toMatchObject({
    A: { result, rate },
    'A=0': { result, rate },
    'A=1': { result: ERROR, rate: 5 },
    'A2=0': { result: UPGRADING, rate: 10 },
  });
});

test('the bar of an upgrade goes back only for a new start', () => {
  // 30 after 40 is passed over as outdated, 0 is taken as a new start, and 10 then counts up from
  // there.
  const rates = [40, 30, 50, 0, 10].map((rate) => {
    onDeviceUpgradeProgressPush(from('A', { list: [{ result: UPGRADING, rate }] }));
    return shown().A?.rate;
  });
  expect(rates).toEqual([40, 40, 50, 0, 10]);
});

test('a factory reset is done only when the device says so, and has failed after four silent minutes', () => {
  vi.useFakeTimers();
  onFactoryResetProgressPush(from('A', {}));
  expect(shown()).toEqual({});

  // A reports twice to show that one timer per device is kept. A second one would escape being
  // stopped, and would later write an error over A's success.
  for (const sn of ['A', 'A', 'B']) onFactoryResetProgressPush(from(sn, { status: 0 }));
  vi.advanceTimersByTime(6000);
  expect(shown().A).toEqual({ operateType: DeviceOperateType.RESTORE, result: UPGRADING, rate: 6 });
  onFactoryResetProgressPush(from('A', { status: 1 }));
  // Together with the first 6 seconds this makes 240, the limit at which B fails. Its estimate had
  // stopped at 99.
  vi.advanceTimersByTime(234_000);
  expect(shown()).toMatchObject({ A: { result: SUCCESS, rate: 100 }, B: { result: ERROR, rate: 99 } });
  expect(vi.getTimerCount()).toBe(0);
});

test('a reported name goes into the base information of a device that has one', () => {
  const manager = new DeviceManagerBase();
  GlobalInstances.getInstance().setDeviceManager(manager);
  for (const sn of ['A', 'B']) manager.registerDevice(sn);
  manager.updateDeviceStoreByKey('A', DeviceStoreKey.baseInfo, { sn: 'A', deviceName: 'Old' } as DeviceRecord);
  // B is registered but has no base information, and a name alone must not create any.
  for (const sn of ['A', 'B'])
    deviceBaseInfoNameHandlers[DeviceReportTag.renameDeviceTag](from(sn, { deviceName: 'New' }));
  expect(['A', 'B'].map((sn) => manager.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo))).toEqual([
    { sn: 'A', deviceName: 'New', general: { name: 'New' } },
    undefined,
  ]);
});

test('only the inspection of a named device is forgotten', () => {
  store.setState({ inspectSn: 'A', inspectProgress: 40 });
  const progressWithout = (sn: string) => {
    DeviceInspection.getInstance().removeInspection([sn]);
    return store.getState().inspectProgress;
  };
  // B has to go first, because removing A resets the progress to 0.
  expect(['B', 'A'].map(progressWithout)).toEqual([40, 0]);
});

// Without the check even a blocking state passes. With it, an empty list blocks, and so does a
// single state outside the two allowed ones.
test.for([
  [false, [2], false],
  [true, [], true],
  [true, [1, 15], false],
  [true, [1, 2], true],
] as const)('with the check %s the states %j block: %s', ([isChecked, states, blocks]) => {
  expect(hasBlockingDeviceStatus(isChecked, states)).toBe(blocks);
});
