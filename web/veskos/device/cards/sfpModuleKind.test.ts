/*
 * Checks how the kind of module follows from the device's model and from one card in its list.
 */
import { expect, test } from 'vitest';
import { SfpModuleKind } from '../../foundation/enums/cards';
import { ModelId } from '../../foundation/enums/device';
import type { SubcardRecord } from '../../foundation/types/device';
import { readSfpModuleKind } from './sfpModuleKind';

test.for([
  [ModelId.Selm1, 99, 1, SfpModuleKind.pluggableCXP],
  [ModelId.Selm1, 99, 0, SfpModuleKind.solderedCXP],
  [ModelId.Selm1, 99, undefined, SfpModuleKind.solderedCXP],
  [ModelId.Selm1, 98, 0, SfpModuleKind.fallback],
  [ModelId.Morv, 99, 0, SfpModuleKind.fallback],
] as const)('model %i with a link card in slot %i and board %s has the module kind %i', (row) => {
  const [modelId, slotId, boardId, kind] = row;
  // The card's model stays fixed, so only slot and board vary. Slot 98 misses the link card's slot
  // 99, which gives the fallback.
  const card = { modelId: 31104, slotId, boardId } as SubcardRecord;
  expect(readSfpModuleKind({ modelId, subcards: [card] })).toBe(kind);
});
