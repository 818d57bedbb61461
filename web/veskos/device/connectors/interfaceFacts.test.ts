import { expect, test } from 'vitest';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { getInterfaceSelectLimits, isMvrInterface } from './interfaceFacts';

type Selected = Parameters<typeof getInterfaceSelectLimits>[0][number];

const connector = (interfaceId: number, workMode: ConnectorBackupRole, enable = 0, interfaceType = 4) =>
  ({
    interfaceId,
    auxiliaryInfo: { connectorInfo: { workMode, interfaceType } },
    removeInterlace: { enable },
  }) as Selected & { interfaceId: number };

test('one more connector may be chosen while there are fewer than the device takes', () => {
  const { main, copy } = ConnectorBackupRole;
  const three = [1, 2, 3].map((id) => connector(id, main, 1));
  expect(getInterfaceSelectLimits([...three, connector(4, copy)], 4)).toEqual({
    lessThanSelectModeCount: true,
    lessThenRemoveInterlaceCount: true,
  });
  expect(getInterfaceSelectLimits([...three, connector(4, main, 1)], 4)).toEqual({
    lessThanSelectModeCount: false,
    lessThenRemoveInterlaceCount: false,
  });
});

test('a connector is one of a multiviewer when it or its entry in the list says so', () => {
  const plain = connector(1, ConnectorBackupRole.main);
  const multiviewer = (id: number) => connector(id, ConnectorBackupRole.main, 0, InterfaceCategory.MVR);
  expect([[multiviewer(2)], [multiviewer(1)]].map((list) => isMvrInterface(plain, list))).toEqual([false, true]);
  expect(isMvrInterface(multiviewer(1), [])).toBe(true);
});
