// What the worker has to know of new screens at once: the keys on which they were created.
import { changeEach } from '../../device/reports/listChanges';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { DataChangeManager } from '../DataChangeManager';
import type { CreatedScreen, ReportedScreen } from '../dataChangeCommands';
import { replaceHabitBindings } from '../keyBindings/changeHabit';
import { readKeyLayout } from '../keyBindings/KeyLayout';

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
      areaType: CommandCategory.screen,
      id: guid,
      originId: manager.projectId,
      keyPosition,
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
function adoptPlaceholder({ state, model }: DataChangeManager, record: ReportedScreen, sn: string): boolean {
  const { guid, screenId, snList: listed, screenIdObj, general } = record;
  const { emptyScreenInfo } = state;
  if (!emptyScreenInfo || emptyScreenInfo.snList.length > 0) return false;
  const oldGuid = emptyScreenInfo.uid;
  const { screenListModel } = model.getEditorModel();
  // The page may have sent a new list of screens meanwhile, which does not hold the placeholder.
  const { name } = screenListModel.find((screen) => screen.guid === oldGuid) ?? emptyScreenInfo;
  const isKnown = screenListModel.some((screen) => screen.guid === guid);
  if (general.name !== name || screenIdObj?.type === ScreenType.MVR || isKnown) return false;

  const snList = listed?.length ? [...listed] : [sn];
  model.editorModel.setState({
    screenListModel: changeEach(screenListModel, (screen) =>
      screen.guid === oldGuid ? { ...screen, guid, screenId, snList } : screen,
    ),
  });
  const { activatedScreen } = model.getPanelModel();
  if (activatedScreen?.guid === oldGuid) model.setPanelModel({ activatedScreen: { ...activatedScreen, guid } });
  state.emptyScreenInfo = { ...emptyScreenInfo, uid: guid, snList };
  state.temporaryBindingData = state.temporaryBindingData.map((binding) =>
    binding.businessId === oldGuid ? { ...binding, businessId: guid } : binding,
  );
  return true;
}
