import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import type { InterfaceRecord } from '../../foundation/types/interface';

const capacityOf = ({ auxiliaryInfo }: InterfaceRecord) => auxiliaryInfo.connectorInfo.capacity;

/** Gives the connector that can carry the most. The first of equals counts, and one without a link does not. */
export const findLargestCapacityOutput = <Record extends InterfaceRecord>(
  interfaces: readonly Record[],
): Record | undefined =>
  interfaces
    .filter((record) => capacityOf(record) !== ConnectorCapacity.invalid)
    .toSorted((a, b) => capacityOf(b) - capacityOf(a))[0];
