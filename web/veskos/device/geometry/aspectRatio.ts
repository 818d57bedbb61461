import { AspectLock, LayerAspectRatio } from '../../foundation/enums/layer';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { findLayer } from '../layerRules/layerLookup';

const FIXED_RATIOS: Readonly<Partial<Record<LayerAspectRatio, number>>> = {
  [LayerAspectRatio.OneToOne]: 1,
  [LayerAspectRatio.FourToThree]: 4 / 3,
  [LayerAspectRatio.ThreeToTwo]: 3 / 2,
  [LayerAspectRatio.SixteenToTen]: 16 / 10,
  [LayerAspectRatio.SixteenToNine]: 16 / 9,
  [LayerAspectRatio.FiveToFour]: 5 / 4,
};

/** Width by height. A mode that fixes none keeps the shape that the window has. */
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

/** Nothing when no layer has its shape locked. */
export function getLockedAspectRatioRange(
  layers: readonly OnDevice<Pick<LayerRecord, 'layerId' | 'aspectRatio' | 'window'>>[] | undefined,
  sourceSizes: readonly OnDevice<{ layerId: number; sourceWidth: number; sourceHeight: number }>[],
): { min: number; max: number } | undefined {
  const ratios = (layers ?? [])
    .filter(({ aspectRatio }) => aspectRatio.locked === AspectLock.lock)
    .map((layer) => {
      const { sourceWidth, sourceHeight } = findLayer(sourceSizes, layer) ?? {};
      const { width, height } = layer.window;
      return getAspectRatioValue(layer.aspectRatio.aspectRatio, width, height, sourceWidth, sourceHeight);
    });
  return ratios.length > 0 ? { min: Math.min(...ratios), max: Math.max(...ratios) } : undefined;
}
