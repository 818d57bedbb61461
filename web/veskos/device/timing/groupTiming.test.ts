/*
 * Runs the expansion of a logical group over five made-up connectors on two devices.
 */
import { expect, test } from 'vitest';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { expandInterfaceGroupMembers } from './groupTiming';

test('a chosen connector brings the others of its group, without copies and those of other devices', () => {
  const { main, copy } = ConnectorBackupRole;
  // Holds just the fields that the expansion reads; a new condition there needs its field here.
  const connector = (interfaceId: number, id: number, workMode = main, sn = 'A') =>
    ({
      sn,
      interfaceId,
      auxiliaryInfo: { group: { id }, connectorInfo: { interfaceType: 4, workMode } },
    }) as DeviceInterface;
  const all = [connector(1, 7), connector(2, 7), connector(3, 7, copy), connector(4, 0), connector(5, 7, main, 'B')];
  expect(expandInterfaceGroupMembers(all.slice(0, 1), all)).toEqual([1, 2]);
  // Group id 0 means no group, so not even connector 4 itself comes back.
  expect(expandInterfaceGroupMembers(all.slice(3, 4), all)).toEqual([]);
});
