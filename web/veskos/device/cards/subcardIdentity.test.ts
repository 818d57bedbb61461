/*
 * Checks which cards are found behind a model in a slot, with one card in slot 6 and two in slot
 * 7.
 */
import { expect, test } from 'vitest';
import { resolveSubcardIdentity } from './subcardIdentity';

const connectors = [{ interfaceId: 101 }] as never;
const OUTPUT = { slotId: 6, modelId: 1, connectors };
const LOWER = { slotId: 7, modelId: 2, version: 'V1.2.0' };
const UPPER = { slotId: 7, modelId: 1, connectors };

test.each([
  ['a card alone in its slot', { slotId: 6, modelId: 1 }, { connectorCard: OUTPUT }],
  ['a card on another', UPPER, { connectorCard: UPPER, processingCard: LOWER }],
  ['the card below', LOWER, { connectorCard: LOWER, processingCard: LOWER }],
  ['a model that is not in the slot', { slotId: 6, modelId: 2 }, undefined],
  ['nothing', undefined, undefined],
])('%s is found', (_name, identity, expected) => {
  // toEqual ignores keys that are undefined, so the lone card's missing processing card need not
  // be named in its row.
  expect(resolveSubcardIdentity(identity, [OUTPUT, LOWER, UPPER])).toEqual(expected);
});
