import type { InterfaceRecord } from '../../foundation/types/interface';

/** Lists what each connector carries, and whether it works by itself or copies another one. */
export const toCapacityRecords = (
  interfaces: readonly Pick<InterfaceRecord, 'interfaceId' | 'interfaceIdObj' | 'type' | 'auxiliaryInfo'>[],
) =>
  interfaces.map(({ interfaceId, interfaceIdObj, type, auxiliaryInfo: { connectorInfo } }) => ({
    interfaceId,
    type,
    index: interfaceIdObj.connectorId,
    capacityMode: connectorInfo.capacity,
    copyInfo: connectorInfo.copyInfo,
    workMode: connectorInfo.workMode,
  }));
