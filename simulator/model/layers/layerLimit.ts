import type { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { isStacked, listLayers } from './findLayers';
import type { LayerSections } from './sections';

/** The one resource rule of a simulated device. Backgrounds and cut layers do not count. */
export const hasRoomForLayers = (device: LayerSections, screenId: number, region: RegionFlag, added = 1) =>
  listLayers(device, screenId, region).filter(isStacked).length + added <= device.maxLayersPerScreen;
