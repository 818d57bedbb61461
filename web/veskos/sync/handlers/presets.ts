import { CommandCategory } from '../../foundation/enums/keyArea';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { DataChangeManager } from '../DataChangeManager';
import { replaceHabitBindings } from '../keyBindings/changeHabit';
import type { PresetShare } from '../payload/presetRecords';

type SignedShare = PresetShare & { sn?: string };

/** A preset of the project, with the share of each device that holds it. */
export type ListedPreset = SignedShare & { sceneInfoList?: readonly SignedShare[] };

export function syncPresetsFromSceneList(manager: DataChangeManager, presets: readonly ListedPreset[]): void {
  manager.state.presets = groupByDevice(presets, manager.state.projectSnList);
  manager.startDataChange();
}

/** Lists what each device holds of the presets, in the order of the project's devices. */
export function groupByDevice(presets: readonly ListedPreset[], snList: readonly string[]): Map<string, PresetShare[]> {
  const byDevice = new Map<string, PresetShare[]>();
  for (const preset of presets) {
    for (const share of preset.sceneInfoList?.length ? preset.sceneInfoList : [preset]) {
      const sn = share.sn || preset.sn;
      if (sn) byDevice.set(sn, [...(byDevice.get(sn) ?? []), share]);
    }
  }
  // A preset has the name that the first of its devices in the project gives it.
  return new Map([...byDevice].sort(([a], [b]) => snList.indexOf(a) - snList.indexOf(b)));
}

/** Takes the operator's order of the presets, as a list of their serials. */
export function sceneSortTag(manager: DataChangeManager, { storList = [] }: { storList?: readonly number[] }): void {
  manager.state.sceneListSort = storList;
  manager.startDataChange();
}

/** The operator has saved a preset onto a key. */
export function appendSceneBindDataTag(manager: DataChangeManager, binding: KeyPositionBinding): void {
  replaceHabitBindings(manager, [binding]);
  manager.startDataChange();
}

/** Takes deleted presets off their keys, before others get their serials. */
export function deletePresets(manager: DataChangeManager, serials: readonly number[]): void {
  const { presets } = manager.state;
  const remains = ({ serial }: PresetShare) => !serials.includes(serial);
  manager.state.presets = new Map([...presets].map(([device, shares]) => [device, shares.filter(remains)]));
  manager.startDataChange();
  const objects = serials.map((serial) => ({ id: String(serial), originId: manager.projectId }));
  void manager.emptyBizBind(CommandCategory.preset, objects);
}
