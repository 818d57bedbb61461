/*
 * Checks that findStreamPorts gives the same pair of ports from either end.
 */
import { expect, test } from 'vitest';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { SourceLinkMode } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { findStreamPorts } from './streamPorts';

const { main, backup } = ConnectorBackupRole;

const createPort = (interfaceId: number, connectorId: number, workMode: ConnectorBackupRole, isLink = 0) =>
  ({
    interfaceId,
    type: 0,
    linkInfo: { isLink: isLink as SourceLinkMode },
    interfaceIdObj: { slotId: 3, connectorId },
    auxiliaryInfo: { connectorInfo: { workMode } },
  }) as InterfaceRecord;

test.for([
  ['main', 0],
  ['backup', 1],
] as const)('both ports of a stream are found from its %s port, whatever other devices share', ([, chosen]) => {
  const ports = [createPort(1, 0, main), createPort(2, 1, backup)] as const;
  // Has the slot and type of the pair and the connector of the backup, and stands first in the
  // list. If linked inputs counted as neighbours, it would come right after port 1 and, being a
  // main port, hide the backup.
  const shared = createPort(9, 1, main, SourceLinkMode.link);
  expect(findStreamPorts(ports[chosen], [shared, ...ports])).toEqual({
    mainInterface: ports[0],
    backupInterface: ports[1],
  });
});
