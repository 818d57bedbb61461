import { isSwitchModeScreen } from '../../device/capabilities/deviceState';
import { SceneSettingOption } from '../../foundation/enums/editor';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { viewChosenScreens } from '../../screens/model/screenView';
import { sceneLoadScheduler } from './SceneLoadScheduler';

/**
 * Shows and selects the screens of a preset that was loaded, if the operator wants that. The next take is then theirs.
 */
export function viewLoadedScreens(guids: readonly string[]): void {
  const { isTBarStart, sceneSettingCheckbox } = useEditorStore.getState();
  if (isTBarStart || !sceneSettingCheckbox.includes(SceneSettingOption.screenView)) return;
  void chooseScreens(listScreensToView(guids));
  // The canvas does not follow every choice of screens by itself.
  viewChosenScreens();
  sceneLoadScheduler.ownChoice = useEditorStore.getState().screenEditSelectEdit.selectScreenslist;
}

/** Leaves out the screens that cannot be switched, unless there are no others. */
function listScreensToView(guids: readonly string[]): readonly string[] {
  const switched = guids.filter((guid) => isSwitchModeScreen({ screen: findEditorScreen(guid) }));
  return switched.length > 0 ? switched : guids;
}
