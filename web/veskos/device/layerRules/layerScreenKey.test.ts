/*
 * Checks the fallback from guid to device and screen id: an empty guid counts as none, but the id
 * 0 is valid.
 */
import { expect, test } from 'vitest';
import { getLayerScreenKey } from './layerScreenKey';

test.each([
  [{ layerIdObj: { screenGuid: 'g1', attachScreenId: 3 } }, 'g1'],
  [{ layerIdObj: { screenGuid: '', attachScreenId: 3 } }, 'S1-3'],
  [{ layerIdObj: { attachScreenId: 0 } }, 'S1-0'],
  [{ layerIdObj: {} }, undefined],
  [{}, undefined],
])('a layer with %j lies on screen %s', (layer, guid) => {
  expect(getLayerScreenKey(layer, 'S1')).toBe(guid);
});
