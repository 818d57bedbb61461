/*
 * Checks when the card of a connector counts as plugged in, including slots where the device
 * reports another card or none.
 */
import { expect, test } from 'vitest';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { BoardModelId } from '../../foundation/enums/device';
import type { SubcardRecord } from '../../foundation/types/device';
import { isPluggedIn } from './cardConnectors';

const { online, pullOut } = SubcardOnlineState;
const [LOWER, UPPER, EMPTY] = [BoardModelId._30982, BoardModelId._31488, BoardModelId._100000];

// In the third row the connector's model is not in the slot, so the state of the card listed there
// decides. With no card at all, the connector counts as plugged in.
test.for([
  ['the card below it is missing', [LOWER, pullOut, UPPER, online], true],
  ['it was pulled off the one below', [LOWER, online, UPPER, pullOut], false],
  ['its slot is reported as empty', [EMPTY, pullOut], false],
  ['the device lists no card there', [], true],
] as const)('the card of a connector when %s: %s', ([, states, isThere]) => {
  // Each list holds pairs of model and state, so even places start a card.
  const cards = states.flatMap((modelId, at) =>
    at % 2 === 0 ? ({ slotId: 3, modelId, online: states[at + 1] } as unknown as SubcardRecord) : [],
  );
  const connector = { modelId: UPPER, interfaceIdObj: { slotId: 3, connectorId: 0 } };
  expect(isPluggedIn(connector, cards)).toBe(isThere);
});
