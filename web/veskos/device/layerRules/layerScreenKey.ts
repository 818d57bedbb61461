import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';

type LayerPlace = { layerIdObj?: Partial<LayerRecord['layerIdObj']> };

/**
 * Gives the name of the screen that a layer lies on: the screen's guid, or its device and its id there when the layer
 * tells no more. Gives nothing for a layer that lies on no screen.
 */
export function getLayerScreenKey({ layerIdObj: place }: LayerPlace, sn: string): string | undefined {
  if (place?.screenGuid) return place.screenGuid;
  return place?.attachScreenId === undefined ? undefined : `${sn}-${place.attachScreenId}`;
}

/**
 * Gives the layer with the guid of its screen filled in, because some devices name only the screen's id. A layer that
 * has the guid already, or has no screen, stays the same. So does one whose device has not told its screens yet.
 */
export function withScreenGuid<Layer extends LayerRecord>(layer: Layer, sn: string): Layer {
  const { screenGuid: known, attachScreenId } = layer.layerIdObj;
  if (known || attachScreenId === undefined) return layer;
  const screens = readDeviceScreenList(sn);
  if (screens.length === 0) return layer;
  // A screen over several devices has one guid, but an id of its own on each of them.
  const screen = screens.find(({ screenId }) => screenId === attachScreenId);
  const screenGuid = screen?.guid ?? getLayerScreenKey(layer, sn) ?? '';
  return { ...layer, layerIdObj: { ...layer.layerIdObj, screenGuid } };
}
