// The shadow and the mask of a layer, in the form in which they are drawn.

import { RATIO_SCALE } from '../../api/contract/fields';
import type { LayerRecord, LayerShadow } from '../../foundation/types/layer';
import { toCssColour } from '../../foundation/utils/cssColours';

export const toWindowStyle = ({ window, general, color }: LayerShadow) => ({
  ...window,
  enable: general.enable,
  feather: general.feather,
  opacity: color.opacity,
  color: toCssColour(color),
});

/** Gives how much of each side is covered, from 0 to 1. */
export const toEdgeRatios = ({
  topRatio = 0,
  buttomRatio = 0,
  leftRatio = 0,
  rightRatio = 0,
  enable,
}: Partial<LayerRecord['mask']>) => ({
  topRatio: topRatio / RATIO_SCALE,
  bottomRatio: buttomRatio / RATIO_SCALE,
  leftRatio: leftRatio / RATIO_SCALE,
  rightRatio: rightRatio / RATIO_SCALE,
  enable,
});
