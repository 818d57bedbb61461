import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { withDefaults } from './withDefaults';

const DEFAULTS = { 'Contrast.Coefficient.Min': 0, 'Contrast.Coefficient.Max': 100 };

test('a description is completed where the device says nothing, and left alone where it does', () => {
  const read = (content: string) =>
    withDefaults(
      describedBy({
        [`device/layer_${LayerTypeBit.normal}.xml`]: `<Device><Layers><Layer>${content}</Layer></Layers></Device>`,
      })
        .layer(LayerTypeBit.normal)
        ?.child('ImageQuality'),
      DEFAULTS,
    );
  const described = read('<ImageQuality><Contrast><Coefficient Max="50"/></Contrast></ImageQuality>');
  expect(described?.child('Contrast.Coefficient')?.number('Max')).toBe(50);
  expect(described?.child('Contrast.Coefficient')?.number('Min')).toBe(0);
  expect(described?.child('Hue')).toBeUndefined();
  const sparse = read('<ImageQuality><Hue Max="360"/></ImageQuality>');
  expect(sparse?.child('Contrast')?.child('Coefficient')?.number('Max')).toBe(100);
  expect(read('<ImageQuality Support="0"/>')?.child('Contrast')).toBeUndefined();
});
