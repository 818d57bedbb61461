import { expect, it } from 'vitest';
import { SubcardType } from '../../foundation/enums/cards';
import { nameCardsWithSerial } from './cardNames';

it('numbers only the cards that share their type, in the order of their slots', () => {
  const cards = Object.freeze([
    { slotId: 10, cardType: SubcardType.Input },
    { slotId: 4, cardType: SubcardType.Output },
    { slotId: 1, cardType: SubcardType.Input },
  ]);
  expect(nameCardsWithSerial(cards, '-', true).map(({ name }) => name)).toEqual(['IN-2', 'OUT', 'IN-11']);
});
