import { expect, it, vi } from 'vitest';
import { logger } from '../../foundation/logging/logger';
import { DeviceXmlReader } from '../utils/xml/readers';
import { readVirtualPixels } from './virtualPixels';

it('reads virtual pixels only from a whole description', () => {
  const node = { Enable: { Value: 0 }, Width: { Value: 100, Coefficient: 2 }, Height: { Value: 50, Coefficient: 3 } };
  expect(readVirtualPixels(new DeviceXmlReader(node))).toEqual({
    enable: 0,
    vW: 100,
    vH: 50,
    realWidth: 200,
    realHeight: 150,
  });
  const logged = vi.spyOn(logger, 'error').mockImplementation(() => {});
  expect(readVirtualPixels(new DeviceXmlReader({ ...node, Height: { Value: 50 } }))).toBeUndefined();
  expect(logged).toHaveBeenCalledOnce();
});
