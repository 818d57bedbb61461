import { LayerTypeBit } from '../../foundation/enums/deviceData';
import type { LayerRecord } from '../../foundation/types/layer';

/**
 * Says whether a layer stands without a partner. The answer is false only for a cut layer and a fill layer that name
 * each other. `layersById` holds the layers of one device.
 */
export function isUnpairedCutLayer(layer: LayerRecord, layersById: ReadonlyMap<number, LayerRecord>): boolean {
  if (layer.layerIdObj.type !== LayerTypeBit.cut || !layer.fillId || !layersById.has(layer.layerId)) return true;
  return layersById.get(layer.fillId)?.cutId !== layer.layerId;
}
