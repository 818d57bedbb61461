import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { deviceManager } from '../../device/core/DeviceManager';
import { mergeReported } from '../../device/reports/mergeReported';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { TimingSelect } from '../../foundation/enums/timing';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { describeOutputTiming, isOutputTimingMixed } from './outputTiming';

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

test.for([
  [TimingSelect.presetTiming, true],
  [TimingSelect.presetThumbTiming, false],
])('outputs that differ in a porch alone, with a timing that was chosen by %i, are mixed: %s', ([select, isMixed]) => {
  const thumb = { width: 1920, height: 1080, frame: 60, interlaced: 0, standardType: 0 };
  const toOutput = (frontPorch: number) =>
    ({
      presetThumbTiming: thumb,
      timingSelect: { select },
      presetTiming: { horizontal: { frontPorch }, vertical: {} },
    }) as unknown as InterfaceRecord;
  expect(isOutputTimingMixed([toOutput(88), toOutput(44)])).toBe(isMixed);
  expect(isOutputTimingMixed([toOutput(88), toOutput(88)])).toBe(false);
});
