import type { InterfaceRecord } from '../../foundation/types/interface';

type Placed = Partial<Pick<InterfaceRecord, 'interfaceIdObj'>>;

/** By slot and connector, as they stand on the frame. */
export const compareByPlace = ({ interfaceIdObj: a }: Placed, { interfaceIdObj: b }: Placed) =>
  (a?.slotId ?? 0) - (b?.slotId ?? 0) || (a?.connectorId ?? 0) - (b?.connectorId ?? 0);
