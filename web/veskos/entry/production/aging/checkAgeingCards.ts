import { getSlotName } from '../../../device/cards/describedCardNames';
import type { Description } from '../../../device/utils/xml/readers';
import { SubcardType } from '../../../foundation/enums/cards';
import type { MessageId } from '../../../foundation/messages/lookup';
import { readDeviceSubcardList, readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../../foundation/types/device';
import { checkCards } from '../device/cardChecks';
import { isCardOnline } from '../device/interfaceTools';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';

/** How many input cards are shown, each by a preset of its own. */
export const AGEING_INPUT_CARDS = 3;

type Cards = readonly Pick<SubcardRecord, 'cardType' | 'slotId' | 'online'>[];

interface SideRule {
  cardType: SubcardType;
  /** The slots of such cards in a description. */
  slotGroup: string;
  firstEmptyId: MessageId;
  gapId: MessageId;
}

const SIDE_RULES: readonly SideRule[] = [
  {
    cardType: SubcardType.Input,
    slotGroup: 'InputCardSlots',
    firstEmptyId: 'production-log37',
    gapId: 'production-log38',
  },
  {
    cardType: SubcardType.Output,
    slotGroup: 'OutputCardSlots',
    firstEmptyId: 'production-log39',
    gapId: 'production-log40',
  },
];

export const listOnlineCards = (cards: Cards, cardType: SubcardType) =>
  cards.filter((card) => card.cardType === cardType && isCardOnline(card));

const listSlots = (description: Description, group: string): number[] =>
  (description?.slot()?.list(group) ?? [])
    .flatMap((entry) => entry.list('Slot'))
    .flatMap((slot) => slot.number('Index') ?? [])
    .sort((a, b) => a - b);

/** The cards of each kind must fill their slots in order, or the cooling does not work as it does for the customer. */
export function findCardFlaw(cards: Cards, description: Description): MessageId | undefined {
  if (listOnlineCards(cards, SubcardType.Input).length < AGEING_INPUT_CARDS) return 'production-log34';
  for (const { cardType, slotGroup, firstEmptyId, gapId } of SIDE_RULES) {
    const filled = listOnlineCards(cards, cardType).map(({ slotId }) => slotId);
    // In a frame whose slots are not described, only gaps can be found.
    const [first, last] = [Math.min(...filled), Math.max(...filled)];
    const known = listSlots(description, slotGroup);
    const slots = known.length > 0 ? known : Array.from({ length: last - first + 1 }, (_, at) => first + at);
    const states = slots.map((slot) => filled.includes(slot));
    if (!states[0]) return firstEmptyId;
    if (states.lastIndexOf(true) > states.indexOf(false) && states.includes(false)) return gapId;
  }
  return undefined;
}

/** Fails the set-up unless the device has the cards that it is aged with. */
export async function checkAgeingCards(run: TestRun<never>): Promise<void> {
  const cards = readDeviceSubcardList(run.sn);
  const inputSlotIdCount = listOnlineCards(cards, SubcardType.Input).length;
  const outputSlotIdCount = listOnlineCards(cards, SubcardType.Output).length;
  if (inputSlotIdCount < AGEING_INPUT_CARDS) run.log('production-log7', { inputSlotIdCount });
  if (outputSlotIdCount === 0) run.log('production-log8', { outputSlotIdCount });
  await checkCards(run);
  // That has read the cards again, and one may have gone without a report.
  const flaw = findCardFlaw(readDeviceSubcardList(run.sn), readDeviceXml(run.sn));
  if (flaw) run.fail(formatProductionText({ id: flaw }));
}

export const nameSlots = (sn: string, slots: readonly number[]) =>
  slots.map((slotId) => getSlotName(slotId, readDeviceXml(sn))).join(', ');
