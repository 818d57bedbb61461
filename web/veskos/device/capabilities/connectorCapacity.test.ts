import { expect, test } from 'vitest';
import { LayerSourceType } from '../../foundation/enums/source';
import { isCapacityChangeForbiddenByBackup } from './connectorCapacity';

const { input, crop } = LayerSourceType;

const CONNECTORS = [{ interfaceId: 3, crops: [{ cropId: 1001 }] }] as never;

test.each([
  ['the connector is a main source', 1, [3, input, 5, input], true],
  ['the connector is a backup', 1, [5, input, 3, input], true],
  ['a pair holds one of its crops', 1, [1001, crop, 1002, crop], true],
  ['a crop only has the same id', 1, [3, crop, 5, input], false],
  ['backup is off', 0, [3, input, 5, input], false],
] as const)('%s', (_what, enable, [main, mainType, backup, backupType], isForbidden) => {
  const pair = {
    primarySourceId: main,
    primarySourceType: mainType,
    backupSourceId: backup,
    backupSourceType: backupType,
  };
  expect(isCapacityChangeForbiddenByBackup({ enable, backup: [pair as never] }, CONNECTORS)).toBe(isForbidden);
});
