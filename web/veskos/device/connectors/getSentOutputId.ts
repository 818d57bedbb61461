import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** Gives the output whose picture leaves a connector. A copy sends that of another output, and so may be on air too. */
export function getSentOutputId({
  interfaceId,
  auxiliaryInfo,
}: Pick<InterfaceRecord, 'interfaceId' | 'auxiliaryInfo'>) {
  const { workMode, copyInfo } = auxiliaryInfo.connectorInfo;
  return (workMode === ConnectorBackupRole.copy && copyInfo?.id) || interfaceId;
}
