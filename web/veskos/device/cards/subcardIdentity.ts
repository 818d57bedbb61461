import type { SubcardRecord } from '../../foundation/types/device';

type Card = Pick<SubcardRecord, 'slotId' | 'modelId' | 'connectors' | 'version'>;

export interface SubcardIdentity {
  connectorCard: Card;
  /** The second card in the slot, which works on the picture. Most cards do both by themselves. */
  processingCard?: Card;
}

/** Whether a card works on the picture. Of two cards that share a slot, it is the one without connectors. */
const isProcessingCard = ({ connectors = [] }: Card): boolean => connectors.length === 0;

/** Finds the cards that stand behind a model in a slot. Gives nothing when it is not there. */
export function resolveSubcardIdentity(
  identity: Pick<Card, 'slotId' | 'modelId'> | undefined,
  subcards: readonly Card[],
): SubcardIdentity | undefined {
  const inSlot = subcards.filter(({ slotId }) => slotId === identity?.slotId);
  const connectorCard = inSlot.find(({ modelId }) => modelId === identity?.modelId);
  if (!connectorCard) return undefined;
  return { connectorCard, processingCard: inSlot.length > 1 ? inSlot.find(isProcessingCard) : undefined };
}
