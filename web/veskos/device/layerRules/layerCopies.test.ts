/*
 * Checks which layers buildMirroredLayers copies, and the window, flip and name prefix it gives
 * each copy. All originals share one window, so differences between the copies come from their
 * source and flip.
 */
import { expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerCopyType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import { buildMirroredLayers } from './layerCopies';

it('mirrors layers about the centre of their screen', () => {
  const layer = (layerId: number, sourceType: LayerSourceType, flipType?: LayerCopyType) => ({
    sn: 'A',
    layerId,
    layerIdObj: { type: LayerTypeBit.normal },
    source: { general: { sourceType } },
    general: { flipType },
    window: rect(2000, 5, 400, 300),
  });
  const copies = buildMirroredLayers({
    selectLayersModel: [
      layer(1, LayerSourceType.input, LayerCopyType.normal),
      layer(2, LayerSourceType.BKG, LayerCopyType.horizontal),
      layer(3, LayerSourceType.input),
    ],
    namePrefix: 'Layer',
    picturePrefix: 'Image',
    screenX: 1920,
    screenW: 1920,
    setFlipType: LayerCopyType.horizontal,
  });
  // The x is 2 * 1920 + 1920 - 2000 - 400 = 3360. Flips combine by XOR, so a second horizontal
  // flip cancels the first. Layer 3 has no flipType and gets no copy.
  expect(copies).toEqual([
    { sn: 'A', layerId: 1, flipType: 1, window: rect(3360, 5, 400, 300), namePrefix: 'Layer ' },
    { sn: 'A', layerId: 2, flipType: 0, window: rect(3360, 5, 400, 300), namePrefix: 'Image ' },
  ]);
});
