// Reads the names that the description of a device gives to its cards and slots.
import { LocaleId } from '../../foundation/messages/localeId';
import type { SubcardRecord } from '../../foundation/types/device';
import type { Description } from '../utils/xml/readers';

/** The languages in which descriptions name cards. */
const NAME_KEYS: Readonly<Record<string, string>> = {
  [LocaleId.zhCN]: 'zh_CN',
  [LocaleId.zhTW]: 'zh_CN',
  [LocaleId.enUS]: 'en',
};

/** Gives a device's name for the cards of a model. */
export function getCardModelName(modelId: number, description: Description, locale: string): string | undefined {
  const names = description?.subcard(modelId)?.child('Name');
  return names?.text(NAME_KEYS[locale] ?? 'zh_CN') ?? names?.text('zh_CN');
}

/** Gives what is printed at a slot, such as "IN 1", or else its number. */
export const getSlotName = (slotId: number, description: Description): string =>
  String((description?.slot()?.brief() ?? []).find(({ index }) => index === slotId)?.name ?? slotId + 1);

/** Gives the name of a card after that of its slot: "IN 1 · HDMI input card". */
export function getSubcardDisplayName(
  card: Pick<SubcardRecord, 'modelId' | 'slotId'> | undefined,
  description: Description,
  locale: string,
): string {
  if (!card) return '--';
  const { modelId, slotId } = card;
  return `${getSlotName(slotId, description)} · ${getCardModelName(modelId, description, locale) ?? `subcard-${modelId}-${slotId}`}`;
}
