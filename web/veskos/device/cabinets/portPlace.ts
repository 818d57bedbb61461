import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { NetPortRecord } from '../../foundation/types/topology';

/** Gives the number of a cabinet's port, as it stands on the device, and the cabinet's place along the cable. */
export function getPortPlace(
  { netportID, cabinetIdObj, cabinetIndex }: Pick<CabinetRecord, 'netportID' | 'cabinetIdObj' | 'cabinetIndex'>,
  ports: readonly Pick<NetPortRecord, 'netportID' | 'netportIndex'>[],
): [port: number, place: number] {
  // Connectors are counted anew on each card, and ports are not.
  const index = ports.find((port) => port.netportID === netportID)?.netportIndex ?? cabinetIdObj.connectorId;
  return [index + 1, cabinetIndex + 1];
}
