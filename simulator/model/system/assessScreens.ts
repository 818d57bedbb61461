/*
 * Collects the failing layers of a group of screens across devices, for the requests that concern
 * whole screens. Each device's share of the screens is judged by assessLayers on its own, and the
 * passes are dropped, so an empty list means that all fits.
 */
import type { LayerVerdict } from '../../../web/veskos/api/contract/system/assessments';
import { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import { requireOnline } from '../deviceStatus';
import { assessLayers, placementOf } from '../layers/assessLayers';
import { listLayers } from '../layers/findLayers';
import { getShares } from '../screens/lookups';
import type { ServiceState } from '../state';

/** Finds the layers that do not fit, on all devices of these screens. Only a strict one that is away counts too. */
export function assessScreens(state: ServiceState, guids: string[]): LayerVerdict[] {
  const shares = getShares(state, guids);
  const counting = shares.filter(({ device }) => device.baseInfo.online || device.isStrict);
  // If no device counts, all shares are used after all, so the absence of every device does not by
  // itself yield an empty list.
  return (counting.length > 0 ? counting : shares).flatMap(({ device, screens }) => {
    if (device.screenVerdict !== undefined) return [{ state: device.screenVerdict, interfaces: [] }];
    const layers = screens.flatMap(({ screenId }) => listLayers(requireOnline(device), screenId));
    const placements = layers.map((layer) => placementOf(device, layer));
    return assessLayers(device, placements).filter((verdict) => verdict.state !== AssessCheckResult.pass);
  });
}
