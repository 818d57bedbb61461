import { getCommonRegions } from '../../device/presets/presetList';
import type { PanelPresetRecord } from '../../foundation/types/businessSnapshot';
import type { WorkerPreset } from '../../worker/modelTypes';
import { sortByPlaceIn } from './sortByPlaceIn';

/** One record for each preset, in the operator's order if there is one, else in that of the list. */
export function toPanelPresetRecords(
  presets: readonly WorkerPreset[],
  serialOrder: readonly number[],
  projectId: string,
): PanelPresetRecord[] {
  const records = presets.map(({ serial, name, sceneInfoList }) => ({
    id: serial,
    name,
    index: [],
    load: getCommonRegions(sceneInfoList.flatMap(({ currentRegion }) => currentRegion ?? [])),
    deviceSn: sceneInfoList.map(({ sn }) => sn),
    originId: projectId,
  }));
  if (serialOrder.length === 0) return records;
  records.sort((a, b) => a.id - b.id);
  return sortByPlaceIn(serialOrder.map(Number), records, ({ id }) => id);
}
