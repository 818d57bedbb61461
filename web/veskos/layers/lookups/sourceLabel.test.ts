import { expect, test } from 'vitest';
import { A, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { deviceManager } from '../../device/core/DeviceManager';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { SourceReference } from '../../foundation/types/layer';
import { isSourceBackupActive } from './layerPicture';
import { getSourceLabel } from './sourceLabel';

test('a layer names its source by its newest name, also when its device has left out the name or kept an old one', async () => {
  await startLiveLayers();
  const layer = shown('Keynote');
  const read = (sourceType: LayerSourceType, sourceId: number, sourceName = '') =>
    getSourceLabel({ ...layer, source: { ...layer.source, general: { sourceType, sourceId, sourceName } } });
  expect([
    read(LayerSourceType.input, 2),
    read(LayerSourceType.crop, 1001),
    read(LayerSourceType.PGM, 2),
    ...[
      read(LayerSourceType.input, 2, 'Old'),
      read(LayerSourceType.crop, 1001, 'Old'),
      read(LayerSourceType.PVW, 2, 'Old'),
    ],
    read(LayerSourceType.input, 9999, 'Unplugged'),
    read(LayerSourceType.BKG, 2, 'Dusk'),
    read(LayerSourceType.empty, 0),
  ]).toEqual([
    'Camera 2',
    'Speaker close-up',
    'Left wing-PGM',
    'Camera 2',
    'Speaker close-up',
    'Left wing',
    'Unplugged',
    'Dusk',
    'N/A',
  ]);
});

test('a backup runs only where another source was chosen, and a device need not say that none was', async () => {
  await startLiveLayers();
  deviceManager.changeDeviceSection(A, DeviceStoreKey.sourceBackup, (old) => ({
    ...old,
    sourceBackup: { ...old?.sourceBackup, enable: OnOff.on, backup: [] },
  }));
  const layer = shown('Keynote');
  const runs = (primary: SourceReference) => isSourceBackupActive({ ...layer, source: { ...layer.source, primary } });
  const { sourceId, sourceType } = layer.source.general;
  expect([
    runs({ sourceId, sourceType }),
    runs({ sourceId: 0, sourceType: LayerSourceType.empty }),
    runs({ sourceId: sourceId + 1, sourceType }),
  ]).toEqual([false, false, true]);
});
