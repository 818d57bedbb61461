import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { buildLayerImageQualityRequest, getLayerTypeXmlList, mergeImageQualityFeatures } from './layerImageQuality';

test('each type of layer is described once, in the order in which it occurs', () => {
  const ofType = (type?: LayerTypeBit) => ({ layerIdObj: { type } });
  const layers = [LayerTypeBit.normal, undefined, LayerTypeBit.normal, LayerTypeBit.logo].map(ofType);
  const xml = `<Device><Layers><Layer Roam="1"/></Layers></Device>`;
  const description = describedBy({ [`device/layer_${LayerTypeBit.normal}.xml`]: xml });
  const list = getLayerTypeXmlList(description, layers);
  expect(list.map(({ layerType, layerXmlObj }) => [layerType, layerXmlObj?.number('Roam')])).toEqual([
    [LayerTypeBit.normal, 1],
    [LayerTypeBit.logo, undefined],
  ]);
  expect(getLayerTypeXmlList(undefined, layers).map(({ layerXmlObj }) => layerXmlObj)).toEqual([undefined, undefined]);
});

test('several descriptions have in common what all of them allow', () => {
  const wide = { Support: 1, Hue: { Min: -180, Max: 180, Value: 0 }, Contrast: { R: { Min: 0, Max: 100, Value: 80 } } };
  const narrow = { Hue: { Min: 10, Max: 200, Value: 10 }, Contrast: { R: { Min: 0, Max: 50, Value: 25 } } };
  expect(mergeImageQualityFeatures([wide, narrow])).toEqual({
    Support: 0,
    Hue: { Min: 10, Max: 180, Value: 10 },
    Contrast: { R: { Min: 0, Max: 50, Value: 50 } },
  });
  const [single] = [mergeImageQualityFeatures([wide])];
  expect(single).toEqual(wide);
  expect(single).not.toBe(wide);
  expect(mergeImageQualityFeatures([])).toBeUndefined();
});

test('a change leaves every other value of each layer as it is', () => {
  const contrast = { R: 1, G: 2, B: 3, coefficient: 4 };
  const imageQuality = { contrast, brightness: contrast, saturation: 5, hue: 6 };
  const layers = [{ layerId: 7, imageQuality, zorder: 1 }, { layerId: 8, zorder: 2 }, { zorder: 3 }];
  const { requestParams, changedLayers } = buildLayerImageQualityRequest(layers, { contrast: { G: 9 }, hue: 0 });
  expect(requestParams).toEqual([
    { layerId: 7, imageQuality: { ...imageQuality, contrast: { ...contrast, G: 9 }, hue: 0 } },
    { layerId: 8, imageQuality: { contrast: { G: 9 }, hue: 0 } },
  ]);
  expect(changedLayers.map(({ zorder }) => zorder)).toEqual([1, 2]);
});
