import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** Gives the output whose picture leaves a connector. A copy sends that of another, so what is on air there is here too. */
export function getSentOutputId({
  interfaceId,
  auxiliaryInfo,
}: Pick<InterfaceRecord, 'interfaceId' | 'auxiliaryInfo'>) {
  const { workMode, copyInfo } = auxiliaryInfo.connectorInfo;
  return (workMode === ConnectorBackupRole.copy && copyInfo?.id) || interfaceId;
}
