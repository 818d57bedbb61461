// What the worker has to know of new screens at once: the keys on which they were created.
import { CommandCategory } from '../../foundation/enums/keyArea';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { DataChangeManager } from '../DataChangeManager';
import type { CreatedScreen } from '../dataChangeCommands';
import { replaceHabitBindings } from '../keyBindings/changeHabit';
import { readKeyLayout } from '../keyBindings/KeyLayout';
import type { ReportedScreen } from '../payload/managedScreens';
import { changeScreens } from './screens';

/** Takes a new screen. It is not shown before its key is known, or it would flash up on the first free one. */
export function takeCreatedScreen(manager: DataChangeManager, { screen, sn, isOnKey }: CreatedScreen): void {
  const isAdopted = 'general' in screen && adoptPlaceholder(manager, screen, sn);
  if (isOnKey) noteCreationKey(manager, screen);
  else if (isAdopted) keepAdoptedKey(manager, screen.guid);
  if (isAdopted) manager.startDataChange();
}

/**
 * Notes the key from which a screen was created. The service has bound it by itself and reports nothing of that;
 * without the note the screen would be given another key.
 */
function noteCreationKey(manager: DataChangeManager, record: Pick<ReportedScreen, 'guid' | 'keyPosition'>): void {
  noteScreenKey(manager, record.guid, [record.keyPosition ?? []].flat());
}

/**
 * Binds a new screen to the key that its placeholder had by the default habit. The service has never heard of the
 * placeholder.
 */
function keepAdoptedKey(manager: DataChangeManager, guid: string): void {
  const positions = readKeyLayout(manager).getScreenKeys(guid) ?? [];
  noteScreenKey(manager, guid, positions);
  void manager.bindingRequests.bind(
    positions.map((keyPosition) => ({
      ...{ areaType: CommandCategory.screen, id: guid, originId: manager.projectId, keyPosition },
    })),
  );
}

function noteScreenKey(manager: DataChangeManager, guid: string, positions: number[]): void {
  const { projectId } = manager;
  const habitId = manager.model.getActiveHabitConfig()?.id;
  if (habitId === undefined || positions.length === 0) return;
  const object = { businessId: guid, businessType: CommandCategory.screen, businessDetailType: 0, originId: projectId };
  replaceHabitBindings(manager, [{ ...object, positions, habitId, projectId, hide: OnOff.off }]);
}

/**
 * Puts a new screen in the place and on the key of its placeholder, the empty screen that was shown while a key created
 * it. It must have the placeholder's name. True when it has.
 */
function adoptPlaceholder(manager: DataChangeManager, record: ReportedScreen, sn: string): boolean {
  const { state, model } = manager;
  const { allScreenList, activatedScreen } = model.getPanelModel();
  const { guid: uid, screenId, snList: listed, screenIdObj } = record;
  const { emptyScreenInfo } = state;
  if (!emptyScreenInfo || emptyScreenInfo.snList.length > 0) return false;
  const oldUid = emptyScreenInfo.uid;
  // The page may have sent a new list of screens meanwhile, which does not hold the placeholder.
  const placeholder = allScreenList.find((screen) => screen.uid === oldUid) ?? emptyScreenInfo;
  const isNamesake = record.general.name === placeholder.name;
  if (!isNamesake || screenIdObj?.type === ScreenType.MVR || allScreenList.some((one) => one.uid === uid)) return false;

  const snList = listed?.length ? [...listed] : [sn];
  const adopted = { ...placeholder, uid, screenId, snList };
  changeScreens(manager, (screens) => [...screens.filter((screen) => screen !== placeholder), adopted]);
  if (activatedScreen?.guid === oldUid) model.setPanelModel({ activatedScreen: { ...activatedScreen, guid: uid } });
  state.emptyScreenInfo = { ...emptyScreenInfo, uid, snList };
  state.temporaryBindingData = state.temporaryBindingData.map((binding) =>
    binding.businessId === oldUid ? { ...binding, businessId: uid } : binding,
  );
  return true;
}
