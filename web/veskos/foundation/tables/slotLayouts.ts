// The slots of devices that do not describe them and that have no layout of their cards either.
import { SubcardType } from '../enums/cards';

export interface SlotPlace {
  name: string;
  slotType: SubcardType;
  index: number;
}

const MAIN_SLOT = 100;
const POWER_SLOT = 110;

/**
 * Names count from 1 while indexes count from `first`: `slots(SubcardType.Output, 6, 4, …)` gives
 * Out-1 at index 6 and ends with Out-4 at index 9.
 */
const slots = (slotType: SubcardType, first: number, count: number, nameOf: (number: number) => string): SlotPlace[] =>
  Array.from({ length: count }, (_, at) => ({ name: nameOf(at + 1), slotType, index: first + at }));

/**
 * The main control and the MVR share index 100, so a lookup here needs the slot type besides the
 * index.
 */
export const FIXED_SLOT_LAYOUT: readonly SlotPlace[] = [
  { name: 'MainControl', slotType: SubcardType.Main, index: MAIN_SLOT },
  { name: 'MVR', slotType: SubcardType.MVR, index: MAIN_SLOT },
  { name: 'power', slotType: SubcardType.power, index: POWER_SLOT },
  ...slots(SubcardType.Input, 0, 6, (number) => `In-${number}`),
  ...slots(SubcardType.Output, 6, 4, (number) => `Out-${number}`),
];

/**
 * The five mixed slots share one name, so only their indexes, 0 to 4, tell them apart.
 */
export const MIXED_SLOT_LAYOUT_5141: readonly SlotPlace[] = [
  ...slots(SubcardType.Mix, 0, 5, () => '混合卡槽'),
  { name: 'MainControl', slotType: SubcardType.Main, index: MAIN_SLOT },
];
