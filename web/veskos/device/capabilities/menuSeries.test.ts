import { expect, test, vi } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { resolveMenuSeries } from './menuSeries';

vi.mock('../../foundation/logging/logger');

test('the menu goes by the model, and a model without one is told', () => {
  const models = [ModelId.Yorv1, ModelId.Fyrn3, ModelId.Zoze5, ModelId.Zarn1, 1 as ModelId];
  expect(models.map(resolveMenuSeries)).toEqual(['twoinone', 'switcher', 'splicer', undefined, undefined]);
  expect(vi.mocked(logger.warn).mock.calls.map(([text]) => text)).toEqual([
    '[menuLoader] device series unmatched',
    '[menuLoader] device name missing',
  ]);
});
