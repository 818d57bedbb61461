/*
 * Checks how backup pairs are read from the records that devices give of themselves. Most cases
 * pass plain records to the functions. The last test goes through the device manager, because the
 * functions it covers take serial numbers and look the records up.
 */
import { expect, test } from 'vitest';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import {
  getBackupPairSns,
  getBackupPartnerSn,
  getBackupPartnerSns,
  hasBackupPair,
  isBackupPairConsistent,
  isPairedWith,
} from './backupPairs';

test('a device has the others of its pair as partners, never itself', () => {
  // The slave with an empty sn is left out of the partners. C is not in the list, so it has none.
  const backup = { master: { sn: 'A' }, slave: [{ sn: 'B' }, { sn: '' }, { sn: 'D' }] };
  const list = ['A', 'B'].map((sn) => ({ sn, deviceBackup: backup }));
  expect(['A', 'B', 'C'].map((sn) => getBackupPartnerSns(sn, list))).toEqual([['B', 'D'], ['A', 'D'], []]);
});

// A device that is not the master gets the master as its partner, even a stranger that the pair
// does not name.
test.for([
  ['A', 'B'],
  ['B', 'A'],
  ['stranger', 'A'],
] as const)('the partner of %s is %s', ([sn, partner]) => {
  expect(getBackupPartnerSn({ deviceBackup: { master: { sn: 'A' }, slave: [{ sn: 'B' }] } }, sn)).toBe(partner);
  expect(getBackupPartnerSn({}, sn)).toBe('');
});

test('a pair is consistent unless its other device in the project says something else', () => {
  const claims = (deviceBackup: { master: { sn: string }; slave: { sn: string }[] } | undefined) =>
    isBackupPairConsistent({
      projectDeviceList: [{ sn: 'B', deviceBackup }],
      device: { sn: 'A' },
      masterSn: 'A',
      slaveSn: 'B',
    });
  // A partner in the project that tells of no backup contradicts the claim, but one absent from
  // the project does not.
  expect([
    claims({ master: { sn: 'A' }, slave: [{ sn: 'B' }] }),
    claims({ master: { sn: 'C' }, slave: [{ sn: 'B' }] }),
    claims(undefined),
    isBackupPairConsistent({ projectDeviceList: [], device: { sn: 'A' }, masterSn: 'A', slaveSn: 'B' }),
  ]).toEqual([true, false, false, true]);
});

const deviceBackup = { master: { sn: 'A' }, slave: [{ sn: 'B' }] };

// The fifth case fails although A is named, because a pair without a slave is incomplete.
test.for([
  ['A', deviceBackup, 'B', true],
  ['B', deviceBackup, 'A', true],
  ['A', deviceBackup, 'A', false],
  ['A', deviceBackup, 'C', false],
  ['B', { master: { sn: 'A' }, slave: [] }, 'A', false],
  ['A', undefined, 'B', false],
] as const)('%s, told of the pair %j, is paired with %s: %s', ([sn, pair, otherSn, expected]) => {
  // The constant table makes the slave lists readonly, so each is copied into a mutable one.
  const told = pair && { master: pair.master, slave: [...pair.slave] };
  expect(isPairedWith({ sn, deviceBackup: told }, otherSn)).toBe(expected);
});

test('a device is listed with its pair, which counts only when both are named', () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  const tell = (sn: string, backup?: { master: { sn: string }; slave: { sn: string }[] }) => {
    deviceManager.registerDevice(sn);
    deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, { sn, deviceBackup: backup } as DeviceRecord);
  };
  tell('A', { master: { sn: 'A' }, slave: [] });
  tell('B', { master: { sn: 'M' }, slave: [{ sn: 'B' }] });
  tell('C');
  // One named device is enough to list a pair, so A yields an empty second place. The check below
  // needs both names, which B has although M was never registered.
  expect(['A', 'B', 'C'].map(getBackupPairSns)).toEqual([['A', ''], ['M', 'B'], ['C']]);
  expect([hasBackupPair(['A', 'C']), hasBackupPair(['C', 'B']), hasBackupPair()]).toEqual([false, true, false]);
});
