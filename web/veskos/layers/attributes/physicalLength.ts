import type { Unit } from '../../../kit/form/section';
import type { EditorLayer } from '../editorTypes';
import { findScreenOfLayer } from '../placement/placeLayers';

/** A length across or down a layer. It is shown in the physical units of the screen, if it has them. */
export function physicalLength(side: 'width' | 'height'): Unit<EditorLayer> {
  const scaleOf = (layer: EditorLayer) => {
    const { enable, scale } = findScreenOfLayer(layer)?.physicalSize ?? {};
    return (enable && scale?.[side]) || 1;
  };
  return {
    // Rounded down, so that the greatest width that can be chosen is not beyond what the device allows.
    toShown: (pixels, layer) => Math.floor(Number((pixels * scaleOf(layer)).toFixed(6))),
    toStored: (shown, layer) => Math.round(shown / scaleOf(layer)),
    step: 1,
  };
}
