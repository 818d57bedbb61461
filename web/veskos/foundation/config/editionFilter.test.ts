import { expect, test } from 'vitest';
import { ModelId } from '../enums/device';
import { filterDevicesByEdition } from './editionFilter';
import { ConfigManage } from './runtimeConfig';

const EVERY_MODEL = Object.values(ModelId).filter((value) => typeof value === 'number');

test.for([
  ['tintaflux', EVERY_MODEL],
  ['vesko', EVERY_MODEL.filter((modelId) => modelId !== ModelId.OrlanMini)],
  ['constructor', []],
] as const)('no device vanishes from the list that the edition %s supports', ([name, kept]) => {
  ConfigManage.getInstance().setConfig({ name });
  const devices = EVERY_MODEL.map((modelId) => ({ modelId }));
  expect(filterDevicesByEdition(devices).map(({ modelId }) => modelId)).toEqual(kept);
});
