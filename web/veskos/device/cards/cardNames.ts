import { SubcardType } from '../../foundation/enums/cards';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { SubcardRecord } from '../../foundation/types/device';
import type { Description } from '../utils/xml/readers';
import { DuplicateValueChecker } from './DuplicateValueChecker';

type Card = Pick<SubcardRecord, 'slotId' | 'cardType'>;

/** The names of the card types. The short names are printed on the device, so they are the same in every language. */
const TYPE_NAMES: Partial<Record<SubcardType, [id: MessageId, short: string]>> = {
  [SubcardType.Input]: ['subcard-type-input', 'IN'],
  [SubcardType.Output]: ['subcard-type-output', 'OUT'],
  [SubcardType.AUX]: ['subcard-type-aux', 'AUX'],
  [SubcardType.MVR]: ['subcard-type-mvr', 'MVR'],
  [SubcardType.Sender]: ['device-info-backup-sending-card', 'SEND'],
  [SubcardType.Main]: ['subcard-type-main', 'MAIN'],
};

/**
 * Names the cards and sorts them by slot. If several cards have the same type, each name also gets the number of the
 * slot. Like their connectors, output cards are counted from the first slot for them, and so are all that come later.
 */
export function nameCardsWithSerial<Named extends Card>(
  cards: readonly Named[],
  description: Description,
  separator = ' ',
  isShort = false,
) {
  const firstOutput = description?.slot()?.firstOutput ?? 0;
  const countFrom = (cardType: SubcardType) => (cardType === SubcardType.Input ? 0 : firstOutput);
  const named = cards
    .map((card) => {
      const [id, short] = TYPE_NAMES[card.cardType] ?? ['subcard-type-other', 'CARD'];
      const serial = card.slotId - countFrom(card.cardType) + 1;
      return { ...card, serial, name: isShort ? short : formatMessage({ id }) };
    })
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
