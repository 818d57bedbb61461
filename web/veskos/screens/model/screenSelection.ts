// The screens that the operator works on. The devices keep the selection, so all consoles share it.
import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { useEditorStore } from '../../layers/layerEditorStore';
import { activateScreenFromList } from '../../layers/screenActivation';
import { useScreenStore } from '../stores/screenStore';

let lastSelectedOnDevices: readonly string[] = [];
let isHeld = false;

const isSelected = ({ select, screenIdObj }: DeviceScreenInfo) =>
  select === OnOff.on && screenIdObj.type !== ScreenType.MVR;

export const getSelectedNormalScreenGuids = () =>
  useScreenStore
    .getState()
    .normalScreenList.filter(({ deviceList: [first] }) => first && isSelected(first.screenInfo))
    .map(({ guid }) => guid);

/** Gives those that the editor has. The canvas follows, but an empty selection leaves it as it is. */
export function selectScreensForEdit(guids: readonly string[]): readonly string[] {
  const { screenListModel, screenEditSelectEdit: old, viewScreenList } = useEditorStore.getState();
  const selectScreenslist = [...new Set(guids)].filter((guid) => findScreenByGuid(guid, screenListModel));
  if (isEqual(selectScreenslist.toSorted(), old.selectScreenslist.toSorted())) return old.selectScreenslist;

  writeChangedFields(useEditorStore, {
    screenEditSelectEdit: { selectScreenslist },
    viewScreenList: selectScreenslist.length > 0 ? keepIfEqual(viewScreenList, selectScreenslist) : viewScreenList,
  });
  activateScreenFromList(selectScreenslist);
  return selectScreenslist;
}

/** Takes over what the devices have selected whenever that changes, also by a load. Gives the function that ends it. */
export function followScreenSelection(): () => void {
  function adoptIfChanged(): void {
    const selected = getSelectedNormalScreenGuids();
    if (isEqual(selected, lastSelectedOnDevices)) return;
    lastSelectedOnDevices = selected;
    if (!isHeld) selectScreensForEdit(selected);
  }
  lastSelectedOnDevices = [];
  adoptIfChanged();
  return watchFields(useScreenStore, ['normalScreenList'], adoptIfChanged);
}

/** For a change of the devices' marks that is not to be taken over by itself. */
export function keepSelectionDuring(change: () => void): void {
  isHeld = true;
  try {
    change();
  } finally {
    isHeld = false;
  }
}

/** After a click on one screen of the list. `changesView` is off while the canvas holds its screens. */
export function computeScreenViewLists(screens: readonly string[], guid: string, isAll: boolean, changesView: boolean) {
  if (isAll) return { viewList: screens, activeList: screens };
  const toggle = (list: readonly string[]) =>
    list.includes(guid) ? list.filter((other) => other !== guid) : [...list, guid];
  const { viewScreenList } = useEditorStore.getState();
  const isToggled = changesView && screens.includes(guid) !== viewScreenList.includes(guid);
  return { viewList: isToggled ? toggle(viewScreenList) : viewScreenList, activeList: toggle(screens) };
}
