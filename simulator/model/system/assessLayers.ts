import type { Rectangle } from '../../../web/common/geometry/shapes';
import type { LayerVerdict } from '../../../web/veskos/api/contract/system/assessments';
import type { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { requireOnline } from '../deviceStatus';
import { getScreenOfLayer, isStacked, listLayers } from '../layers/findLayers';
import { hasRoomForLayers } from '../layers/layerLimit';
import { listCoveredOutputs } from '../layers/layerWindows';
import { getShares } from '../screens/lookups';
import type { DeviceState, ServiceState } from '../state';

/** Where a layer is to lie. */
export interface Placement {
  layerId?: number;
  screen: DeviceScreenInfo;
  region: RegionFlag;
  window: Rectangle;
  /** Backgrounds and cut layers take no place in their region. */
  takesPlace: boolean;
  isNew: boolean;
}

export const placementOf = (device: DeviceState, layer: LayerRecord, window = layer.window): Placement => ({
  layerId: layer.layerId,
  screen: getScreenOfLayer(device, layer),
  region: layer.layerIdObj.sceneType,
  window,
  takesPlace: isStacked(layer),
  isNew: false,
});

/** New layers take the free places in their order. One that is there fails only where the limit is exceeded already. */
export function assessLayers(device: DeviceState, placements: Placement[]): LayerVerdict[] {
  return placements.map(({ layerId, screen, region, window, takesPlace }, index) => {
    const added = placements
      .slice(0, index + 1)
      .filter((other) => other.isNew && other.takesPlace && other.screen === screen && other.region === region);
    if (!takesPlace || hasRoomForLayers(device, screen.screenId, region, added.length)) {
      return { layerId, state: AssessCheckResult.pass, interfaces: [] };
    }
    const interfaces = listCoveredOutputs(screen, window).map(({ interfaceId }) => ({ interfaceId }));
    return { layerId, state: AssessCheckResult.countOverLimit, interfaces };
  });
}

/** The layers that do not fit, on all devices of the screens. */
export const assessScreens = (state: ServiceState, guids: string[]): LayerVerdict[] =>
  getShares(state, guids).flatMap(({ device, screens }) => {
    const layers = screens.flatMap(({ screenId }) => listLayers(requireOnline(device), screenId));
    const placements = layers.map((layer) => placementOf(device, layer));
    return assessLayers(device, placements).filter((verdict) => verdict.state !== AssessCheckResult.pass);
  });
