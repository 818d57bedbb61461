import { expect, it } from 'vitest';
import { DeviceOnlineState, DeviceBusinessState as State } from '../../foundation/enums/device';
import type { DeviceRecord } from '../../foundation/types/device';
import { findLibraryObstacle } from './findLibraryObstacle';

it.each([
  ['imports pictures', State.inTheCaptureOrSaveImage, true, 'device-import-tip'],
  ['is free, though the end of its import was not reported', State.businessFree, true, undefined],
  ['takes', State.isTake, false, undefined],
  ['is in standby', State.isStandby, false, undefined],
  ['is upgraded', State.underUpgrade, false, 'device-upgrade-status'],
])('tells what holds the sources of a device that %s', (_, status, isImporting, obstacle) => {
  const device = { online: DeviceOnlineState.online, status } as DeviceRecord;
  expect(findLibraryObstacle(device, isImporting)).toBe(obstacle);
});
