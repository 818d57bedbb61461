import { LayerAspectRatio } from '../../foundation/enums/layer';

const FIXED_RATIOS: Readonly<Partial<Record<LayerAspectRatio, number>>> = {
  [LayerAspectRatio.OneToOne]: 1,
  [LayerAspectRatio.FourToThree]: 4 / 3,
  [LayerAspectRatio.ThreeToTwo]: 3 / 2,
  [LayerAspectRatio.SixteenToTen]: 16 / 10,
  [LayerAspectRatio.SixteenToNine]: 16 / 9,
  [LayerAspectRatio.FiveToFour]: 5 / 4,
};

/**
 * Gives the width divided by the height that an aspect ratio mode demands. A mode without a fixed ratio keeps that of
 * the window.
 */
export function getAspectRatioValue(
  mode: LayerAspectRatio,
  width: number,
  height: number,
  sourceWidth?: number,
  sourceHeight?: number,
): number {
  if (mode === LayerAspectRatio.OriginalRatio && sourceWidth && sourceHeight) return sourceWidth / sourceHeight;
  return FIXED_RATIOS[mode] ?? width / height;
}
