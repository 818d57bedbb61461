import { VpuBorrowMode } from '../../foundation/enums/cards';
import type { VpuBorrowRelation } from '../../foundation/types/deviceSettings';

/** Both ends of a loan, whichever of them tells of it. */
export function getBorrowSlotIds({ mode, slotId, relatedSlotId }: VpuBorrowRelation) {
  if (mode === VpuBorrowMode.borrowIn) return { borrowInSlotId: slotId, borrowOutSlotId: relatedSlotId };
  if (mode === VpuBorrowMode.borrowOut) return { borrowInSlotId: relatedSlotId, borrowOutSlotId: slotId };
  return undefined;
}
