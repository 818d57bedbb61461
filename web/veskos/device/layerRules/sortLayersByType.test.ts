/*
 * Checks the key order on a mixed list of layers, written as type and serial.
 */
import { expect, test } from 'vitest';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { sortLayersByType } from './sortLayersByType';

test('layers are ordered for their keys', () => {
  const layers = ['normal 3', 'bkg 0', 'aux 2', 'aux 1', 'cut 2', 'normal 1', 'osd 1', 'fill 2', 'logo 1'].map(
    (name) => {
      const [type, serial] = name.split(' ');
      return { name, serial: Number(serial), layerIdObj: { type: LayerTypeBit[type as keyof typeof LayerTypeBit] } };
    },
  );
  // Fill and normal layers share one sorted list, so fill 2 lands between normal 1 and normal 3.
  expect(String(sortLayersByType(layers).map(({ name }) => name))).toBe(
    'bkg 0,normal 1,fill 2,normal 3,aux 1,aux 2,logo 1,osd 1',
  );
});
