import { ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { AttachScreenType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import type { Point, Rectangle } from '../../foundation/types/geometry';
import { fitWindowIntoScreen, LAYER_WINDOW_DEFAULTS } from '../geometry/layerWindow';
import { getCanvasRect, type PlacedCanvas } from '../geometry/outputGeometry';
import { floorRect, getBoundingRect, isPointInRect } from '../geometry/rectangles';
import { getSourceLayerSize, type SizedSource, type ThreeDSwitch } from '../geometry/sourceLayerSize';

export interface NewLayerWindow {
  layerType: LayerTypeBit;
  attachScreenType: AttachScreenType;
  window: Rectangle;
}

/** Where a layer may lie anywhere, the worker's point gets the screen's origin added, and the page's stays as it is. */
export type PlacingThread = 'page' | 'worker';

interface LcdPlacement {
  layerType: LayerTypeBit;
  /** The layer may lie partly outside the screen. */
  isSupportRoam: boolean;
  thread: PlacingThread;
}

type NewSource = SizedSource & { sourceType: LayerSourceType };

const NO_WINDOW: Rectangle = { x: 0, y: 0, width: 0, height: 0 };

function windowAt(point: Point, origin: Point, source: SizedSource, threeD?: ThreeDSwitch): Rectangle {
  const { layerW, layerH } = getSourceLayerSize(source, threeD);
  const window = floorRect({ ...point, width: layerW, height: layerH });
  return { ...window, x: window.x + origin.x, y: window.y + origin.y };
}

/** A screen that only sends shows its one layer on all its canvases. */
export function getLedLayerCreateWindow(
  point: Point,
  source: NewSource,
  screen: { screenMode?: ScreenControlMode; canvasInfoList?: readonly PlacedCanvas[] },
  { thread }: { thread: PlacingThread },
): NewLayerWindow {
  const canvases = getBoundingRect(screen.canvasInfoList?.map(getCanvasRect));
  return {
    layerType: source.sourceType === LayerSourceType.BKG ? LayerTypeBit.bkg : LayerTypeBit.normal,
    attachScreenType: AttachScreenType.LED,
    window:
      screen.screenMode === ScreenControlMode.VIDEO_CTRL
        ? windowAt(point, thread === 'worker' ? canvases : NO_WINDOW, source)
        : { ...canvases, x: 0, y: 0 },
  };
}

export function getLcdLayerCreateWindow(
  point: Point,
  source: NewSource,
  screen: { mosaic?: { window?: Rectangle } },
  { layerType, isSupportRoam, thread }: LcdPlacement,
  threeD?: ThreeDSwitch,
): NewLayerWindow {
  const screenWindow = screen.mosaic?.window ?? NO_WINDOW;
  const dropped = windowAt(point, isSupportRoam && thread === 'page' ? NO_WINDOW : screenWindow, source, threeD);
  const mustFit = !isSupportRoam && isPointInRect(dropped, screenWindow);
  const placed = mustFit ? fitWindowIntoScreen(screenWindow, dropped) : dropped;
  // A logo is never scaled.
  const { width = 0, height = 0 } = source.sourceType === LayerSourceType.Logo ? source : placed;
  return {
    layerType,
    attachScreenType: AttachScreenType.LCD,
    window: {
      ...placed,
      width: Math.max(Math.floor(width), LAYER_WINDOW_DEFAULTS.minw),
      height: Math.max(Math.floor(height), LAYER_WINDOW_DEFAULTS.minh),
    },
  };
}
