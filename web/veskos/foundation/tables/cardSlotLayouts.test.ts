/*
 * Checks the fixed card layouts by turning each slot into one line of text and comparing it with a
 * written-out line. Layout A is spelled out in full, while C is compared with B except for its
 * last card, which is spelled out too. The text leaves out the interface ids, so these are looked
 * up separately at the end.
 */
import { expect, test } from 'vitest';
import { cardSlotLayouts } from './cardSlotLayouts';

const { cardSlotLayoutA, cardSlotLayoutB, cardSlotLayoutC } = cardSlotLayouts;

/**
 * A slot reads `index:modelId`, then each group as `name(place) type@connector`. The power card
 * has no groups, so only `110:15728640` remains of it.
 */
const describe = ({ Slots }: typeof cardSlotLayoutA) =>
  Slots.map(({ index, subcard }) =>
    [
      `${index}:${subcard.modelId}`,
      ...(subcard.connectorsGroup ?? []).map(
        ({ name, logicGroupIndex, connectors }) =>
          `${name}(${logicGroupIndex}) ${connectors.map(({ type, index: at }) => `${type}@${at}`).join(' ')}`,
      ),
    ].join(', '),
  );

test('the groups of a frame count on from card to card, while the connectors start anew', () => {
  const [power, main, ...others] = describe(cardSlotLayoutA);
  expect(power).toBe('110:15728640');
  expect(main).toBe(
    '100:28943, Input 1(0) 8@0 6@1, Input 2(1) 8@2 6@3, Input 3(2) 8@4 6@5, Input 4(3) 8@6 6@7, ' +
      'MVR(4) 4@8, AUX(5) 4@9 4@10 4@11 4@12',
  );
  expect(others).toEqual([
    '0:15728896, Input 5(0) 8@0 6@1, Input 6(1) 8@2 6@3',
    '1:15728896, Input 7(0) 8@0 6@1, Input 8(1) 8@2 6@3',
    '2:15728897, Output 1(0) 6@0 6@1, Output 2(1) 6@2 6@3, Output 3(2) 6@4 6@5, Output 4(3) 6@6 6@7',
    '3:15728898, Input 9(0) 13@0 13@1, Input 10(1) 13@2 13@3, Input 11(2) 13@4 13@5, Input 12(3) 13@6 13@7, ' +
      'OPT(4) 24@8 24@9 24@10 24@11 24@12 24@13 24@14 24@15',
  ]);
});

test('the DS set differs in its last card alone, and fixed connectors name their card', () => {
  expect(describe(cardSlotLayoutC).slice(0, -1)).toEqual(describe(cardSlotLayoutB).slice(0, -1));
  expect(describe(cardSlotLayoutC).at(-1)).toBe(
    '3:15728933, Input 9(0) 13@0, Input 10(1) 13@1, Input 11(2) 13@2, Input 12(3) 13@3, OUTPUT(4) 13@4, ' +
      'OUTPUT(5) 13@5, OUTPUT(6) 13@6, OUTPUT(7) 13@7, OPT(4) 24@8 24@9 24@10 24@11 24@12 24@13 24@14 24@15',
  );
  // Finds the card by its slot number, not its place in the array: slot 100 stands second.
  const idsOf = (slot: number, group: string) =>
    cardSlotLayoutC.Slots.find(({ index }) => index === slot)
      ?.subcard.connectorsGroup?.find(({ name }) => name === group)
      ?.connectors.map(({ interfaceId }) => interfaceId);
  // An id joins slot, card model and connector number with hyphens.
  expect(idsOf(100, 'MVR')).toEqual(['100-28944-8']);
  expect(idsOf(3, 'OPT')?.at(-1)).toBe('3-15728933-15');
  // Connectors made in pairs carry no id, unlike those fixed to a card.
  expect(idsOf(0, 'Input 5')).toEqual([undefined, undefined]);
});
