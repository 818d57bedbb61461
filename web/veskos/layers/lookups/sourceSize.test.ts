import { expect, test } from 'vitest';
import { A, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { getLayerSourceSize } from './sourceSize';

test('a source has its own size, less the crop of the layer, and an unknown one that of the window', async () => {
  const { device } = await startLiveLayers();
  const layer = shown('Presenter');
  const sizeOf = (sourceType: LayerSourceType, sourceId: number, crop = layer.crop) => {
    const source = { ...layer.source, general: { sourceType, sourceId, sourceName: '' } };
    return Object.values(getLayerSourceSize({ ...layer, source, crop }));
  };
  const [picture] = device(A).pictureList;
  const sliver = { ...layer.crop, enable: OnOff.on, widthRatio: 50_000, heightRatio: 1 };

  expect(sizeOf(LayerSourceType.input, 1)).toEqual([1920, 1080]);
  expect(sizeOf(LayerSourceType.input, 1, sliver)).toEqual([960, 64]);
  expect(sizeOf(LayerSourceType.BKG, picture?.pictureId ?? 0)).toEqual([
    picture?.general.width,
    picture?.general.height,
  ]);
  // A device can show only its own share of a screen.
  expect(sizeOf(LayerSourceType.PGM, 1)).toEqual([1920, 1080]);
  expect(sizeOf(LayerSourceType.input, 9999, sliver)).toEqual([480, 270]);
});
