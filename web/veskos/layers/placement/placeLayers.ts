import type { Rectangle } from '../../../common/geometry/shapes';
import { isLayerRoamSupported } from '../../device/capabilities/layerFeatures';
import { getCanvasRect, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { keepOnScreen, listCabinetRects, type PlacementScreen } from '../../device/placement/placementScreen';
import { ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { isInTheWay } from '../actions/isInTheWay';
import { commitLayerWindows, type FollowUp } from '../actions/layerWindows';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { findToolObstacles, type ToolObstacles } from './toolbarState';

export const layerMayLeaveScreen = ({ sn, layerIdObj }: EditorLayer) =>
  isLayerRoamSupported(readDeviceXml(sn), layerIdObj.type);

export const findScreenOfLayer = ({ layerIdObj }: EditorLayer) => findEditorScreen(layerIdObj.screenGuid);

/**
 * Gives the rectangle of one device's share of a screen. The device knows only its share, so its layouts and scale
 * modes end there.
 */
export const getShareWindow = ({ deviceList, mosaic }: ScreenRecord, sn: string) =>
  (deviceList.find((share) => share.sn === sn)?.screenInfo.mosaic ?? mosaic).window;

function toPlacementScreen(screen: ScreenRecord): PlacementScreen {
  const { guid, type, mosaic, deviceList } = screen;
  const isLed = type === ScreenType.LED;
  const shares = isLed ? deviceList : [];
  const canvases = shares.flatMap(({ screenInfo }) => screenInfo.canvasInfoList ?? []);
  const subScreens = shares.flatMap(({ sn }) => {
    // Each device measures its sub-screens from the corner of its own share.
    const corner = getShareWindow(screen, sn);
    return (currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.subScreenList) ?? [])
      .filter(({ screenGuid }) => screenGuid === guid)
      .map(({ window: area }) => ({ ...area, x: corner.x + area.x, y: corner.y + area.y }));
  });
  return {
    window: mosaic.window,
    isLed,
    subScreens,
    outputs: mosaic.outputs.map(getOutputVisibleRect),
    canvases: canvases.map(getCanvasRect),
    cabinets: listCabinetRects(canvases),
  };
}

/** Gives a layer's new window, or nothing to leave it where it is. */
export type Placement = (layer: EditorLayer, place: PlacementScreen, screen: ScreenRecord) => Rectangle | undefined;

/**
 * Gives the selected layers new windows, unless there is an obstacle to the tool. True when every device has taken
 * them.
 */
export async function placeLayers(tool: keyof ToolObstacles, placement: Placement, followUp?: FollowUp) {
  if (isInTheWay(findToolObstacles()[tool])) return false;
  const entries = useEditorStore.getState().selectedLayerData.flatMap((layer) => {
    const screen = findScreenOfLayer(layer);
    const placed = screen && placement(layer, toPlacementScreen(screen), screen);
    if (!placed) return [];
    const window = layerMayLeaveScreen(layer) ? placed : keepOnScreen(placed, screen.mosaic.window);
    return { layerId: layer.layerId, sn: layer.sn, window };
  });
  return (
    !isInTheWay(entries.length > 0 ? undefined : 'layer-tool-off-outputs') && commitLayerWindows(entries, followUp)
  );
}
