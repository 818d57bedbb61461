import { getScreenLayers } from '../../device/layerRules/layerLookup';
import type { SceneInfo } from '../../device/presets/presetList';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import type { RegionFlag } from '../../foundation/enums/deviceData';
import { readDeviceSnapshot } from '../../foundation/stores/readDeviceSections';
import { updateDeviceLayerList } from '../../layers/changeLayers';
import { type RegionContent, restoreLayersFromPresetCache } from './layerRestore';

/** Draws a load before the devices have it. Gives the function that takes it back on some of them, once on each. */
export function drawAhead(shares: readonly SceneInfo[], region: RegionFlag): (snList: readonly string[]) => void {
  const before = new Map<string, RegionContent[]>();
  for (const share of shares) {
    const device = readDeviceSnapshot(share.sn);
    const contents = restoreLayersFromPresetCache(share, region, device);
    before.set(
      share.sn,
      contents.map(({ guid }) => ({ guid, layers: getScreenLayers(guid, device.layerList, [region]) })),
    );
    drawContents(share.sn, region, contents);
  }

  return (snList) => {
    for (const sn of snList) {
      drawContents(sn, region, before.get(sn) ?? []);
      before.delete(sn);
    }
  };
}

function drawContents(sn: string, region: RegionFlag, contents: readonly RegionContent[]): void {
  // Its project may have been closed since.
  if (contents.length === 0 || !isDeviceAcceptedForLoading(sn)) return;
  updateDeviceLayerList(sn, (layers) => [
    ...layers.filter(
      ({ layerIdObj }) =>
        layerIdObj.sceneType !== region || !contents.some(({ guid }) => guid === layerIdObj.screenGuid),
    ),
    ...contents.flatMap((content) => content.layers),
  ]);
}
