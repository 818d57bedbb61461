import { expect, it } from 'vitest';
import { startModel } from '../../../../tests/support/modelBench';
import { rect } from '../../../../tests/support/rect';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerCopyType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import { buildMirroredLayers, toCopiedLayerRecord } from './layerCopies';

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
  expect(copies).toEqual([
    { sn: 'A', layerId: 1, flipType: 1, window: rect(3360, 5, 400, 300), namePrefix: 'Layer ' },
    { sn: 'A', layerId: 2, flipType: 0, window: rect(3360, 5, 400, 300), namePrefix: 'Image ' },
  ]);
});

it('gives a copy its own id and window, and none of the resources of its original', () => {
  const original = startModel().device('SIM30006A').layerList[0];
  if (!original) throw new Error('The device has no layer.');
  const general = { ...original.general, resource: 1, flipType: LayerCopyType.vertical };
  const layer = Object.freeze({ ...original, general: Object.freeze(general) });
  const window = rect(1, 2, 300, 400);
  expect(toCopiedLayerRecord(layer, {}, 99)).toEqual({ ...layer, layerId: 99, general: { ...general, resource: 0 } });
  expect(toCopiedLayerRecord(layer, { window, flipType: LayerCopyType.normal }, 99)).toMatchObject({
    window,
    general: { flipType: LayerCopyType.normal },
  });
});
