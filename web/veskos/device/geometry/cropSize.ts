import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { RATIO_SCALE } from '../../api/contract/fields';
import type { CropRatios } from '../../foundation/types/source';

/** Gives the size of the part that a crop takes of a picture. No side is shorter than `least`. */
export const cropSize = ({ width, height }: Size, { widthRatio, heightRatio }: CropRatios, least: number): Size => ({
  width: Math.max(Math.round((width * widthRatio) / RATIO_SCALE), least),
  height: Math.max(Math.round((height * heightRatio) / RATIO_SCALE), least),
});

/**
 * Gives the crop that takes this part of a picture. The edges are rounded, not the sizes, so that one which ends at the
 * border does not pass it.
 */
export function toCropRatios({ x, y, width, height }: Rectangle, picture: Size): CropRatios {
  const across = (pixels: number) => Math.round((pixels / picture.width) * RATIO_SCALE);
  const down = (pixels: number) => Math.round((pixels / picture.height) * RATIO_SCALE);
  const [xRatio, yRatio] = [across(x), down(y)];
  return { xRatio, yRatio, widthRatio: across(x + width) - xRatio, heightRatio: down(y + height) - yRatio };
}
