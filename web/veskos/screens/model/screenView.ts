// The screens on the canvas. They follow the operator's choice, unless the operator has switched that off.
import { keepIfEqual } from '../../../common/isEqual';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { OnOff } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import { writeChangedFields } from '../../foundation/stores/storeFields';
import { useEditorStore } from '../../layers/layerEditorStore';
import { activateScreenFromList } from '../../layers/screenActivation';

/** Whether the canvas shows the screens that are chosen. @owner page */
export const screenViewStateAtom = createAtom<OnOff>('screen-view-state', OnOff.on);

/**
 * Shows these screens on the canvas. If the edited screen is not one of them, another becomes the edited one. Without
 * screens there is none, since nobody would see what the tools and the desk change on it.
 */
export function setViewScreenList(guids: readonly string[]): void {
  const { screenListModel, viewScreenList: old, activatedScreen, setActivatedScreen } = useEditorStore.getState();
  const shown = [...new Set(guids)].filter((guid) => findScreenByGuid(guid, screenListModel));
  writeChangedFields(useEditorStore, { viewScreenList: keepIfEqual(old, shown) });
  if (shown.length === 0) setActivatedScreen(undefined);
  else if (!activatedScreen || !shown.includes(activatedScreen.guid)) activateScreenFromList(shown);
}

/** Shows the chosen screens. An empty choice leaves the canvas as it is. */
export function viewChosenScreens(): void {
  const { selectScreenslist } = useEditorStore.getState().screenEditSelectEdit;
  if (selectScreenslist.length > 0) setViewScreenList(selectScreenslist);
}

/** Sets whether the canvas follows the choice of screens. When that is switched on, it does so at once. */
export function setScreenViewState(state: OnOff): void {
  screenViewStateAtom.set(state);
  if (state === OnOff.on) viewChosenScreens();
}
