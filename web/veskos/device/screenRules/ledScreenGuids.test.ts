/*
 * Checks which guids and screens are picked for device A, alone and together with D, its partner
 * in a backup pair. The pairing is put into the device store first, because the lookups read it
 * from there and not from the groups.
 */
import { expect, test } from 'vitest';
import { ScreenType } from '../../foundation/enums/screen';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import {
  filterScreensForBackupCreate,
  getLedScreenGuidsInvolvingDevice,
  getLedScreenGuidsOfDevice,
} from './ledScreenGuids';

test('the LED screens of a device give their guids, and on demand those of its backup', () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  const deviceBackup = { master: { sn: 'A' }, slave: [{ sn: 'D' }] };
  for (const sn of ['A', 'D']) {
    deviceManager.registerDevice(sn);
    deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, { sn, deviceBackup } as DeviceRecord);
  }
  const share = (sn: string, guid: string, type = ScreenType.LED) => ({
    sn,
    screenInfo: { guid, screenIdObj: { type } },
  });
  const groups = [
    { deviceList: [share('B', 'b1'), share('A', 'a1'), { sn: 'C' }] },
    { deviceList: [share('A', 'a2', ScreenType.normal), share('B', 'b2')] },
    { deviceList: [share('D', 'd3')] },
    {},
  ];
  // The second group has A, but A's share there is not LED, so it gives nothing.
  expect(getLedScreenGuidsOfDevice('A', groups)).toEqual(['b1', 'a1']);
  // Here it counts through the LED share of B, and the third one through D.
  expect(getLedScreenGuidsInvolvingDevice('A', groups)).toEqual(['b1', 'a1', 'a2', 'b2', 'd3']);

  const pick = (backupCreateUiFrozen: boolean, engineDeviceSn?: string) =>
    filterScreensForBackupCreate({
      isSinglePack: true,
      normalScreenList: groups,
      engineDeviceSn,
      backupCreateUiFrozen,
    }).length;
  // Without a device, all four groups come back, even the empty one.
  expect([pick(false, 'A'), pick(true, 'A'), pick(true)]).toEqual([3, 2, 4]);
});
