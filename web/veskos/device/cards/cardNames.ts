import { SubcardType } from '../../foundation/enums/cards';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { SubcardRecord } from '../../foundation/types/device';
import { DuplicateValueChecker } from './DuplicateValueChecker';

type Card = Pick<SubcardRecord, 'slotId' | 'cardType'>;

/** The short names are printed on the frame, so no language changes them. */
const TYPE_NAMES: Partial<Record<SubcardType, [id: MessageId, short: string]>> = {
  [SubcardType.Input]: ['subcard-type-input', 'IN'],
  [SubcardType.Output]: ['subcard-type-output', 'OUT'],
  [SubcardType.AUX]: ['subcard-type-aux', 'AUX'],
  [SubcardType.MVR]: ['subcard-type-mvr', 'MVR'],
  [SubcardType.Sender]: ['device-info-backup-sending-card', 'SEND'],
  [SubcardType.Main]: ['subcard-type-main', 'MAIN'],
};

function getCardTypeName(type: SubcardType, isShort = false): string {
  const [id, short] = TYPE_NAMES[type] ?? ['subcard-type-other', 'CARD'];
  return isShort ? short : formatMessage({ id });
}

/** By slot. Cards of one type are told apart by their slot's number, which every model counts from 1. */
export function nameCardsWithSerial<Named extends Card>(cards: readonly Named[], separator = ' ', isShort = false) {
  const named = cards
    .map((card) => ({ ...card, serial: card.slotId + 1, name: getCardTypeName(card.cardType, isShort) }))
    .sort((a, b) => a.slotId - b.slotId);
  const checker = new DuplicateValueChecker(
    named,
    ({ name }) => name,
    ({ serial }) => serial,
  );
  return named.map((card) =>
    checker.duplicateCheck(card) ? { ...card, name: card.name + separator + card.serial } : card,
  );
}
