import { SubcardType } from '../../foundation/enums/cards';
import { LocaleId } from '../../foundation/messages/localeId';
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

function getCardTypeName(type: SubcardType, isShort = false): string {
  const [id, short] = TYPE_NAMES[type] ?? ['subcard-type-other', 'CARD'];
  return isShort ? short : formatMessage({ id });
}

/**
 * Names the cards and sorts them by slot. If several cards have the same type, each name also gets the number of the
 * slot, which is counted from 1 on every model.
 */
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

/** The languages in which descriptions name cards. */
const NAME_KEYS: Readonly<Record<string, string>> = {
  [LocaleId.zhCN]: 'zh_CN',
  [LocaleId.zhTW]: 'zh_CN',
  [LocaleId.enUS]: 'en',
};

/** What a device calls the cards of a model. */
export function getCardModelName(modelId: number, description: Description, locale: string): string | undefined {
  const names = description?.subcard(modelId)?.child('Name');
  return names?.text(NAME_KEYS[locale] ?? 'zh_CN') ?? names?.text('zh_CN');
}

/** What is printed at a slot, such as "IN 1", or else its number. */
export const getSlotName = (slotId: number, description: Description): string =>
  String((description?.slot()?.brief() ?? []).find(({ index }) => index === slotId)?.name ?? slotId + 1);

/** The name of a card after the name of its slot: "IN 1 · HDMI input card". */
export function getSubcardDisplayName(
  card: Pick<SubcardRecord, 'modelId' | 'slotId'> | undefined,
  description: Description,
  locale: string,
): string {
  if (!card) return '--';
  const { modelId, slotId } = card;
  return `${getSlotName(slotId, description)} · ${getCardModelName(modelId, description, locale) ?? `subcard-${modelId}-${slotId}`}`;
}
