/*
 * Checks the names of cards and slots against small XML descriptions, or none, without starting a
 * page. One function numbers cards by type and slot, others read the description, and the second
 * test expects the same name from both ways.
 */
import { expect, it } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { SubcardType } from '../../foundation/enums/cards';
import { nameCardsWithSerial } from './cardNames';
import { getSlotName, getSubcardDisplayName } from './describedCardNames';

it('numbers only the cards that share their type, in the order of their slots', () => {
  // Frozen, so sorting the given list in place would throw. Slots 1 and 10 become 2 and 11,
  // because numbers start at one.
  const cards = Object.freeze([
    { slotId: 10, cardType: SubcardType.Input },
    { slotId: 4, cardType: SubcardType.Output },
    { slotId: 1, cardType: SubcardType.Input },
  ]);
  expect(nameCardsWithSerial(cards, undefined, '-', true).map(({ name }) => name)).toEqual(['IN-2', 'OUT', 'IN-11']);
});

it('counts the cards that come after the inputs from the first slot for an output', () => {
  const description = describedBy({
    'device/slot.xml':
      '<Device><Slots><OutputCardSlots><Slot Index="6"/><Slot Index="7"/><Subcards/></OutputCardSlots></Slots></Device>',
  });
  const { Input, Output } = SubcardType;
  // The cards lie in slots 4 to 7. Inputs count from slot 0, so 4 gives 5. Outputs count from slot
  // 6, so 7 gives 7 - 6 + 1 = 2.
  const cards = [Input, Input, Output, Output].map((cardType, at) => ({ slotId: at + 4, cardType }));
  expect(nameCardsWithSerial(cards, description, ' ', true).map(({ name }) => name)).toEqual([
    ...['IN 5', 'IN 6'],
    ...['OUT 1', 'OUT 2'],
  ]);
  expect(getSlotName(7, description)).toBe('OUT 2');
});

it('names a card as its device describes it, in the languages that the description has', () => {
  const slots = '<Slot Index="3"/><Subcards><Subcard ModelId="30976"/></Subcards>';
  const description = describedBy({
    'device/slot.xml': `<Device><Slots><InputCardSlots>${slots}</InputCardSlots></Slots></Device>`,
    'subcard/inputcard/30976.xml': '<Subcards><Subcard><Name en="Input card" zh_CN="输入卡"/></Subcard></Subcards>',
  });
  const nameOf = (locale: string, modelId = 30976, slotId = 3) =>
    getSubcardDisplayName({ modelId, slotId }, description, locale);
  // `zh-TW` is mapped to the `zh_CN` name, and `ko-KR`, which has no mapping, falls back to it.
  expect(['en-US', 'zh-CN', 'zh-TW', 'ko-KR'].map((locale) => nameOf(locale))).toEqual([
    'IN 4 · Input card',
    ...Array(3).fill('IN 4 · 输入卡'),
  ]);
  // Both parts fall back separately: an undescribed model gives its id and slot, and the
  // undescribed slot 9 gives 9 + 1.
  expect([nameOf('en-US', 1234), nameOf('en-US', 1234, 9)]).toEqual(['IN 4 · subcard-1234-3', '10 · subcard-1234-9']);
  expect(getSubcardDisplayName(undefined, description, 'en-US')).toBe('--');
});
