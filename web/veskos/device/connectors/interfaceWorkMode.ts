import type { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** An interface, or what is known of it. */
interface PartOfInterface {
  auxiliaryInfo?: { connectorInfo?: { workMode?: ConnectorBackupRole } };
  workMode?: ConnectorBackupRole;
  interfaceIdObj?: InterfaceRecord['interfaceIdObj'];
}

const readOwn = ({ auxiliaryInfo, workMode }: PartOfInterface) => auxiliaryInfo?.connectorInfo?.workMode ?? workMode;

/** Finds whether an interface works for itself, repeats another or backs it up. Where it does not say, its card may. */
export function getInterfaceWorkMode(sn: string, record: PartOfInterface): ConnectorBackupRole | undefined {
  const own = readOwn(record);
  const place = record.interfaceIdObj;
  if (own !== undefined || !place) return own;
  const connector = readDeviceSubcardList(sn)
    .flatMap(({ connectors = [] }) => connectors)
    .find(
      ({ interfaceIdObj: { slotId, connectorId } }) => slotId === place.slotId && connectorId === place.connectorId,
    );
  return connector && readOwn(connector);
}
