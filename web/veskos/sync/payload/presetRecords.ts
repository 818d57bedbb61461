import { getCommonRegions } from '../../device/presets/presetList';
import type { RegionUsage } from '../../foundation/enums/keyArea';
import type { PanelPresetRecord } from '../../foundation/types/businessSnapshot';
import type { PresetRecord } from '../../foundation/types/preset';
import { sortByPlaceIn } from './sortByPlaceIn';

export type PresetShare = Pick<PresetRecord, 'guid' | 'serial' | 'name'> &
  Partial<Pick<PresetRecord, 'currentRegion' | 'presetId' | 'id'>>;

export interface DevicePresets {
  sn: string;
  name?: string;
  data?: readonly PresetShare[];
}

/** One record for each serial, in the operator's order if there is one, else in the order of first mention. */
export function toPanelPresetRecords(
  devices: readonly DevicePresets[],
  serialOrder: readonly number[],
  projectId: string,
): PanelPresetRecord[] {
  const merged = new Map<number, { name: string; deviceSn: Set<string>; regions: RegionUsage[] }>();
  for (const { sn, data = [] } of devices) {
    for (const { serial, name, currentRegion } of data) {
      const preset = merged.get(serial) ?? { name, deviceSn: new Set<string>(), regions: [] as RegionUsage[] };
      preset.deviceSn.add(sn);
      if (typeof currentRegion === 'number') preset.regions.push(currentRegion);
      merged.set(serial, preset);
    }
  }
  const records = [...merged].map(([id, { name, deviceSn, regions }]) => ({
    id,
    name,
    index: [],
    load: getCommonRegions(regions),
    deviceSn: [...deviceSn],
    originId: projectId,
  }));
  if (serialOrder.length === 0) return records;
  records.sort((a, b) => a.id - b.id);
  return sortByPlaceIn(serialOrder.map(Number), records, ({ id }) => id);
}
