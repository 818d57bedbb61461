import type { SubcardRecord } from '../../foundation/types/device';

type Card = Pick<SubcardRecord, 'slotId' | 'modelId' | 'connectors' | 'version'>;

/**
 * Finds the cards that stand behind a model in a slot. Gives nothing when it is not there. A second card in the slot works
 * on the picture, and is the one without connectors. Most cards do both by themselves.
 */
export function resolveSubcardIdentity(
  identity: Pick<Card, 'slotId' | 'modelId'> | undefined,
  subcards: readonly Card[],
) {
  const inSlot = subcards.filter(({ slotId }) => slotId === identity?.slotId);
  const connectorCard = inSlot.find(({ modelId }) => modelId === identity?.modelId);
  if (!connectorCard) return undefined;
  const processingCard = inSlot.length > 1 ? inSlot.find(({ connectors }) => !connectors?.length) : undefined;
  return { connectorCard, processingCard };
}
