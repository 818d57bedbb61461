import type { InterfaceRecord } from '../../foundation/types/interface';

type Placed = Partial<Pick<InterfaceRecord, 'interfaceIdObj'>>;

/** Sorts interfaces by slot and connector, which is how they are placed on the device. */
export const compareByPlace = ({ interfaceIdObj: a }: Placed, { interfaceIdObj: b }: Placed) =>
  (a?.slotId ?? 0) - (b?.slotId ?? 0) || (a?.connectorId ?? 0) - (b?.connectorId ?? 0);
