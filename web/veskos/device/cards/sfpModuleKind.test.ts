import { expect, test } from 'vitest';
import { SfpModuleKind } from '../../foundation/enums/cards';
import { ModelId } from '../../foundation/enums/device';
import type { SubcardRecord } from '../../foundation/types/device';
import { readSfpModuleKind } from './sfpModuleKind';

test.for([
  [ModelId.Selm1, 99, SfpModuleKind.solderedCXP],
  [ModelId.Selm1, 98, SfpModuleKind.fallback],
  [ModelId.Morv, 99, SfpModuleKind.fallback],
] as const)('model %i with a link card in slot %i has the module kind %i', ([modelId, slotId, kind]) => {
  const card = { modelId: 31104, slotId, boardId: 0 } as SubcardRecord;
  expect(readSfpModuleKind({ modelId, subcards: [card] })).toBe(kind);
});
