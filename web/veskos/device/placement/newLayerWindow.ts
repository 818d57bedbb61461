import { floorRect, getBoundingRect, isPointInRect } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { AttachScreenType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import { fitWindowIntoScreen } from '../geometry/layerWindow';
import { getCanvasRect, type PlacedCanvas } from '../geometry/outputGeometry';
import { getSourceLayerSize, type SizedSource, type ThreeDSwitch } from '../geometry/sourceLayerSize';

export interface NewLayerWindow {
  layerType: LayerTypeBit;
  attachScreenType: AttachScreenType;
  window: Rectangle;
}

interface LcdPlacement {
  layerType: LayerTypeBit;
  /** Whether the layer may lie partly outside the screen. */
  isSupportRoam: boolean;
}

type NewSource = SizedSource & { sourceType: LayerSourceType };

const NO_WINDOW: Rectangle = { x: 0, y: 0, width: 0, height: 0 };

/**
 * Gives the window of a new layer with its top left corner at the point. The point is in the coordinates of layer
 * windows, which include the offset of the screen.
 */
function windowAt({ x, y }: Point, source: SizedSource, threeD?: ThreeDSwitch): Rectangle {
  const { layerW, layerH } = getSourceLayerSize(source, threeD);
  return floorRect({ x, y, width: layerW, height: layerH });
}

/**
 * Gives the type and window of a new layer on an LED screen. If the device only sends pictures to the screen, the
 * screen has a single layer, which covers all its canvases.
 */
export function getLedLayerCreateWindow(
  point: Point,
  source: NewSource,
  screen: { screenMode?: ScreenControlMode; canvasInfoList?: readonly PlacedCanvas[] },
): NewLayerWindow {
  const canvases = getBoundingRect(screen.canvasInfoList?.map(getCanvasRect));
  return {
    layerType: source.sourceType === LayerSourceType.BKG ? LayerTypeBit.bkg : LayerTypeBit.normal,
    attachScreenType: AttachScreenType.LED,
    window: screen.screenMode === ScreenControlMode.VIDEO_CTRL ? windowAt(point, source) : { ...canvases, x: 0, y: 0 },
  };
}

export function getLcdLayerCreateWindow(
  point: Point,
  source: NewSource,
  screen: { mosaic?: { window?: Rectangle } },
  { layerType, isSupportRoam }: LcdPlacement,
  threeD?: ThreeDSwitch,
): NewLayerWindow {
  const screenWindow = screen.mosaic?.window ?? NO_WINDOW;
  const dropped = windowAt(point, source, threeD);
  const mustFit = !isSupportRoam && isPointInRect(dropped, screenWindow);
  const placed = mustFit ? fitWindowIntoScreen(screenWindow, dropped) : dropped;
  // A logo keeps the size of its picture, because it is never scaled.
  const { width = 0, height = 0 } = source.sourceType === LayerSourceType.Logo ? source : placed;
  return {
    layerType,
    attachScreenType: AttachScreenType.LCD,
    window: {
      ...placed,
      width: Math.max(Math.floor(width), CANVAS_LIMITS.minw),
      height: Math.max(Math.floor(height), CANVAS_LIMITS.minh),
    },
  };
}
