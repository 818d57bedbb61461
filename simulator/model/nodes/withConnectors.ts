/*
 * Joins cards with the interfaces in their slots, so that a card's record lists its connectors.
 */
import type { SubcardConnector, SubcardRecord } from '../../../web/veskos/foundation/types/device';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { Subcard } from './sections';

export function withConnectors(cards: Subcard[], interfaces: InterfaceRecord[]): SubcardRecord[] {
  return cards.map((card) => {
    // Of two cards in a slot, only one has the connectors.
    const isAlone = cards.every((other) => other === card || other.slotId !== card.slotId);
    // A lone card takes all interfaces of its slot, whatever their model. If models 7 and 9 share
    // slot 2, an interface of model 9 goes to the second card.
    const own = interfaces.filter((one) => one.slotId === card.slotId && (isAlone || one.modelId === card.modelId));
    return { ...card, connectors: own.map(toConnector) };
  });
}

/**
 * Lifts the slot, the connector number and the connector's type and mode to the top level, beside
 * the nested objects that hold them.
 */
function toConnector({
  interfaceId,
  interfaceIdObj,
  general,
  auxiliaryInfo,
  state,
}: InterfaceRecord): SubcardConnector {
  const { type, workMode } = auxiliaryInfo.connectorInfo;
  const { slotId, connectorId: index } = interfaceIdObj;
  return { interfaceId, interfaceIdObj, general, auxiliaryInfo, state, slotId, index, type, workMode };
}
