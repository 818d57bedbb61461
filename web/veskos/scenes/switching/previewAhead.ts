// What a switch has to wait for. Right after a load into the preview it is meant for the look that the preset brings.
import { isEqual } from '../../../common/isEqual';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SceneSettingOption } from '../../foundation/enums/editor';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { sceneLoadScheduler, sceneLoadTasksAtom } from '../load/SceneLoadScheduler';
import { findScreens } from './switchTargets';
import { listTurnsAhead } from './Turn';

function listLoads() {
  const { active, pending } = sceneLoadTasksAtom.get();
  return [active, pending].flatMap((task) => task ?? []);
}

export const readChoice = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;

export const isLoadingToAir = () => listLoads().some(({ region }) => region === RegionFlag.PGM);

/**
 * The screens that a running load may choose in place of the operator. It does so once its devices have taken it, unless
 * the operator has chosen others since.
 */
export function listScreensToChoose(): string[] {
  const { active, pending } = sceneLoadTasksAtom.get();
  if (!active || !useEditorStore.getState().sceneSettingCheckbox.includes(SceneSettingOption.screenView)) return [];
  const choiceBefore = sceneLoadScheduler.latestIntent?.choice;
  const isFree = pending !== undefined || !choiceBefore || isEqual(choiceBefore, readChoice());
  return isFree ? listLoads().flatMap(({ guids }) => guids) : [];
}

/** Whether something was pressed that has to be over before these screens can be switched. */
export const isPreviewAhead = (screens: readonly ScreenRecord[]) =>
  listTurnsAhead([...screens, ...findScreens(listScreensToChoose())]).length > 0;
