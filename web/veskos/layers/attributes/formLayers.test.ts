import { expect, test } from 'vitest';
import { shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { rect } from '../../../../tests/support/rect';
import { deviceManager } from '../../device/core/DeviceManager';
import { AspectLock, LayerAspectRatio } from '../../foundation/enums/layer';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { toFormLayer } from './formLayers';

test('a layer that is locked to the shape of its source keeps the shape that is shown while that has no signal', async () => {
  await startLiveLayers();
  const aspectRatio = { aspectRatio: LayerAspectRatio.OriginalRatio, locked: AspectLock.lock };
  const layer = { ...shown('Keynote'), aspectRatio, window: rect(0, 0, 400, 400) };
  const screen = {
    mosaic: { window: rect(0, 0, 3840, 1080) },
    physicalSize: { enable: 1, scale: { width: 1, height: 2 } },
  };
  expect(toFormLayer(layer, screen).lockedRatio).toBeCloseTo(16 / 9);
  deviceManager.changeDeviceSection(layer.sn, DeviceStoreKey.interfaceList, (old) =>
    old?.map((input) => ({ ...input, actualThumbTiming: { ...input.actualThumbTiming, width: 0, height: 0 } })),
  );
  expect(toFormLayer(layer, screen).lockedRatio).toBe(0.5);
});
