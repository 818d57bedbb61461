import { logger } from '../../foundation/logging/logger';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';

/** One entry of the order in which the operator has arranged the interfaces. */
export interface SavedPlace {
  slot: number;
  connector: number;
  order: number;
}

interface ListedInterface {
  interfaceId: number | string;
  interfaceIdObj?: { slotId: number; connectorId: number };
}

const operationStartsMs = new Map<string, number>();

export function isDeviceBeaconSupported(sn: string | undefined): boolean {
  const description = sn ? readDeviceXml(sn) : undefined;
  const feature = description?.feature();
  return (feature?.child('DeviceBeacon') ?? feature?.child('Features.DeviceBeacon'))?.supports() ?? false;
}

/**
 * Sorts interfaces as the operator has arranged them. Interfaces without a saved place follow the others, by their ids.
 * The given list stays as it is, and each interface the same object.
 */
export function sortInterfacesBySavedOrder<List extends readonly ListedInterface[] | undefined>(
  interfaces: List,
  savedOrder: readonly SavedPlace[] | undefined,
): List {
  if (!interfaces?.length || !savedOrder?.length) return interfaces;
  const orders = new Map(savedOrder.map(({ slot, connector, order }) => [`${slot}-${connector}`, order]));
  const orderOf = ({ interfaceIdObj: place }: ListedInterface) => orders.get(`${place?.slotId}-${place?.connectorId}`);
  const idOf = ({ interfaceId }: ListedInterface) => Number(interfaceId) || 0;

  return interfaces.toSorted((a, b) => {
    const [orderA, orderB] = [orderOf(a), orderOf(b)];
    if (orderA === undefined) return orderB === undefined ? idOf(a) - idOf(b) : 1;
    return orderB === undefined ? -1 : orderA - orderB;
  }) as readonly ListedInterface[] as List;
}

export function startOperationTrace(operation: string, sn: string): void {
  operationStartsMs.set(`${operation} ${sn}`, performance.now());
  logger.info('[operationTrace] started', { operation, sn });
}

/** Logs how long an operation took. Without a start nothing is logged. */
export function endOperationTrace(operation: string, sn: string): void {
  const startMs = operationStartsMs.get(`${operation} ${sn}`);
  if (startMs === undefined) return;
  clearOperationTrace(operation, sn);
  logger.info('[operationTrace] ended', { operation, sn, elapsedMs: Math.round(performance.now() - startMs) });
}

/** Forgets an operation that was given up, so that its end is not logged. */
export function clearOperationTrace(operation: string, sn: string): void {
  operationStartsMs.delete(`${operation} ${sn}`);
}
