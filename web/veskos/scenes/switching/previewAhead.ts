// What a switch has to wait for. Right after a load into the preview it is meant for the look that the preset brings.
import { SceneSettingOption } from '../../foundation/enums/editor';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isChoiceKept, listLoads } from '../load/PresetLoad';
import { findScreens } from './switchTargets';
import { listTurnsAhead } from './Turn';

/**
 * The screens that a running load may choose in place of the operator. It does so once its devices have taken it, unless
 * the operator has chosen others since.
 */
export function listScreensToChoose(): string[] {
  if (!useEditorStore.getState().sceneSettingCheckbox.includes(SceneSettingOption.screenView)) return [];
  const loads = listLoads();
  return loads.some(isChoiceKept) ? loads.flatMap(({ guids }) => guids) : [];
}

/** Whether something was pressed that has to be over before these screens can be switched. */
export const isPreviewAhead = (screens: readonly ScreenRecord[]) =>
  listTurnsAhead([...screens, ...findScreens(listScreensToChoose())]).length > 0;
