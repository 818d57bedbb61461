import { expect, test } from 'vitest';
import { ModelId, NeutralConfigMode } from '../../../foundation/enums/device';
import { DEVICE_FRONT_PICTURES, getDeviceFrontPicture } from './frontPictures';

const sold = (mode: NeutralConfigMode, sn = 'A') => [{ sn, mode }];
const { neutral, custom, factory } = NeutralConfigMode;

test.for([
  [ModelId.Yorv1, sold(custom), undefined],
  [ModelId.Yorv1, sold(neutral), undefined],
  [ModelId.Yorv1, sold(factory), 'Yorv1'],
  [ModelId.Yorv1, sold(neutral, 'B'), 'Yorv1'],
  [ModelId.Yorv1, [], 'Yorv1'],
  [ModelId.Fyrn3, sold(custom), 'Fyrn3'],
  [ModelId.Zoze4Pro, [], 'Zoze4'],
] as const)('model %i that is sold as %j has the plate "%s"', ([model, configs, plate]) => {
  expect(getDeviceFrontPicture(model, 'A', configs)?.plate).toBe(plate);
});

test('a few models have no picture', () => {
  for (const model of [ModelId.Zarn6, ModelId.Gusk, ModelId.OrlanMini]) {
    expect(getDeviceFrontPicture(model, 'A', sold(neutral))).toBeUndefined();
  }
  expect(Object.keys(DEVICE_FRONT_PICTURES)).toHaveLength(35);
});
