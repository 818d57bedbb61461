/*
 * Checks the ids that flattening builds from a layout.
 */
import { expect, test } from 'vitest';
import { flattenSlotConnectorGroups } from './slotConnectorGroups';

test('a flattened group is named by slot, card and its place', () => {
  const group = { name: 'Input 6', logicGroupIndex: 1, logicGroupType: 2, connectors: [{ type: 6, index: 3 }] };
  // Slot 110 has no card and must add nothing. Index 1 ends the group's id, index 3 the
  // connector's.
  const Slots = [{ index: 110 }, { index: 4, subcard: { modelId: 9, connectorsGroup: [group] } }];
  expect(flattenSlotConnectorGroups({ Slots })).toMatchObject([
    { name: 'Input 6', cardType: 2, subCardIndex: '4-9-1', connectors: [{ type: 6, interfaceId: '4-9-3' }] },
  ]);
});
