import { expect, test, vi } from 'vitest';
import { emitReport, startLiveReports } from '../../../../tests/support/liveReports';
import { A } from '../../../../tests/support/showBench';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { deviceManager } from '../core/DeviceManager';
import { holdRereadsUntil } from '../reread/drawnAhead';
import { readAgain } from './readReport';

vi.mock('../../foundation/logging/logger');

test('a device is read again once, when all that is under way there has been answered', async () => {
  await startLiveReports();
  const reload = vi.spyOn(deviceManager, 'reloadSections');
  const ends: (() => void)[] = [];
  const work = () => holdRereadsUntil([A], new Promise<void>((resolve) => ends.push(resolve)));
  work();
  for (const _ of [1, 2, 3]) readAgain(A, Key.layerList);
  await new Promise((resolve) => setTimeout(resolve, 50));
  work();
  ends[0]?.();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(reload.mock.calls).toEqual([]);
  ends[1]?.();
  await expect.poll(() => reload.mock.calls).toEqual([[A, [Key.layerList], 'background']]);
});

test('a signal that comes and goes casts no doubt on what the device says of itself', async () => {
  const { service } = await startLiveReports();
  const record = readDeviceBaseInfo(A);
  service.cause(A, 'signal', { interfaceId: 1, signal: 'none' });
  await expect.poll(() => readDeviceBaseInfo(A)?.subcards).not.toEqual(record?.subcards);
  const ask = vi.spyOn(deviceManager, 'readAgain');
  emitReport(A, DeviceReportTag.deviceBaseInfoTag, record);
  expect(readDeviceBaseInfo(A)?.subcards).toEqual(record?.subcards);
  expect(ask).not.toHaveBeenCalled();
});
