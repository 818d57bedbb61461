// How far a layer may be moved and sized by a desk's control. A layer that is confined stays inside its screen.
import { CANVAS_EXTENT, LAYER_WINDOW_BOUNDS } from '../../foundation/tables/canvasLimits';

export interface LayerRange {
  min: number;
  max: number;
  /** The highest value that is possible at all, whatever the layer's other values are. */
  presetMax: number;
}

const { minw, minh, maxw, maxh } = LAYER_WINDOW_BOUNDS;

const rangePosition = (extent: number, least: number) => (size: number, screenSize: number, isConfined: boolean) =>
  isConfined
    ? { min: 0, max: screenSize - size, presetMax: screenSize }
    : {
        min: Math.floor(-(extent - screenSize) / 2),
        max: Math.floor((extent + screenSize) / 2 - size),
        presetMax: Math.floor((extent + screenSize) / 2 - least),
      };

const rangeSize = (min: number, most: number) => (position: number, screenSize: number, isConfined: boolean) =>
  isConfined ? { min, max: screenSize - position, presetMax: screenSize } : { min, max: most, presetMax: most };

type GetRange = (other: number, screenSize: number, isConfined: boolean) => LayerRange;

export const layerXRange: GetRange = rangePosition(CANVAS_EXTENT.w, minw);
export const layerYRange: GetRange = rangePosition(CANVAS_EXTENT.h, minh);
export const layerWidthRange: GetRange = rangeSize(minw, maxw);
export const layerHeightRange: GetRange = rangeSize(minh, maxh);
