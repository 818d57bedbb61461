import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { writeUpgradePackage } from '../../../../simulator/model/nodes/upgradePackage';
import { makeFolder } from '../../../../tests/support/isolatedRun';
import { emitReport, startLiveReports } from '../../../../tests/support/liveReports';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { getSubcardProgressKey, useDeviceMaintainStore } from '../../api/stores/deviceMaintain';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { DeviceLogExportProgress } from '../../api/stores/taskProgress';
import { ConfigManage, SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { FileListOperation } from '../../foundation/enums/consoleSettings';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import {
  DeviceOperateResult,
  DeviceOperateType,
  LogExportStatus,
  WholeLogExportStatus,
} from '../../foundation/enums/tasks';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { useAlertStore } from '../../foundation/stores/alerts';
import { fileListState, picturePollingState, ptzSignalListState } from '../../foundation/stores/consoleAtoms';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { SmartFile } from '../../foundation/types/consoleSettings';
import type { DeviceRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import { keyFrameStatusAtom } from '../core/modelStores';
import { enterDevice } from '../project/deviceActions';
import { closeProject } from '../project/projectActions';
import { EXPORT_SILENCE_MS } from './followLogExports';
import { UPGRADE_SILENCE_MS } from './followUpgrades';
import { startDeviceReports } from './startDeviceReports';

const [A, B] = ['SIM30006A', 'SIM30006B'];
const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;

const readProgress = (sn: string) => useDeviceMaintainStore.getState().upgradeProgress[sn];

beforeEach(() => {
  useDeviceMaintainStore.setState({ upgradeProgress: {} });
  useAlertStore.setState({ alertList: [] });
});

test('thermal alarms of the device on display stay until the operator closes them', async () => {
  await startLiveReports();
  await enterDevice(A);
  const readShown = () => useAlertStore.getState().alertList.filter(({ isShow }) => isShow);
  const both = { fanDiagAlarmList: [{ alarm: 0 }, { alarm: 1 }], dustEnvDiagAlarm: 2 };
  emitReport(B, Tag.thermalAlarmTag, both);
  emitReport(A, Tag.thermalAlarmTag, { fanDiagAlarmList: [{ alarm: 0 }] });
  expect(readShown()).toEqual([]);

  for (const body of [both, both, {}]) emitReport(A, Tag.thermalAlarmTag, body);
  expect(readShown().map(({ id }) => id)).toEqual([`${A}-dustEnvAlarmAlert`, `${A}-fanAlarmAlert`]);
  readShown()[0]?.data.onClose?.();
  emitReport(A, Tag.thermalAlarmTag, both);
  expect(readShown()).toMatchObject([{ data: { message: expect.stringContaining('Fan speed') } }]);
  // The alarm that was closed has ended, and comes again.
  for (const body of [{}, both]) emitReport(A, Tag.thermalAlarmTag, body);
  expect(readShown()).toHaveLength(2);
  // The next one ends while the operator is at another device.
  readShown()[0]?.data.onClose?.();
  await enterDevice(B);
  emitReport(A, Tag.thermalAlarmTag, {});
  await enterDevice(A);
  emitReport(A, Tag.thermalAlarmTag, both);
  expect(readShown()).toHaveLength(2);
});

test('long work shows its progress, also on a device outside the project', async () => {
  await startLiveReports();
  emitReport('SIM25116B', Tag.upgradeProgressTag, { list: [{ result: UPGRADING, rate: 40 }] });
  emitReport(A, Tag.logExportProgressTag, { nodeId: 0, progress: 0, status: LogExportStatus.COMPRESS_FAIL });
  emitReport(B, Tag.factoryResetProgressTag, { status: 1 });
  emitReport(A, Tag.layerModeSwitchTag, { rate: 30 });
  expect(useDeviceMaintainStore.getState().upgradeProgress).toEqual({
    SIM25116B: { operateType: DeviceOperateType.UPGRADE, result: UPGRADING, rate: 40 },
    [A]: { operateType: DeviceOperateType.LOGEXPORT, result: ERROR, rate: 1 },
    [B]: { operateType: DeviceOperateType.RESTORE, result: SUCCESS, rate: 100 },
  });
  expect(deviceManager.getDeviceStoreByKey(A, Key.layerModeProgress)).toEqual({ rate: 30 });
});

test('a change of the layer specification shows its progress, though only a reading has told that it has begun', async () => {
  await startLiveReports();
  const seq = tagSequence.next();
  deviceManager.beginReading(A, [Key.baseInfo])({
    baseInfo: { ...(readDeviceBaseInfo(A) as DeviceRecord), status: DeviceBusinessState.layerModeSwitch },
  });
  const readRate = () => deviceManager.getDeviceStoreByKey(A, Key.layerModeProgress)?.rate;
  expect(readRate()).toBe(0);
  emitReport(A, Tag.layerModeSwitchTag, { rate: 30 }, SOURCE_ID, seq);
  expect(readRate()).toBe(30);
});

test('a device that leaves out all zeros still warns of its fans, and ends work that failed at its start', async () => {
  const { service } = await startLiveReports();
  await enterDevice(A);
  service.cause(A, 'report', { tag: Tag.thermalAlarmTag, body: { fanDiagAlarmList: [{}, { alarm: 1 }] } });
  await expect.poll(() => useAlertStore.getState().alertList.map(({ id }) => id)).toEqual([`${A}-fanAlarmAlert`]);

  emitReport(A, Tag.logExportProgressTag, { nodeId: 0, progress: 1, status: LogExportStatus.exporting });
  service.cause(A, 'report', { tag: Tag.logExportProgressTag, body: { status: LogExportStatus.COMPRESS_FAIL } });
  await expect.poll(() => readProgress(A)).toMatchObject({ result: ERROR });
});

test('an upgrade that began before the page shows as running, and never as a success that nobody told', async () => {
  const { service } = await startLiveReports({
    waits: false,
    prepare: (simulator) => simulator.service.cause(A, 'condition', { status: DeviceBusinessState.underUpgrade }),
  });
  await expect.poll(() => readProgress(A)).toMatchObject({ result: UPGRADING, rate: 0 });
  for (const progress of [35, 5]) {
    emitReport(A, Tag.blockStateInfoTag, { deviceStatus: DeviceBusinessState.underUpgrade, progress, status: 2 });
  }
  expect(readProgress(A)).toMatchObject({ result: UPGRADING, rate: 35 });
  emitReport(A, Tag.upgradeProgressTag, { list: [{ slotId: 1, result: UPGRADING, rate: 40 }] });

  service.cause(A, 'condition', { status: DeviceBusinessState.businessFree });
  await expect.poll(() => readProgress(A)).toBeUndefined();
  expect(readProgress(getSubcardProgressKey(A, 1))).toBeUndefined();
});

test('a device whose upgrade has gone silent is asked for its outcome', async () => {
  const { service } = await startLiveReports();
  service.faults.add({ kind: 'disorder', seed: 1, maxDelayMs: 0, twicePercent: 0, lostPercent: 100 });
  const packPath = join(makeFolder({ 'x.img': writeUpgradePackage({ version: 'V9', modelId: 30006 }) }), 'x.img');
  const fields = { deviceConfigList: JSON.stringify([{ sn: A }]), packPath };
  const name = 'POST vexhub/device/upgrade';
  service.carryOut({ name, query: new URLSearchParams(), headers: {}, form: { fields, files: [] } });
  service.cause(A, 'upgradeStall', { isStalled: false });

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  emitReport(A, Tag.upgradeProgressTag, { list: [{ result: UPGRADING, rate: 40 }] });
  vi.advanceTimersByTime(UPGRADE_SILENCE_MS);
  vi.useRealTimers();
  await expect.poll(() => readProgress(A)).toMatchObject({ result: ERROR });
});

test('the log export of a device that goes offline has failed, and so has the whole export', async () => {
  const { service } = await startLiveReports();
  DeviceLogExportProgress.getInstance().begin([A]);
  for (const sn of [A, B]) {
    emitReport(sn, Tag.logExportProgressTag, { nodeId: 0, progress: 40, status: LogExportStatus.exporting });
  }
  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => readProgress(A)).toMatchObject({ result: ERROR, rate: 40 });
  expect(readProgress(B)).toMatchObject({ result: UPGRADING });
  expect(useDeviceDataStore.getState().deviceLogExportTotalProgressData?.status).toBe(WholeLogExportStatus.failed);
});

test('a log export whose end was never reported has failed once its device has long been free', async () => {
  const { service } = await startLiveReports();
  const readStatus = () => deviceManager.getDeviceStoreByKey(A, Key.baseInfo)?.status;
  DeviceLogExportProgress.getInstance().begin([A]);
  service.cause(A, 'condition', { status: DeviceBusinessState.isInTheCompressedLog });
  await expect.poll(readStatus).toBe(DeviceBusinessState.isInTheCompressedLog);
  emitReport(A, Tag.logExportProgressTag, { nodeId: 0, progress: 40, status: LogExportStatus.exporting });

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const free = { status: DeviceBusinessState.businessFree };
  deviceManager.changeDeviceSection(A, Key.baseInfo, (device) => device && { ...device, ...free });
  emitReport(A, Tag.logExportProgressTag, { nodeId: 0, progress: 60, status: LogExportStatus.exporting });
  vi.advanceTimersByTime(EXPORT_SILENCE_MS);
  expect(readProgress(A)).toMatchObject({ result: UPGRADING, rate: 60 });
  vi.advanceTimersByTime(EXPORT_SILENCE_MS);
  expect(readProgress(A)).toMatchObject({ result: ERROR, rate: 60 });
  expect(useDeviceDataStore.getState().deviceLogExportTotalProgressData?.status).toBe(WholeLogExportStatus.failed);
});

test('a project import is taken up for the device on display, and followed to its end', async () => {
  await startLiveReports();
  await enterDevice(A);
  for (const sn of [A, B]) emitReport(sn, Tag.projectImportProgressTag, { percent: 10, state: 1, type: 1 });
  await enterDevice(B);
  emitReport(A, Tag.projectImportProgressTag, { percent: 100, state: 2, type: 1 });
  expect(useDeviceDataStore.getState().deviceProjectImportProgressInfo).toEqual([
    { sn: A, percent: 100, state: 2, type: 1 },
  ]);
});

test('the end of an import on the device on display stops the wiring of a port', async () => {
  await startLiveReports();
  await enterDevice(A);
  const row = { sn: A, netportID: 1 };
  useLedScreenStore.getState().setSelectNetworkRow(row);
  const readAfter = (sn: string, state: number) => {
    emitReport(sn, Tag.projectImportProgressTag, { percent: 10, state, type: 1 });
    return useLedScreenStore.getState().selectNetworkRow;
  };
  expect([readAfter(A, 1), readAfter(B, 2), readAfter(A, 3)]).toEqual([row, row, undefined]);
});

test('only 1 switches the key frames of presets on, and the next project begins without a status', async () => {
  await startLiveReports();
  const states = [1, 2].map((enable) => {
    emitReport(A, Tag.presetKeyFrameStatusTag, { enable });
    return keyFrameStatusAtom.get();
  });
  expect(states).toEqual([true, false]);
  closeProject();
  expect(keyFrameStatusAtom.get()).toBeUndefined();
});

test('cameras and the slide show follow the service', () => {
  onTestFinished(startDeviceReports());
  emitReport(
    '',
    Tag.signalAddTag,
    [1, 2, 3].map((signalId) => ({ signalId, name: 'old', status: 0 })),
  );
  emitReport('', Tag.signalAddTag, [{ signalId: 1, name: 'again' }]);
  emitReport('', Tag.signalStatusTag, [{ signalId: 1, status: 1 }]);
  emitReport('', Tag.signalUpdateTag, { signalId: 2, name: 'new' });
  emitReport('', Tag.signalDeleteTag, [3]);
  expect(ptzSignalListState.get()).toEqual([
    { signalId: 1, name: 'old', status: 1 },
    { signalId: 2, name: 'new' },
  ]);

  const polling = { startId: 4, pollingSetting: { switchEffect: 1, switchSpeed: 5 }, pictureList: [{ id: 4 }] };
  emitReport('', Tag.picturePollingTag, polling);
  emitReport('', Tag.picturePollingSettingTag, { pollingSetting: { switchSpeed: 9 } });
  expect(picturePollingState.get()).toEqual({ ...polling, pollingSetting: { switchEffect: 1, switchSpeed: 9 } });
});

test('the documents of the console follow the service, and a finished import is shown for a moment', async () => {
  onTestFinished(startDeviceReports());
  const change = (operationType: FileListOperation, file: Partial<SmartFile>) =>
    emitReport('', Tag.fileListChangeTag, { operationType, ...file });
  const read = () => fileListState.get();
  fileListState.set({ ...read(), waitingFiles: ['b.pdf'] });

  change(FileListOperation.add, { id: 1, name: 'a.pdf' });
  change(FileListOperation.add, { id: 1, name: 'again' });
  change(FileListOperation.add, { id: 2, name: 'b.pdf' });
  expect(read()).toMatchObject({ uploadPercent: 100, waitingFiles: [] });
  await expect.poll(() => read().uploadPercent).toBe(0);

  change(FileListOperation.update, { id: 1, name: 'c.pdf', openStatus: 1 });
  change(FileListOperation.delete, { id: 2 });
  change(FileListOperation.delete, { id: 9 });
  expect(read().fileList).toEqual([{ id: 1, name: 'c.pdf', openStatus: 1 }]);
});

test('a small console is bound to this computer only by its id, and keeps its switcher', () => {
  onTestFinished(startDeviceReports());
  ConfigManage.getInstance().setPCUUID('here');
  const readBindings = () => OrlanMiniControlModel.getState().miniBindingConfigMap;
  const switcherBinding = { videoStationSn: 'M', deviceSn: A };
  emitReport('M', Tag.miniSwitcherBindingTag, switcherBinding);
  for (const body of [{ sn: 'M', uuid: 'here' }, { sn: 'M' }, { uuid: '' }])
    emitReport('M', Tag.miniBindingReportTag, body);
  expect(readBindings()).toEqual({ M: { switcherBinding, pcBinding: { sn: 'M', uuid: 'here', bindingStatus: true } } });
  emitReport('M', Tag.miniBindingReportTag, { sn: 'M', uuid: '' });
  expect(readBindings().M?.pcBinding).toEqual({ sn: 'M', uuid: '', bindingStatus: false });
});
