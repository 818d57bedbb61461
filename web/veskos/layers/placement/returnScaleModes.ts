// A device places a layer by its scale mode, until the layer is moved by hand. A move that is taken back gives the mode
// back too. Otherwise a layer that followed its canvas would lie there as before, but no longer follow.
import { isEqual } from '../../../common/isEqual';
import { LayerScaleMode } from '../../foundation/enums/layer';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { readLayersBack } from '../actions/editRequests';
import { findReferredLayer, type LayerRef, refTo } from '../actions/layerRefs';
import type { EditorLayer } from '../editorTypes';
import type { LayerEdit } from '../history/layerHistory';
import { getLayerSourceSize } from '../lookups/sourceSize';
import { changeScaleModes } from './scaleMode';

export type ScaleModes = ReadonlyMap<LayerRef, LayerScaleMode>;

/** Finds the scale modes of those layers that lie where their mode puts them. */
export const findScaleModes = (layers: readonly EditorLayer[]): ScaleModes =>
  new Map(layers.filter(isPlacedByMode).map((layer) => [refTo(layer), layer.scale.mode]));

/**
 * Whether a layer lies where its scale mode puts it. If not, it has been moved by hand and the report of that is still
 * to come. Its old mode would pull it away.
 */
export function isPlacedByMode(layer: EditorLayer): boolean {
  const { sn, scale, layerIdObj, window } = layer;
  if (scale.mode === LayerScaleMode.custom) return false;
  if (scale.mode === LayerScaleMode.ptp) {
    const { sourceWidth, sourceHeight } = getLayerSourceSize(layer);
    return window.width === sourceWidth && window.height === sourceHeight;
  }
  const screen = readDeviceScreenList(sn).find(({ guid }) => guid === layerIdObj.screenGuid);
  return isEqual(window, screen?.mosaic.window);
}

/** Makes the edit that gives layers of one device their scale modes back. They must lie in their old windows again. */
export const returnScaleModes =
  (sn: string, modes: ScaleModes): LayerEdit =>
  async () => {
    if (modes.size === 0) return { isDone: true };
    // The page may not know yet that the move has ended the modes, and only a change is sent.
    await readLayersBack(sn);
    const layers = [...modes.keys()].flatMap((ref) => findReferredLayer(ref) ?? []);
    return changeScaleModes(layers, (layer) => modes.get(refTo(layer)) ?? layer.scale.mode)();
  };
