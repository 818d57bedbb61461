import type { Unit } from '../../../kit/form/section';
import { toPhysicalLength, toPixelLength } from '../../device/geometry/physicalLength';
import type { EditorLayer } from '../editorTypes';
import { findScreenOfLayer } from '../placement/placeLayers';

/**
 * Makes the unit of a length across or down a layer. It is that of the screen's physical size, if the screen has one.
 */
export function physicalLength(side: 'width' | 'height'): Unit<EditorLayer> {
  const scaleOf = (layer: EditorLayer) => {
    const { enable, scale } = findScreenOfLayer(layer)?.physicalSize ?? {};
    return (enable && scale?.[side]) || 1;
  };
  return {
    toShown: (pixels, layer) => toPhysicalLength(pixels, scaleOf(layer)),
    toStored: (shown, layer) => toPixelLength(shown, scaleOf(layer)),
    step: 1,
  };
}
