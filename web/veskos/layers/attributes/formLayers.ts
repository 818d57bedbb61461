import type { Size } from '../../../common/geometry/shapes';
import { getAspectRatioValue } from '../../device/geometry/aspectRatio';
import { AspectLock, type LayerAspectRatio } from '../../foundation/enums/layer';
import type { EditorLayer } from '../editorTypes';
import { getLayerSourceSize } from '../lookups/sourceSize';
import { layerMayLeaveScreen } from '../placement/placeLayers';
import { type FormLayer, type FormScreen, toShownWindow } from './positionFields';

/** Width by height of a layer in that mode. A mode that fixes none keeps the given shape. */
export function getLayerAspectValue(layer: EditorLayer, mode: LayerAspectRatio, { width, height }: Size): number {
  const { sourceWidth, sourceHeight } = getLayerSourceSize(layer);
  return getAspectRatioValue(mode, width || 1, height || 1, sourceWidth, sourceHeight);
}

export function toFormLayer(layer: EditorLayer, screen: FormScreen): FormLayer {
  const { layerId, sn, window, aspectRatio } = layer;
  const lockedRatio =
    aspectRatio.locked === AspectLock.lock
      ? getLayerAspectValue(layer, aspectRatio.aspectRatio, toShownWindow(window, screen))
      : undefined;
  return { layerId, sn, window, lockedRatio, mayLeaveScreen: layerMayLeaveScreen(layer) };
}
