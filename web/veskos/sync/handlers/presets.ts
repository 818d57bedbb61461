import { CommandCategory } from '../../foundation/enums/keyArea';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { DataChangeManager } from '../DataChangeManager';
import { replaceHabitBindings } from '../keyBindings/changeHabit';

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
  const { model } = manager;
  model.setPreset(model.getPreset().filter(({ serial }) => !serials.includes(serial)));
  const objects = serials.map((serial) => ({ id: String(serial), originId: manager.projectId }));
  void manager.emptyBizBind(CommandCategory.preset, objects);
}
