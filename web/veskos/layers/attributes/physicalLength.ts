import type { Unit } from '../../../kit/form/section';
import { toPhysicalLength, toPixelLength } from '../../device/geometry/physicalLength';
import type { EditorLayer } from '../editorTypes';
import { findScreenOfLayer } from '../placement/placeLayers';

/** A length across or down a layer. It is shown in the physical units of the screen, if it has them. */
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
