import type { Rectangle } from '../../../common/geometry/shapes';
import { RATIO_SCALE } from '../../api/contract/fields';
import type { EchoLayoutEntry } from '../../foundation/types/echo';
import type { SourceReference } from '../../foundation/types/layer';
import type { CropRatios } from '../../foundation/types/source';

/** The part of a preview stream that shows a source, in its pixels. */
export const findEchoWindow = (layout: readonly EchoLayoutEntry[], { sourceType, sourceId }: SourceReference) =>
  layout.find(({ source }) => source.sourceType === sourceType && source.sourceId === sourceId)?.window;

export const cutOut = ({ x, y, width, height }: Rectangle, crop: CropRatios): Rectangle => ({
  x: x + (width * crop.xRatio) / RATIO_SCALE,
  y: y + (height * crop.yRatio) / RATIO_SCALE,
  width: (width * crop.widthRatio) / RATIO_SCALE,
  height: (height * crop.heightRatio) / RATIO_SCALE,
});
