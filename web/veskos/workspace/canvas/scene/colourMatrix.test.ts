/*
 * Checks how `toColourMatrix` treats a layer record that `makeWhole` has completed from partial
 * data.
 */
import { expect, test } from 'vitest';
import { LAYER } from '../../../api/contract/records/layerShapes';
import { makeWhole } from '../../../api/contract/records/shape';
import type { LayerRecord } from '../../../foundation/types/layer';
import { toColourMatrix } from './colourMatrix';

test('a layer that comes without colour adjustments keeps its colours, and one without a level is at zero there', () => {
  const read = (sent: object) => {
    const { imageQuality } = makeWhole(LAYER, { layerId: 1, ...sent }) as LayerRecord;
    return toColourMatrix({ imageQuality, isMonochrome: false, isInverse: false });
  };
  expect(read({})).toBeUndefined();
  const neutral = { R: 50, G: 50, B: 50, coefficient: 50 };
  // Contrast and brightness are neutral and add no step. The missing saturation counts as 0, so
  // the share is 0 / 50 = 0 and the red row is pure grey.
  const [red] = read({ imageQuality: { contrast: neutral, brightness: neutral } }) ?? [];
  expect(red?.slice(0, 3)).toEqual([0.2126, 0.7152, 0.0722]);
});
