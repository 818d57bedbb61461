// Layers as they would be after a change, for the question whether they fit.
import type { Rectangle } from '../../../common/geometry/shapes';
import { getCutWindow } from '../../device/layerRules/cutCompanions';
import { toCopiedLayerRecord } from '../../device/layerRules/layerCopies';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import { isOnValue } from './layerReading';

/** The changes of an edit, by the ids of the layers. */
type ById<Change> = ReadonlyMap<number, Change>;

/** The distance between the ids that are made up here. It leaves room for the two layers of a pair. */
const PAIR_STEP = 10;

/**
 * Gives the copies of these layers at their new places. They have no ids yet, except for a cut layer and its fill
 * layer, which name each other.
 */
export function buildAssessLayers(
  layers: readonly LayerRecord[],
  changes: ById<{ window: Rectangle; flipType?: number }>,
): LayerRecord[] {
  const copy = (layer: LayerRecord, id: number) => toCopiedLayerRecord(layer, changes.get(layer.layerId) ?? {}, id);
  const isPairedFill = ({ layerIdObj, cutFill }: LayerRecord) =>
    layerIdObj.type === LayerTypeBit.fill && isOnValue(cutFill?.enable);
  const paired = new Set(layers.filter(isPairedFill).map(({ layerId }) => layerId));
  return layers
    .filter(({ layerIdObj, fillId }) => layerIdObj.type !== LayerTypeBit.cut || !paired.has(fillId))
    .flatMap((layer, at) => {
      if (!paired.has(layer.layerId)) return [copy(layer, 0)];
      const cut = layers.find(({ fillId }) => fillId === layer.layerId);
      if (!cut) return [layer];
      const [cutId, fillId] = [(at + 1) * PAIR_STEP + 1, (at + 1) * PAIR_STEP + 2];
      return [
        { ...copy(cut, cutId), fillId },
        { ...copy(layer, fillId), cutId },
      ];
    });
}

/** Puts new sources on these layers. Nothing of an old one stays, since its connector may take other resources. */
export const withSourceOf = (
  layers: readonly LayerRecord[],
  changes: ById<{ source: { general: SourceReference } }>,
): LayerRecord[] =>
  layers.map((layer) => {
    const next = changes.get(layer.layerId)?.source.general;
    const general = next ? { sourceName: '', ...next } : layer.source.general;
    return { ...layer, source: { ...layer.source, general, primary: general } };
  });

/** Moves the cut layers along with these fill layers. */
export const withCutWindowsOf = (
  fills: readonly LayerRecord[],
  layers: readonly LayerRecord[],
  changes: ById<{ cutFill?: { relative?: Rectangle } }>,
): LayerRecord[] =>
  layers.map((layer) => {
    const fill = fills.find(({ cutId }) => cutId > 0 && cutId === layer.layerId);
    const relative = changes.get(layer.layerId)?.cutFill?.relative;
    return fill && relative ? { ...layer, window: getCutWindow(fill.window, relative) } : layer;
  });
