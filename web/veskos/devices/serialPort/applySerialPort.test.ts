import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { deviceManager } from '../../device/core/DeviceManager';
import { noteMissedReports } from '../../device/reread/missedReports';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { applySerialPort } from './SerialPortForm';

const A = 'SIM30006A';

test('a new speed of the serial port leaves the wait that another console has set without a report', async () => {
  const { other, readSent, service } = await startLiveConsole();
  const settings = deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.comInData) ?? expect.unreachable();
  service.faults.takeReportDelaysMs = () => [];
  other('PUT device/serial-com', { sn: A, body: { ...settings, waitTime: 77 } });
  service.faults.takeReportDelaysMs = () => [0];
  noteMissedReports(A, [DeviceStoreKey.comInData]);
  expect(await applySerialPort(A, { ...settings, baudRate: 1200 })).toBe(true);
  expect(readSent('PUT device/serial-com')).toMatchObject([{ baudRate: 1200, waitTime: 77 }]);
});
