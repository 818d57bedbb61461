import type { SubcardConnector, SubcardRecord } from '../../../web/veskos/foundation/types/device';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { Subcard } from './sections';

export function withConnectors(cards: Subcard[], interfaces: InterfaceRecord[]): SubcardRecord[] {
  const connectors = interfaces.map(toConnector);
  return cards.map((card) => ({ ...card, connectors: connectors.filter(({ slotId }) => slotId === card.slotId) }));
}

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
