import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { deviceManager } from '../../device/core/DeviceManager';
import { mergeReported } from '../../device/reports/mergeReported';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { describeOutputTiming } from './outputTiming';

vi.mock('../../foundation/logging/logger');

const [A, B] = ['SIM30006A', 'SIM30006B'];
const IN_SPLIT_MODE = { auxiliaryInfo: { connectorInfo: { workMode: ConnectorBackupRole.Split } } };

test.for<[string, string, string, string[], object]>([
  ['agree', '1920 × 1080', '60 Hz', [], {}],
  ['differ in size', 'Mixed', '60 Hz', [B], { presetThumbTiming: { width: 3840 } }],
  ['differ in rate', '1920 × 1080', 'Mixed', [B], { presetThumbTiming: { frame: 59.94 } }],
  ['are split', '2 × 960 × 1080', '60 Hz', [A, B], IN_SPLIT_MODE],
])('outputs with one id on two devices that %s read %s at %s', async ([, resolution, frameRate, snList, change]) => {
  await startLiveScreens();
  for (const sn of snList) {
    deviceManager.changeDeviceSection(sn, DeviceStoreKey.interfaceList, (records) =>
      records.map((record) => (record.interfaceId === 101 ? mergeReported(record, change) : record)),
    );
  }
  expect(describeOutputTiming(findScreen(`${A}-1`)?.mosaic.outputs ?? [])).toEqual({ resolution, frameRate });
});
