import { isSwitchModeScreen } from '../../device/capabilities/deviceState';
import { SceneSettingOption } from '../../foundation/enums/editor';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { viewChosenScreens } from '../../screens/model/screenView';

/**
 * Shows and selects the screens of a preset that is pressed here or at a small console, if the operator wants that. The
 * next take is then theirs.
 */
export function viewLoadedScreens(guids: readonly string[]): void {
  if (!useEditorStore.getState().sceneSettingCheckbox.includes(SceneSettingOption.screenView)) return;
  // Those that cannot be switched are left out, unless there are no others.
  const switched = guids.filter((guid) => isSwitchModeScreen({ screen: findEditorScreen(guid) }));
  void chooseScreens(switched.length > 0 ? switched : guids);
  // The canvas does not follow every choice of screens by itself.
  viewChosenScreens();
}
