// Saves what the operator has entered in the dialog for the name and the members of a screen or super screen.
import { changeAndRead } from '../../api/changes/confirmChange';
import { cancelledReply, type Failure } from '../../api/client/serviceReply';
import { postScreenNormalUpdate, postScreenSuperUpdate } from '../../api/endpoints/screens';
import { lastingOn } from '../../api/stores/terms';
import { ScreenListOperationType, ScreenType } from '../../foundation/enums/screen';
import type { CreationKey } from '../../foundation/types/screenRecord';
import { chooseListedScreen } from '../list/selectListedScreen';
import { fetchAllScreenList } from '../model/loadScreens';
import { readScreen, type ScreenEditInfo, type ScreenKind, useScreenStore } from '../stores/screenStore';
import { createScreen } from './createScreen';
import { addEmptyScreen } from './emptyScreens';
import { isPlaceholderScreen } from './isPlaceholderScreen';
import { changeScreenName } from './renameScreen';
import { defaultScreenName, kindOf } from './screenNames';

const { add, remove } = ScreenListOperationType;

export function startCreateScreen(kind: ScreenKind, creationKey?: CreationKey, type = ScreenType.normal): void {
  const screenType = kind === 'screen' ? type : undefined;
  useScreenStore.setState({
    createScreenType: kind,
    currentEditScreen: { screenName: defaultScreenName(kind), selectedInfo: [], screenType, creationKey },
  });
}

export function startEditScreen(id: string): void {
  const screen = readScreen(id);
  if (!screen) return;
  const selectedInfo = screen.normalScreenList?.map(({ guid }) => guid) ?? screen.deviceList.map(({ sn }) => sn);
  useScreenStore.setState({
    createScreenType: kindOf(screen),
    currentEditScreen: { id, screenName: screen.name, selectedInfo, screenType: screen.type },
  });
}

export const closeScreenDialog = () =>
  useScreenStore.setState({ createScreenType: undefined, currentEditScreen: undefined });

/**
 * Whether the dialog that was opened with these values is still there. The operator may close it while a silent device
 * is at work, and is then not to be taken away from something else.
 */
export const isScreenDialogOpen = (initial: ScreenEditInfo) => useScreenStore.getState().currentEditScreen === initial;

/** Sends only what differs from `initial`, so that what another console has changed meanwhile stays. */
export async function saveScreen(
  kind: ScreenKind,
  values: ScreenEditInfo,
  initial: ScreenEditInfo,
): Promise<Failure | undefined> {
  const { id: guid, screenName: name, selectedInfo: members, screenType: type, creationKey } = values;
  if (!guid && type === ScreenType.null) return void addEmptyScreen({ name, creationKey });
  if (!guid) {
    const made = await createScreen({ kind, name, members, type, creationKey });
    // The page may hold unsaved changes of the screen before, such as a layout of its wall.
    if (made.guid && isScreenDialogOpen(initial)) chooseListedScreen(made.guid);
    return made.failure;
  }
  if (isPlaceholderScreen(guid)) return changeScreenName(guid, name);

  const isSame = lastingOn(readScreen(guid)?.snList ?? []);
  if (name !== initial.screenName) {
    const failure = await changeScreenName(guid, name);
    if (failure) return failure;
    if (!isSame()) return cancelledReply();
    // If the members are refused, the next try must not send the name again.
    const { setCurrentEditScreen } = useScreenStore.getState();
    if (isScreenDialogOpen(initial)) setCurrentEditScreen({ ...initial, screenName: name });
  }
  return sendMembers(kind, guid, [
    [remove, initial.selectedInfo.filter((member) => !members.includes(member))],
    [add, members.filter((member) => !initial.selectedInfo.includes(member))],
  ]);
}

/** Has one more device carry the screen. Gives the refusal, if there is one. */
export const addScreenDevice = (guid: string, sn: string): Promise<Failure | undefined> =>
  sendMembers('screen', guid, [
    [remove, []],
    [add, [sn]],
  ]);

/** Changes who belongs to a screen, and reads the screens again. */
async function sendMembers(kind: ScreenKind, guid: string, changes: [ScreenListOperationType, string[]][]) {
  const readMembers = () => {
    const { superScreenList } = useScreenStore.getState();
    const superScreen = superScreenList.find((one) => one.guid === guid);
    return superScreen?.normalScreenList.map((member) => member.guid) ?? readScreen(guid)?.snList ?? [];
  };
  const isChanged = () =>
    changes.every(([type, members]) => members.every((member) => readMembers().includes(member) === (type === add)));
  const request =
    kind === 'screen'
      ? postScreenNormalUpdate({ guid, list: changes.map(([operationType, snList]) => ({ operationType, snList })) })
      : postScreenSuperUpdate({
          guid,
          list: changes.map(([operationType, normalScreenGuidList]) => ({ operationType, normalScreenGuidList })),
        });
  return changeAndRead(request, fetchAllScreenList, isChanged);
}
