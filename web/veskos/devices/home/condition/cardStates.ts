import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { BoardModelId } from '../../../foundation/enums/device';
import { SelfTestState } from '../../../foundation/enums/diagnostics';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { SubcardRecord } from '../../../foundation/types/device';
import type { SelfCheckInfo } from '../../../foundation/types/deviceMaintenance';

const FAULT_TEXTS: Readonly<Partial<Record<SubcardOnlineState, MessageId>>> = {
  [SubcardOnlineState.pullOut]: 'device-card-state-pulled-out',
  [SubcardOnlineState.notSupported]: 'device-card-state-not-supported',
  [SubcardOnlineState.wrong]: 'device-card-state-wrong-slot',
  [SubcardOnlineState.versionMismatch]: 'device-update-mismatch',
};

export const isEmptySlot = ({ modelId }: SubcardRecord) => modelId === BoardModelId._100000;

/** Describes the fault of a card. Gives nothing for a sound card and for an empty slot. */
export function describeCardFault(card: SubcardRecord): MessageId | undefined {
  if (card.online === SubcardOnlineState.online || isEmptySlot(card)) return undefined;
  return FAULT_TEXTS[card.online] ?? 'device-card-state-abnormal';
}

export const listFailedChecks = (check: SelfCheckInfo | undefined) =>
  (check?.parts ?? []).flatMap(({ section }) => section).filter(({ state }) => state === SelfTestState.abnormal);
