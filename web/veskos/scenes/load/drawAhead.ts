import { getScreenLayers } from '../../device/layerRules/layerLookup';
import type { SceneInfo } from '../../device/presets/presetList';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { dropWhere } from '../../device/reports/listChanges';
import { foretell } from '../../device/reports/reportBus';
import { AssessResultCode, type RegionFlag } from '../../foundation/enums/deviceData';
import { AssessCheckResult } from '../../foundation/enums/source';
import { readDeviceSnapshot } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { assessScene } from '../../layers/assess/context/askPlugin';
import { replaceLayers } from '../../layers/history/replaceLayers';
import { type RegionContent, restoreLayersFromPresetCache } from './layerRestore';

/** What one device shows in the region of the load, before it and after it. */
export interface LookAhead {
  sn: string;
  region: RegionFlag;
  before: readonly RegionContent[];
  after: readonly RegionContent[];
}

export function lookAhead(share: SceneInfo, region: RegionFlag): LookAhead {
  const device = readDeviceSnapshot(share.sn);
  const after = restoreLayersFromPresetCache(share, region, device);
  const before = after.map(({ guid }) => ({ guid, layers: getScreenLayers(guid, device.layerList, [region]) }));
  return { sn: share.sn, region, before, after };
}

const listLayers = (contents: readonly RegionContent[]) => contents.flatMap(({ layers }) => layers);

/**
 * Leaves out the looks that do not fit their devices, as far as their plug-ins can tell. Those are not drawn ahead, and
 * the device's answer decides.
 */
export async function applyRestoreAssessment(looks: readonly LookAhead[]): Promise<LookAhead[]> {
  const judged = looks.map(async (look) => {
    const { code, data } = await assessScene({
      sn: look.sn,
      layers: listLayers(look.after),
      removedLayerIds: listLayers(look.before).map(({ layerId }) => layerId),
    });
    return code !== AssessResultCode.success || data.state === AssessCheckResult.pass ? [look] : [];
  });
  return (await Promise.all(judged)).flat();
}

/**
 * Draws the load of this number before the devices have it, once it is known on which of them it fits. Those that have
 * their new layers by then need none of it. Gives the function that takes it back on some devices, or keeps it from being
 * drawn there.
 */
export function drawAhead(
  seq: number,
  fitting: Promise<readonly LookAhead[]>,
  listAwaited: () => readonly string[],
): (snList: readonly string[]) => void {
  const drawn = new Map<string, LookAhead>();
  const takenBack = new Set<string>();
  void fitting.then((looks) => {
    const awaited = listAwaited();
    for (const look of looks) {
      if (!awaited.includes(look.sn) || takenBack.has(look.sn)) continue;
      drawn.set(look.sn, look);
      drawContents(seq, look, look.after);
    }
  });

  return (snList) => {
    for (const sn of snList) {
      const look = drawn.get(sn);
      if (look) drawContents(seq, look, look.before);
      drawn.delete(sn);
      takenBack.add(sn);
    }
  };
}

function drawContents(seq: number, { sn, region }: LookAhead, contents: readonly RegionContent[]): void {
  // The device's project may have been closed since.
  if (contents.length === 0 || !isDeviceAcceptedForLoading(sn)) return;
  const isDrawn = ({ layerIdObj }: LayerRecord) =>
    layerIdObj.sceneType === region && contents.some(({ guid }) => guid === layerIdObj.screenGuid);
  foretell(seq, () => replaceLayers(sn, (layers) => [...dropWhere(layers, isDrawn), ...listLayers(contents)], true));
}
