import { clamp } from '../../../../common/clamp';
import { getBoundingRect } from '../../../../common/geometry/rectangles';
import type { Point, Rectangle, Size } from '../../../../common/geometry/shapes';
import { getResponsiveScale } from '../../../../common/geometry/viewport';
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

/** The gap between two windows. It holds the titles and the resize grips, so it keeps its size at any zoom. */
export const GAP_PX: Point = { x: 44, y: 44 };

const SIZE_FACTOR_RANGE = { min: 0.2, max: 5 };

/** Gives how much larger than the others the operator has drawn a screen. What was stored may be anything. */
export const toSizeFactor = (stored: unknown) =>
  typeof stored === 'number' && Number.isFinite(stored)
    ? clamp(stored, SIZE_FACTOR_RANGE.min, SIZE_FACTOR_RANGE.max)
    : 1;

/** Gives the area of a screen. It is never empty, so that it can be divided by. */
export function getScreenBounds({ type, canvasInfoList, mosaic }: ScreenRecord): Rectangle {
  const canvases = type === ScreenType.LED ? (canvasInfoList ?? []) : [];
  const bounds = canvases.length > 0 ? getBoundingRect(canvases.map(getCanvasRect)) : mosaic.window;
  if (bounds.width > 0 && bounds.height > 0) return bounds;
  return { x: 0, y: 0, width: CANVAS_LIMITS.defaultW, height: CANVAS_LIMITS.defaultH };
}

interface Column extends Size {
  screen: ScreenRecord;
  bounds: Rectangle;
  hasPreview: boolean;
}

/**
 * Lays screens out side by side, in as many tiers as let them be drawn largest in `view`. In a tier all previews form
 * the upper row and all programmes the lower.
 */
export function layoutScreens(
  screens: readonly ScreenRecord[],
  sizes: ReadonlyMap<string, unknown>,
  view: Size,
): WindowPlace[] {
  // The tiers are found as if all screens had their normal size: drawing one larger must not move the others to another
  // tier under the operator's hand.
  const equal = screens.map((screen) => toColumn(screen, 1));
  const tierSizes = equal.map((_, at) => at + 1);
  const scaleOf = (tierSize: number) => getTiersScale(splitIntoTiers(equal, tierSize), view);
  const bestScale = Math.max(...tierSizes.map(scaleOf));
  const tierSize = tierSizes.findLast((size) => scaleOf(size) === bestScale) ?? 1;

  const columns = screens.map((screen) => toColumn(screen, toSizeFactor(sizes.get(screen.guid))));
  const places: WindowPlace[] = [];
  let [row, y] = [0, 0];
  for (const tier of splitIntoTiers(columns, tierSize)) {
    const { previewHeight, height, rowCount } = measureTier(tier);
    let x = 0;
    tier.forEach(({ width, height, ...common }, column) => {
      const frame = { x, y, width, height };
      if (common.hasPreview) places.push({ ...common, sceneType: RegionFlag.PVW, row, column, frame });
      const programmeFrame = { ...frame, y: y + previewHeight };
      places.push({
        ...common,
        sceneType: RegionFlag.PGM,
        row: row + rowCount - 1,
        column,
        frame: programmeFrame,
      });
      x += width;
    });
    row += rowCount;
    y += height;
  }
  return places;
}

function toColumn(screen: ScreenRecord, factor: number): Column {
  const { physicalSize } = screen;
  const bounds = getScreenBounds(screen);
  const stretch = physicalSize?.enable === OnOff.on ? physicalSize.scale : undefined;
  return {
    screen,
    bounds,
    width: bounds.width * factor * (stretch?.width || 1),
    height: bounds.height * factor * (stretch?.height || 1),
    hasPreview: isPvwSceneForScreen(screen),
  };
}

const splitIntoTiers = (columns: readonly Column[], tierSize: number) =>
  columns.flatMap((_, at) => (at % tierSize === 0 ? [columns.slice(at, at + tierSize)] : []));

function measureTier(tier: readonly Column[]) {
  const highest = (columns: readonly Column[]) => Math.max(0, ...columns.map(({ height }) => height));
  const previewHeight = highest(tier.filter(({ hasPreview }) => hasPreview));
  return {
    previewHeight,
    width: tier.reduce((sum, { width }) => sum + width, 0),
    height: previewHeight + highest(tier),
    rowCount: previewHeight > 0 ? 2 : 1,
  };
}

/** Gives how large everything is drawn when the tiers fill the view. */
function getTiersScale(tiers: readonly (readonly Column[])[], view: Size): number {
  const measured = tiers.map(measureTier);
  const rowCount = measured.reduce((sum, tier) => sum + tier.rowCount, 0);
  const columnCount = Math.max(...tiers.map(({ length }) => length));
  const content = {
    width: Math.max(...measured.map(({ width }) => width)),
    height: measured.reduce((sum, { height }) => sum + height, 0),
  };
  return getResponsiveScale(content, {
    width: view.width - (columnCount - 1) * GAP_PX.x,
    height: view.height - (rowCount - 1) * GAP_PX.y,
  });
}
