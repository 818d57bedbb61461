import type { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { RegionUsage } from '../../../web/veskos/foundation/enums/keyArea';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { PresetDetail } from '../../../web/veskos/foundation/types/preset';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import type { PresetSections } from './sections';

export const findShownPreset = ({ shownPresets }: PresetSections, screenId: number, region: RegionFlag) =>
  shownPresets.find((shown) => shown.screenId === screenId && shown.region === region)?.guid;

/** Notes which preset a region shows. Without a guid it shows something that is no preset. */
export function showPreset(
  device: PresetSections,
  screenId: number,
  region: RegionFlag,
  guid: string | undefined,
): void {
  forgetShownPresets(device, screenId, region);
  if (guid) device.shownPresets.push({ screenId, region, guid });
}

/** Forgets which presets a screen shows, in one region or in both. */
export function forgetShownPresets(device: PresetSections, screenId: number, region?: RegionFlag): void {
  device.shownPresets = device.shownPresets.filter(
    (shown) => shown.screenId !== screenId || shown.region !== (region ?? shown.region),
  );
}

/** Works out where each preset is shown: in a region where one of its screens shows it. Gives those that changed. */
export function updateCurrentRegions({ presetList, shownPresets }: PresetSections): PresetDetail[] {
  return presetList.filter((preset) => {
    const before = preset.currentRegion;
    preset.currentRegion = shownPresets
      .filter(({ guid }) => guid === preset.guid)
      .reduce<RegionUsage>((usage, { region }) => usage | region, RegionUsage.none);
    return preset.currentRegion !== before;
  });
}

export function reportShownPresets({ report }: Step, device: DeviceState): void {
  const list = updateCurrentRegions(device).map(({ serial, currentRegion }) => ({ serial, currentRegion }));
  if (list.length > 0) report(device, DeviceReportTag.sceneOnScreenDisplayTag, { list });
}
