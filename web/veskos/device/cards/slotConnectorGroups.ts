/*
 * Turns nested slots, cards and connector groups into one flat list, with ids made of slot, card
 * model and index.
 */
import { SubcardOnlineState } from '../../foundation/enums/cards';
import type { CardTemplate } from '../../foundation/tables/cardSlotLayouts';

interface SlotLayout {
  Slots: readonly { index: number; subcard?: { modelId: number; connectorsGroup?: readonly CardTemplate[] } }[];
}

/** Lists every connector group of a layout as if the group were a card of its own. */
export function flattenSlotConnectorGroups({ Slots }: SlotLayout) {
  return Slots.flatMap(({ index: slotId, subcard }) => {
    // flatMap drops the empty list, so such a slot leaves no gap.
    if (!subcard?.connectorsGroup) return [];
    const { modelId, connectorsGroup } = subcard;
    // Groups and connectors share this format: group 1 and connector 1 of one card get equal
    // texts.
    const idOf = (index: number) => `${slotId}-${modelId}-${index}`;
    return connectorsGroup.map((group) => ({
      ...group,
      modelId,
      slotId,
      cardType: group.logicGroupType,
      subCardIndex: idOf(group.logicGroupIndex),
      online: SubcardOnlineState.online,
      connectors: group.connectors.map((connector) => ({ ...connector, interfaceId: idOf(connector.index) })),
    }));
  });
}
