import type { LayerRecord } from '../../foundation/types/layer';

type LayerPlace = { layerIdObj?: Partial<LayerRecord['layerIdObj']> };

/**
 * The guid of the screen that a layer lies on. Some devices name only the screen's id. The guid then follows from it,
 * because a device's screens are named after the device. Gives nothing for a layer that lies on no screen.
 */
export function getLayerScreenKey({ layerIdObj: place }: LayerPlace, sn: string): string | undefined {
  if (place?.screenGuid) return place.screenGuid;
  return place?.attachScreenId === undefined ? undefined : `${sn}-${place.attachScreenId}`;
}

/** Gives the layer with the guid of its screen filled in. A layer that has it already, or has no screen, stays the same. */
export function withScreenGuid<Layer extends LayerRecord>(layer: Layer, sn: string): Layer {
  const screenGuid = getLayerScreenKey(layer, sn);
  if (layer.layerIdObj?.screenGuid || screenGuid === undefined) return layer;
  return { ...layer, layerIdObj: { ...layer.layerIdObj, screenGuid } };
}
