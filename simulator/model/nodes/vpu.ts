/*
 * Keeps the loans of resources between output cards and tells the console about them. Setting them
 * turns the relations into pairs of lender and borrower, checks the pairs, stores the relations,
 * reports them and releases the outputs of the lenders. Whether a loan is valid is not stored but
 * worked out at each reading from the cards present.
 */
import { SubcardType, VpuBorrowMode, VpuValidity } from '../../../web/veskos/foundation/enums/cards';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { VpuBorrowRelation } from '../../../web/veskos/foundation/types/deviceSettings';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { findCard, isPresent, listSlotInterfaces } from './lookups';
import { releaseOutputs } from './releaseInterfaces';

/** Which cards lend resources to which. That holds only while both cards are in their slots. */
export function readVpu(device: DeviceState): { relations: VpuBorrowRelation[] } {
  const relations = device.vpu.relations.map((relation) => {
    const holds = [relation.slotId, relation.relatedSlotId].every((slotId) => isPresent(findCard(device, slotId)));
    return { ...relation, valid: holds ? VpuValidity.valid : VpuValidity.invalid };
  });
  return { relations };
}

export function reportVpu({ report }: Step, device: DeviceState): void {
  report(device, DeviceReportTag.vpuRelationTag, readVpu(device));
}

/** Replaces all loans between cards. A card that lends its resources can carry no screen. */
export function setVpuRelations(step: Step, device: DeviceState, relations: VpuBorrowRelation[]): void {
  // A relation can be told from either side. Slot 3 with borrowOut and related slot 5 gives lender
  // 3 and borrower 5, and with another mode the roles are swapped.
  const pairs = relations.map(({ slotId, mode, relatedSlotId }) =>
    mode === VpuBorrowMode.borrowOut
      ? { lender: slotId, borrower: relatedSlotId }
      : { lender: relatedSlotId, borrower: slotId },
  );
  for (const { lender, borrower } of pairs) {
    // An empty slot has no card type and so counts as no output card. The result is compared with
    // undefined because 0 is a slot number too.
    const notOutput = [lender, borrower].find((slotId) => findCard(device, slotId)?.cardType !== SubcardType.Output);
    if (notOutput !== undefined) refuse(`no output card in slot ${notOutput}`);
    // A lender may not borrow, nor lend to two cards, but a borrower may have several lenders: 3
    // to 5 with 4 to 5 passes, 3 to 5 with 3 to 6 does not. The same loan told from both sides
    // passes as well.
    if (pairs.some((other) => other.borrower === lender || (other.lender === lender && other.borrower !== borrower))) {
      refuse(`the card in slot ${lender} is in another relation`);
    }
  }

  // Copying just these fields leaves out any validity that the caller sent along, since readVpu
  // derives it.
  device.vpu.relations = relations.map(({ slotId, mode, relatedSlotId }) => ({ slotId, mode, relatedSlotId }));
  reportVpu(step, device);
  releaseOutputs(
    step,
    device,
    pairs.flatMap(({ lender }) => listSlotInterfaces(device, lender)),
  );
}
