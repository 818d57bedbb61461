/*
 * Checks which source wins when a model name is chosen: the neutral mode, then a DS card, then the
 * owner's name and last the model's own.
 */
import { expect, test } from 'vitest';
import { ModelId, NeutralConfigMode } from '../../foundation/enums/device';
import { getDeviceModelDisplayName } from './deviceModelName';

const { neutral, custom } = NeutralConfigMode;
/**
 * DS must stand as a word of its own, so 'DSP card' does not count.
 */
const DS = [{ name: 'SDI input DS' }];
const PLAIN = [{ name: 'DSP card' }];

test.for([
  [{ subcards: PLAIN }, { sn: 'B', mode: neutral }, 'Fyrn2'],
  [{ subcards: DS }, { sn: 'A', mode: neutral }, 'Fyrn2-Z'],
  [{ subcards: DS }, { sn: 'A', mode: custom, modelName: 'Own' }, 'Fyrn2-DS'],
  [{ subcards: DS, virtualDeviceSubcards: PLAIN }, { sn: 'A', mode: custom, modelName: 'Own' }, 'Own'],
  [{ modelId: ModelId.Gusk }, { sn: 'A', mode: neutral }, ''],
] as const)('%j with %j is called "%s"', ([fields, entry, name]) => {
  // An entry for B does not apply to device A, which keeps its plain name.
  expect(getDeviceModelDisplayName({ sn: 'A', modelId: ModelId.Fyrn2, ...fields }, [entry])).toBe(name);
});

test('a device that says under whose name it is sold is called so everywhere', () => {
  const device = { modelId: ModelId.Yorv1, neutral: { mode: neutral, modelName: '' } };
  // No list is passed, so the device's own `neutral` field serves as its entry.
  expect(getDeviceModelDisplayName({ sn: 'A', ...device })).toBe('Yorv1-Z');
});
