// The rules for the order of layers that lie on top of each other. Each device orders only its own layers, separately
// for the preview and the programme of a screen.
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerZOrderType } from '../../foundation/enums/layer';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { getScreenLayers, hasLogoOrLockedLayer } from './layerLookup';

type StackedLayer = OnDevice<Pick<LayerRecord, 'layerId' | 'layerIdObj' | 'zorder' | 'isLock'>>;

const { Forward, Backward, Top, Bottom } = LayerZOrderType;

const OUTSIDE_STACK = [LayerTypeBit.bkg, LayerTypeBit.cut, LayerTypeBit.osd];

/**
 * Lists the layers that are ordered together with this one, from back to front. Backgrounds are left out because they
 * always lie behind, OSD layers because they always lie in front, and cut layers because they stay with their fill
 * layers.
 */
export const getLayerStack = <Layer extends StackedLayer>({ sn, layerIdObj }: StackedLayer, layers: readonly Layer[]) =>
  getScreenLayers(layerIdObj.screenGuid, layers, [layerIdObj.sceneType])
    .filter((layer) => layer.sn === sn && !OUTSIDE_STACK.includes(layer.layerIdObj.type))
    .sort((a, b) => a.zorder - b.zorder);

/** Gives the place of a layer in its stack, counted from 0 at the back. It is -1 for a layer that is in no stack. */
export const getStackPlace = (layer: StackedLayer, layers: readonly StackedLayer[]) =>
  getLayerStack(layer, layers).findIndex(({ layerId }) => layerId === layer.layerId);

export const getPlaceAfterMove = (place: number, count: number, direction: LayerZOrderType) =>
  ({
    [Forward]: Math.min(place + 1, count - 1),
    [Backward]: Math.max(place - 1, 0),
    [Top]: count - 1,
    [Bottom]: 0,
  })[direction];

/**
 * Gives the next move that brings a layer closer to the wanted place. Devices can move a layer only by one place or to
 * either end.
 */
export function getMoveTowards(place: number, count: number, wanted: number): LayerZOrderType {
  if (wanted > place) return wanted === count - 1 ? Top : Forward;
  return wanted === 0 ? Bottom : Backward;
}

/**
 * Lists the moves that the operator cannot choose. Only a single layer can be moved, and only in a direction in which
 * there is another place.
 */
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
