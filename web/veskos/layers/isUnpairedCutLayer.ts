import { LayerTypeBit } from '../foundation/enums/deviceData';
import type { LayerRecord } from '../foundation/types/layer';

/** False only for a cut layer and a fill layer that name each other. The map holds the layers of one device. */
export function isUnpairedCutLayer(layer: LayerRecord, layersById: ReadonlyMap<number, LayerRecord>): boolean {
  if (layer.layerIdObj.type !== LayerTypeBit.cut || !layer.fillId || !layersById.has(layer.layerId)) return true;
  return layersById.get(layer.fillId)?.cutId !== layer.layerId;
}
