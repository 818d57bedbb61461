// Each device stacks its own layers of one window of a screen.
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerZOrderType } from '../../foundation/enums/layer';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { getScreenLayers, hasLogoOrLockedLayer } from './layerLookup';

type StackedLayer = OnDevice<Pick<LayerRecord, 'layerId' | 'layerIdObj' | 'zorder' | 'isLock'>>;

const { Forward, Backward, Top, Bottom } = LayerZOrderType;

/** The stack that this layer belongs to, back to front. A background lies behind it, and a cut layer with its fill. */
export const getLayerStack = <Layer extends StackedLayer>({ sn, layerIdObj }: StackedLayer, layers: readonly Layer[]) =>
  getScreenLayers(layerIdObj.screenGuid, layers, [layerIdObj.sceneType])
    .filter((layer) => layer.sn === sn && ![LayerTypeBit.bkg, LayerTypeBit.cut].includes(layer.layerIdObj.type))
    .sort((a, b) => a.zorder - b.zorder);

/** From 0 at the back. -1 for a layer that is in no stack. */
export const getStackPlace = (layer: StackedLayer, layers: readonly StackedLayer[]) =>
  getLayerStack(layer, layers).findIndex(({ layerId }) => layerId === layer.layerId);

export const getPlaceAfterMove = (place: number, count: number, direction: LayerZOrderType) =>
  ({
    [Forward]: Math.min(place + 1, count - 1),
    [Backward]: Math.max(place - 1, 0),
    [Top]: count - 1,
    [Bottom]: 0,
  })[direction];

/** The first of the moves that bring a layer to another place. */
export function getMoveTowards(place: number, count: number, wanted: number): LayerZOrderType {
  if (wanted > place) return wanted === count - 1 ? Top : Forward;
  return wanted === 0 ? Bottom : Backward;
}

/** Exactly one layer is ordered at a time, and only where it has somewhere to go. */
export function getZOrderDisabledItems(
  selectedLayers: readonly StackedLayer[],
  layers: readonly StackedLayer[],
): LayerZOrderType[] {
  const all = [Forward, Backward, Top, Bottom];
  const [layer] = selectedLayers;
  if (!layer || selectedLayers.length > 1 || hasLogoOrLockedLayer(selectedLayers)) return all;
  const [place, count] = [getStackPlace(layer, layers), getLayerStack(layer, layers).length];
  return all.filter((direction) => place < 0 || getPlaceAfterMove(place, count, direction) === place);
}
