import type { Size } from '../../../common/geometry/shapes';
import { RATIO_SCALE } from '../../api/contract/fields';
import type { CropRatios } from '../../foundation/types/source';

/** Gives the size of the part that a crop takes of a picture. No side is shorter than `least`. */
export const cropSize = ({ width, height }: Size, { widthRatio, heightRatio }: CropRatios, least: number): Size => ({
  width: Math.max(Math.round((width * widthRatio) / RATIO_SCALE), least),
  height: Math.max(Math.round((height * heightRatio) / RATIO_SCALE), least),
});
