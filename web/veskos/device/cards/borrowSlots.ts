import { VpuBorrowMode } from '../../foundation/enums/cards';
import type { VpuBorrowRelation } from '../../foundation/types/deviceSettings';

/**
 * Gives both slots of a loan, in which an output card lends layer resources to another. Either slot may be the one that
 * reports the loan.
 */
export function getBorrowSlotIds({ mode, slotId, relatedSlotId }: VpuBorrowRelation) {
  if (mode === VpuBorrowMode.borrowIn) return { borrowInSlotId: slotId, borrowOutSlotId: relatedSlotId };
  if (mode === VpuBorrowMode.borrowOut) return { borrowInSlotId: relatedSlotId, borrowOutSlotId: slotId };
  return undefined;
}
