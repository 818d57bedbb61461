// The screens that the operator works on. Each console has a choice of its own.
import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { atEnd } from '../../api/stores/owners';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { windowStorage } from '../../foundation/storage/pageStorage';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import type { NormalScreenGroup } from '../../foundation/types/screen';
import { useEditorStore } from '../../layers/layerEditorStore';
import { activateScreenFromList } from '../../layers/screenActivation';
import { useScreenStore } from '../stores/screenStore';
import { screenViewStateAtom } from './screenView';

/** The operator's last choice, with its project. It outlives a reload of the page, but not the end of the project. */
const STORAGE_KEY = 'vesko:chosen-screens';
const readProject = () => useProjectDeviceStore.getState().project?.identify;
atEnd('project', () => readProject() ?? windowStorage.removeItem(STORAGE_KEY));

function readOwnChoice(): readonly unknown[] | undefined {
  try {
    const [project, guids] = JSON.parse(windowStorage.getItem(STORAGE_KEY) ?? '[]');
    return project === readProject() && Array.isArray(guids) ? guids : undefined;
  } catch {
    return undefined;
  }
}

export const readChoice = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;

/**
 * Selects screens, and gives those of them that the editor has. The canvas follows if the operator wants that. An empty
 * selection leaves it as it is, and an empty canvas, as in a project that was just opened, follows in any case.
 */
export function selectScreensForEdit(guids: readonly string[]): readonly string[] {
  const { screenListModel, screenEditSelectEdit: old, viewScreenList } = useEditorStore.getState();
  const selectScreenslist = [...new Set(guids)].filter((guid) => findScreenByGuid(guid, screenListModel));
  if (isEqual(selectScreenslist.toSorted(), old.selectScreenslist.toSorted())) return old.selectScreenslist;

  const isFollowing = screenViewStateAtom.get() === OnOff.on || viewScreenList.length === 0;
  const isShown = isFollowing && selectScreenslist.length > 0;
  writeChangedFields(useEditorStore, {
    screenEditSelectEdit: { selectScreenslist },
    viewScreenList: isShown ? keepIfEqual(viewScreenList, selectScreenslist) : viewScreenList,
  });
  if (isFollowing) activateScreenFromList(selectScreenslist);
  return selectScreenslist;
}

/** Selects screens by the operator's own choice. */
export function selectOwnChoice(guids: readonly string[]): readonly string[] {
  const chosen = selectScreensForEdit(guids);
  windowStorage.setItem(STORAGE_KEY, JSON.stringify([readProject(), chosen]));
  return chosen;
}

/** The devices keep marks, one for all consoles. They count only as long as the operator of this one has chosen nothing. */
const isMarked = ({ deviceList }: NormalScreenGroup) =>
  deviceList.some(
    ({ screenInfo: { select, screenIdObj } }) => select === OnOff.on && screenIdObj.type !== ScreenType.MVR,
  );

/** Selects the screens of the last choice as they come, and lets go those that have gone. Gives the function that ends it. */
export function followScreenSelection(): () => void {
  let known: ReadonlySet<string> = new Set();
  function follow(): void {
    const { normalScreenList } = useScreenStore.getState();
    const own = readOwnChoice();
    const isMeant = (group: NormalScreenGroup) => own?.includes(group.guid) ?? isMarked(group);
    const chosen = normalScreenList.filter((group) =>
      known.has(group.guid) ? readChoice().includes(group.guid) : isMeant(group),
    );
    known = new Set(normalScreenList.map(({ guid }) => guid));
    selectScreensForEdit(chosen.map(({ guid }) => guid));
  }
  follow();
  return watchFields(useScreenStore, ['normalScreenList'], follow);
}
