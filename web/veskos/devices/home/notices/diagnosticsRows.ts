import { buildAbnormalSectionTree, type Fault, type FaultNode } from '../../../device/cards/abnormalSections';
import { getSubcardDisplayName } from '../../../device/cards/describedCardNames';
import type { Description } from '../../../device/utils/xml/readers';
import type { SelfTestState } from '../../../foundation/enums/diagnostics';
import { colon } from '../../../foundation/messages/colon';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { SelfCheckInfo, SelfCheckSection } from '../../../foundation/types/deviceMaintenance';

export interface DiagnosticsRow {
  id: string;
  /** The name of the card and of what was checked on it. */
  name: string;
  value: string;
  state: SelfTestState;
}

/** Lists what a self-check has found faulty, card by card. */
export function listDiagnosticsRows(
  check: SelfCheckInfo | undefined,
  cards: readonly SubcardRecord[],
  description: Description,
  locale: string,
): DiagnosticsRow[] {
  const parts = (check?.parts ?? []).map((part) => {
    const card = cards.find(({ slotId }) => slotId === part.slotId);
    const { slotId, section } = part;
    const modelId = card?.modelId ?? check?.modelId ?? 0;
    return { slotId, section, modelId, name: getSubcardDisplayName({ slotId, modelId }, description, locale) };
  });
  return buildAbnormalSectionTree(parts).flatMap((card) =>
    listFaults(card).map(({ id, name, value = '', state }) => ({
      id,
      name: `${card.name}${colon()}${name}`,
      value,
      state,
    })),
  );
}

const listFaults = (node: FaultNode<SelfCheckSection> | Fault<SelfCheckSection>): Fault<SelfCheckSection>[] =>
  'children' in node ? node.children.flatMap(listFaults) : [node];
