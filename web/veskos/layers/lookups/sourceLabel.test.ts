import { expect, test } from 'vitest';
import { shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { LayerSourceType } from '../../foundation/enums/source';
import { getSourceLabel } from './sourceLabel';

test('a layer names its source, also when its device has left out the name', async () => {
  await startLiveLayers();
  const layer = shown('Keynote');
  const read = (sourceType: LayerSourceType, sourceId: number, sourceName = '') =>
    getSourceLabel({ ...layer, source: { ...layer.source, general: { sourceType, sourceId, sourceName } } });
  expect([
    read(LayerSourceType.input, 2),
    read(LayerSourceType.crop, 1001),
    read(LayerSourceType.PGM, 2),
    read(LayerSourceType.BKG, 2, 'Dusk'),
    read(LayerSourceType.empty, 0),
  ]).toEqual(['Camera 2', 'Speaker close-up', 'Left wing-PGM', 'Dusk', 'N/A']);
});
