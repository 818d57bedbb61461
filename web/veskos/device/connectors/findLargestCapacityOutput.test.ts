/*
 * Checks the choice of the largest capacity, with ids equal to the places in the list.
 */
import { expect, test } from 'vitest';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { findLargestCapacityOutput } from './findLargestCapacityOutput';

// In the second row 255 is left out although it is the highest number, and the first zero wins.
test.each([
  [[0, 2, 1, 2], 1],
  [[0, 255, 0], 0],
  [[255], undefined],
  [[], undefined],
])('of the capacities %j the one at %s is the largest', (capacities, at) => {
  const interfaces = capacities.map(
    (capacity, interfaceId) => ({ interfaceId, auxiliaryInfo: { connectorInfo: { capacity } } }) as InterfaceRecord,
  );
  expect(findLargestCapacityOutput(interfaces)?.interfaceId).toBe(at);
});
