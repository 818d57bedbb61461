import type { Size } from '../../../common/geometry/shapes';
import { getAspectRatioValue } from '../../device/geometry/aspectRatio';
import { type FormLayer, type FormScreen, toShownWindow } from '../../device/geometry/positionFields';
import { AspectLock, type LayerAspectRatio } from '../../foundation/enums/layer';
import type { EditorLayer } from '../editorTypes';
import { findShownSize } from '../lookups/sourceSize';
import { layerMayLeaveScreen } from '../placement/placeLayers';
import { isPictureOsdLayer } from './osdPicture';

/**
 * Gives the ratio of width to height that a layer has in this mode. The shape of the given size is kept in a mode
 * without a fixed ratio, and while the source has no known size, as without a signal.
 */
export function getLayerAspectValue(layer: EditorLayer, mode: LayerAspectRatio, { width, height }: Size): number {
  const shown = findShownSize(layer);
  return getAspectRatioValue(mode, width || 1, height || 1, shown?.width, shown?.height);
}

export function toFormLayer(layer: EditorLayer, screen: FormScreen): FormLayer {
  const { layerId, sn, window, aspectRatio } = layer;
  const lockedRatio =
    aspectRatio.locked === AspectLock.lock
      ? getLayerAspectValue(layer, aspectRatio.aspectRatio, toShownWindow(window, screen))
      : undefined;
  const leastSide = isPictureOsdLayer(layer) ? 1 : undefined;
  return { layerId, sn, window, lockedRatio, leastSide, mayLeaveScreen: layerMayLeaveScreen(layer) };
}
