import { expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { closeProject, removeDevicesFromProject } from '../../device/project/projectActions';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import {
  addReport,
  closeReport,
  exitFormat,
  locatePorts,
  readFormat,
  refreshCabinetStatus,
  restartCabinets,
  startFormat,
  useBoxMaintain,
} from './boxMaintainPresenter';
import { type CabinetMaintenanceRow, FormatReadState } from './cabinetRows';

test('a failure stays in the report until it has been read, also when another operation succeeds', () => {
  const readReport = () => useBoxMaintain.getState().report;
  addReport({ successNum: 1, failNum: 2, reasons: ['Stage: refused'] });
  addReport({ successNum: 4, failNum: 0, reasons: [] });
  expect(readReport()).toEqual({ successNum: 5, failNum: 2, reasons: ['Stage: refused'] });
  closeReport();
  addReport({ successNum: 1, failNum: 0, reasons: [] });
  expect(readReport()).toEqual({ successNum: 1, failNum: 0, reasons: [] });
});

test('cabinets whose restart was not answered count neither as restarted nor as failed', async () => {
  const { service, device } = await startLiveConsole();
  const sn = 'SIM25116A';
  const [{ cabinetID } = expect.unreachable()] = device(sn).cabinetList;
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT cabinet/restart', times: 1 });
  const outcome = await restartCabinets([{ cabinetId: 'a', cabinetID, sn, deviceName: 'Wall' }]);
  expect(outcome).toEqual({ successNum: 0, failNum: 0, reasons: [expect.stringContaining('Wall: ')] });
  expect(useBoxMaintain.getState().statuses).toEqual({ a: UpgradeState.unknown });
});

test('a device whose cabinets were not asked again is named', async () => {
  const { service, toasts } = await startLiveConsole();
  const sn = 'SIM25116A';
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT cabinet/refresh', times: 1 });
  refreshCabinetStatus(new Map([[sn, [100]]]));
  await expect.poll(() => toasts).toEqual([expect.stringContaining(`${readDeviceBaseInfo(sn)?.deviceName}: `)]);
  expect(useBoxMaintain.getState().refreshingSns).toEqual(new Set());
});

test.each([
  ['project is closed', closeProject],
  ['device is taken out of the project', () => removeDevicesFromProject(['SIM25116A'])],
])('cabinets blink no longer once their %s', async (_, end) => {
  const { readSent } = await startLiveConsole();
  await locatePorts([{ sn: 'SIM25116A', netportID: 1 }], true);
  await end();
  await expect.poll(() => readSent('POST cabinet/locate')).toMatchObject([[{ enable: true }], [{ enable: false }]]);
});

test('the format painter is put away once the project of its source is closed, and not for another device', async () => {
  const { device } = await startLiveConsole();
  onTestFinished(exitFormat);
  const sn = 'SIM25116A';
  const [{ cabinetID } = expect.unreachable()] = device(sn).cabinetList;
  startFormat();
  await readFormat({ sn, cabinetID, cabinetId: `${sn}_${cabinetID}` } as CabinetMaintenanceRow);
  const readPainter = () => useBoxMaintain.getState().painter;
  await removeDevicesFromProject(['SIM30006A']);
  expect(readPainter()).toMatchObject({ isOn: true, reading: FormatReadState.formatReadingFinish });
  closeProject();
  expect(readPainter()).toMatchObject({ isOn: false, reading: FormatReadState.unknown });
});
