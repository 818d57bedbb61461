/*
 * Checks that layerDisplayNumber gives id 0 + 1 = 1 where LayerId is supported, and otherwise the
 * serial 7. Serial is supported in both rows, so LayerId alone decides.
 */
import { expect, it } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { layerDisplayNumber } from './layerNumber';

it.each([
  ['<LayerId Support="1"/><Serial Support="1"/>', 1],
  ['<LayerId Support="0"/><Serial Support="1"/>', 7],
])('a device described by %s calls its first layer %i', (features, number) => {
  const description = describedBy({
    'device/feature.xml': `<Device><Features><Layer>${features}</Layer></Features></Device>`,
  });
  expect(layerDisplayNumber({ layerIdObj: { id: 0 }, serial: 7 }, description)).toBe(number);
});
