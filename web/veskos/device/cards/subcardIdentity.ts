import type { SubcardRecord } from '../../foundation/types/device';

type Card = Pick<SubcardRecord, 'slotId' | 'modelId' | 'connectors' | 'version'>;

export interface SubcardIdentity {
  connectorCard: Card;
  /** The card below, which works on the picture. Most cards do both by themselves. */
  processingCard?: Card;
  isProcessingCardSelected: boolean;
}

/** Of the two cards that share a slot, the one without connectors works on the picture. */
const isProcessingCard = ({ connectors = [] }: Card): boolean => connectors.length === 0;

/** Finds the cards that stand behind a model in a slot. Nothing when it is not there. */
export function resolveSubcardIdentity(
  identity: Pick<Card, 'slotId' | 'modelId'> | undefined,
  subcards: readonly Card[],
): SubcardIdentity | undefined {
  const inSlot = subcards.filter(({ slotId }) => slotId === identity?.slotId);
  const connectorCard = inSlot.find(({ modelId }) => modelId === identity?.modelId);
  if (!connectorCard) return undefined;
  const processingCard = inSlot.length > 1 ? inSlot.find(isProcessingCard) : undefined;
  return { connectorCard, processingCard, isProcessingCardSelected: connectorCard === processingCard };
}
