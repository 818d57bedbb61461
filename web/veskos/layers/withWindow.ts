import type { Rectangle } from '../../common/geometry/shapes';
import { RATIO_SCALE } from '../api/contract/fields';
import { mergeReported } from '../device/reports/mergeReported';
import type { LayerMask, LayerRecord } from '../foundation/types/layer';

/**
 * Gives the layer with another window. Devices report the window alone, so what depends on it is worked out here: the
 * mask keeps its proportions, and an OSD picture fills the window.
 */
export const withWindow = (layer: LayerRecord, window: Rectangle): LayerRecord =>
  mergeReported(layer, {
    window,
    mask: layer.mask && maskRatiosToPixels(layer.mask, window),
    osd: layer.osd?.osdInfo.picture && { osdInfo: { picture: { position: window } } },
  });

function maskRatiosToPixels(mask: LayerMask, { width, height }: Rectangle) {
  const share = (ratio: number, length: number) => Math.round((ratio * length) / RATIO_SCALE);
  return {
    top: share(mask.topRatio, height),
    buttom: share(mask.buttomRatio, height),
    left: share(mask.leftRatio, width),
    right: share(mask.rightRatio, width),
  };
}
