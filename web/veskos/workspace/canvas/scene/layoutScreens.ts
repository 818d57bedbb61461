import { clamp } from '../../../../common/clamp';
import { getBoundingRect } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { getCanvasRect } from '../../../device/geometry/outputGeometry';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../foundation/enums/screen';
import { CANVAS_LIMITS } from '../../../foundation/tables/canvasLimits';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { isPvwSceneForScreen } from '../../../layers/screenActivation';
import type { ViewWindow } from './canvasScene';

export type WindowPlace = { screen: ScreenRecord } & Pick<
  ViewWindow,
  'sceneType' | 'bounds' | 'frame' | 'row' | 'column' | 'hasPreview'
>;

const SIZE_FACTOR_RANGE = { min: 0.2, max: 5 };

/** How much larger than the others the operator has drawn a screen. What was stored may be anything. */
export const toSizeFactor = (stored: unknown) =>
  typeof stored === 'number' && Number.isFinite(stored)
    ? clamp(stored, SIZE_FACTOR_RANGE.min, SIZE_FACTOR_RANGE.max)
    : 1;

/** Never empty, so that it can be divided by. */
export function getScreenBounds({ type, canvasInfoList, mosaic }: ScreenRecord): Rectangle {
  const canvases = type === ScreenType.LED ? (canvasInfoList ?? []) : [];
  const bounds = canvases.length > 0 ? getBoundingRect(canvases.map(getCanvasRect)) : mosaic.window;
  if (bounds.width > 0 && bounds.height > 0) return bounds;
  return { x: 0, y: 0, width: CANVAS_LIMITS.defaultW, height: CANVAS_LIMITS.defaultH };
}

/** A column for each screen, with all previews in the upper row and all programmes in the lower. */
export function layoutScreens(screens: readonly ScreenRecord[], sizes: ReadonlyMap<string, unknown>): WindowPlace[] {
  const columns = screens.map((screen) => {
    const { guid, type: screenType, deviceList, preview, physicalSize } = screen;
    const bounds = getScreenBounds(screen);
    const factor = toSizeFactor(sizes.get(guid));
    const stretch = physicalSize?.enable === OnOff.on ? physicalSize.scale : undefined;
    return {
      screen,
      bounds,
      width: bounds.width * factor * (stretch?.width || 1),
      height: bounds.height * factor * (stretch?.height || 1),
      hasPreview: isPvwSceneForScreen({ screenType, device: deviceList[0], preview }),
    };
  });
  const previewHeight = Math.max(0, ...columns.map(({ hasPreview, height }) => (hasPreview ? height : 0)));

  let nextX = 0;
  return columns.flatMap(({ width, height, ...common }, column) => {
    const x = nextX;
    nextX += width;
    const at = (sceneType: RegionFlag, row: number, y: number) => ({
      ...common,
      sceneType,
      row,
      column,
      frame: { x, y, width, height },
    });
    const programme = at(RegionFlag.PGM, previewHeight > 0 ? 1 : 0, previewHeight);
    return common.hasPreview ? [at(RegionFlag.PVW, 0, 0), programme] : [programme];
  });
}
