import type { Size } from '../../../common/geometry/shapes';
import { ThreeDSourceFormat } from '../../foundation/enums/colour';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import type { ThreeDSource } from '../../foundation/types/interface';
import type { ScreenThreeD } from '../../foundation/types/screenOutput';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

export interface ThreeDInfo {
  presetSource?: ThreeDSource;
  actualSource?: ThreeDSource;
}

export interface SizedSource extends Partial<Size> {
  threeDInfo?: ThreeDInfo;
}

export type ThreeDSwitch = Partial<Pick<ScreenThreeD, 'threeDEnable'>>;

export const resolveThreeDFormat = (preset: ThreeDSourceFormat | undefined, actual: ThreeDSourceFormat | undefined) =>
  (preset === ThreeDSourceFormat.FromInput ? actual : preset) ?? ThreeDSourceFormat.none;

const formatOf = (info: ThreeDInfo | undefined) =>
  resolveThreeDFormat(info?.presetSource?.sourceFormat, info?.actualSource?.sourceFormat);

/** Gives a size. One that is unknown counts as full HD. */
export const getSizeOrDefault = ({ width, height }: Partial<Size>): Size => ({
  width: width || CANVAS_LIMITS.defaultW,
  height: height || CANVAS_LIMITS.defaultH,
});

/**
 * Converts the size of a source for a screen with a physical size. The pixels of such a screen need not be square, and
 * the picture must keep its shape on the wall.
 */
export function inScreenPixels<Source extends SizedSource>(
  source: Source,
  { physicalSize }: Pick<ScreenRecord, 'physicalSize'>,
): Source {
  if (!physicalSize?.enable) return source;
  const { width, height } = getSizeOrDefault(source);
  return { ...source, width: width / physicalSize.scale.width, height: height / physicalSize.scale.height };
}

/**
 * Gives the size of a new layer, which is half as wide and half as high as the picture of its source. On a 3D screen
 * the picture for one eye counts. The result is not rounded.
 */
export function getSourceLayerSize(source: SizedSource, screen?: ThreeDSwitch): { layerW: number; layerH: number } {
  const format = screen?.threeDEnable ? formatOf(source.threeDInfo) : ThreeDSourceFormat.none;
  const { width, height } = getSizeOrDefault(source);
  return {
    layerW: width / (format === ThreeDSourceFormat.sideBySide ? 4 : 2),
    layerH: height / (format === ThreeDSourceFormat.topBottom ? 4 : 2),
  };
}
