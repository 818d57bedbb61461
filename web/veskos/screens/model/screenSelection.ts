// The screens that the operator works on. The devices keep the selection, so all consoles share it.
import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { findSeenChoice } from '../../device/screenRules/seenChoice';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import type { DeviceScreenInfo, NormalScreenGroup } from '../../foundation/types/screen';
import { readSightTime } from '../../foundation/utils/readInputTime';
import { findUnseenChange, noteChangeBegin } from '../../layers/actions/changeBegins';
import { useEditorStore } from '../../layers/layerEditorStore';
import { activateScreenFromList } from '../../layers/screenActivation';
import { useScreenStore } from '../stores/screenStore';
import { screenViewStateAtom } from './screenView';

/** For so long after the operator's choice, a list of screens may have been written before it. */
const OWN_CHOICE_STANDS_MS = 5000;

/** Whether each device of a screen has it selected, by serial number. */
type DeviceMarks = ReadonlyMap<string, boolean>;

/** So many choices of others are remembered. No desk is behind by more. */
const KEPT_COUNT = 20;

let lastMarks: ReadonlyMap<string, DeviceMarks> = new Map(); // @owner stores
let isHeld = false;
let ownChoiceStandsUntilMs = 0;

const isSelected = ({ select, screenIdObj }: Pick<DeviceScreenInfo, 'select' | 'screenIdObj'>) =>
  select === OnOff.on && screenIdObj.type !== ScreenType.MVR;

const readMarks = (): typeof lastMarks =>
  new Map(
    useScreenStore
      .getState()
      .normalScreenList.map(({ guid, deviceList }) => [
        guid,
        new Map(deviceList.map(({ sn, screenInfo }) => [sn, isSelected(screenInfo)])),
      ]),
  );

/** Finds the device whose mark counts for a screen: the first one that is online. */
function findSpeaker({ deviceList }: NormalScreenGroup): string | undefined {
  const isOnline = ({ sn }: { sn: string }) => readDeviceBaseInfo(sn)?.online !== DeviceOnlineState.offline;
  return (deviceList.find(isOnline) ?? deviceList[0])?.sn;
}

/** Gives the new mark of a screen, if the device that counts has changed its own. */
function findNewMark(group: NormalScreenGroup, before: DeviceMarks | undefined, marks: DeviceMarks | undefined) {
  const sn = findSpeaker(group) ?? '';
  const mark = marks?.get(sn);
  return before && (before.get(sn) ?? mark) === mark ? undefined : mark;
}

/**
 * Selects and lets go only the screens for which there is a new mark. The others stay as they are: a device that was
 * offline when its screen was let go still has the old mark, and that must not bring the screen back into a take.
 */
function adoptMarks(newMarks: ReadonlyMap<string, boolean | undefined>): void {
  const { selectScreenslist } = useEditorStore.getState().screenEditSelectEdit;
  const guids = useScreenStore.getState().normalScreenList.map(({ guid }) => guid);
  selectScreensForEdit(guids.filter((guid) => newMarks.get(guid) ?? selectScreenslist.includes(guid)));
}

export const readChoice = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;

/**
 * Gives the screens for which a press is meant, the one that the page is following if nothing else is said. Where somebody
 * else has chosen others unseen, it means those before.
 */
export const readMeantChoice = (seenUntilMs = readSightTime()) =>
  findSeenChoice(readChoice(), useEditorStore.getState().replacedChoices, seenUntilMs);

/** Whether a press is meant for other screens than those that somebody else has just chosen. */
export const isChoiceUnseen = (seenUntilMs?: number) =>
  !isEqual(readMeantChoice(seenUntilMs).toSorted(), readChoice().toSorted());

/** Makes a choice of screens that somebody else has made, and which counts only for presses after it was seen. */
export function chooseUnseen(choose: () => void): void {
  const guids = readChoice();
  const { activatedScreen: region, replacedChoices } = useEditorStore.getState();
  choose();
  const replaced = readChoice() === guids ? [] : [{ guids, region, endedAtMs: performance.now() }];
  // A choice that counts as the operator's own forgets those before, which he may still have seen.
  const kept = keepIfEqual(replacedChoices, [...replacedChoices, ...replaced].slice(-KEPT_COUNT));
  writeChangedFields(useEditorStore, { replacedChoices: kept });
}

/** Takes over the marks that another console has given to these shares of a device. */
export function adoptSelection(sn: string, shares: readonly DeviceScreenInfo[]): void {
  const spokenFor = useScreenStore.getState().normalScreenList.filter((group) => findSpeaker(group) === sn);
  const heard = shares.filter((share) => spokenFor.some(({ guid }) => guid === share.guid));
  chooseUnseen(() => adoptMarks(new Map(heard.map((share) => [share.guid, isSelected(share)]))));
}

/**
 * Selects screens, and gives those of them that the editor has. The canvas follows if the operator wants that. An empty
 * selection leaves it as it is, and an empty canvas, as in a project that was just opened, follows in any case. Where the
 * operator has gone on to other layers since the press, their screen stays there and is edited.
 */
export function selectScreensForEdit(guids: readonly string[]): readonly string[] {
  const { screenListModel, screenEditSelectEdit: old, viewScreenList, activatedScreen } = useEditorStore.getState();
  const selectScreenslist = [...new Set(guids)].filter((guid) => findScreenByGuid(guid, screenListModel));
  if (isEqual(selectScreenslist.toSorted(), old.selectScreenslist.toSorted())) return old.selectScreenslist;

  const isFollowing = screenViewStateAtom.get() === OnOff.on || viewScreenList.length === 0;
  const edited = findUnseenChange(['selected layers']) ? activatedScreen : undefined;
  const shown = edited ? [...new Set([...selectScreenslist, edited.guid])] : selectScreenslist;
  writeChangedFields(useEditorStore, {
    screenEditSelectEdit: { selectScreenslist },
    viewScreenList: isFollowing && selectScreenslist.length > 0 ? keepIfEqual(viewScreenList, shown) : viewScreenList,
  });
  if (isFollowing && !edited) activateScreenFromList(selectScreenslist);
  return selectScreenslist;
}

/**
 * Selects screens by the operator's own choice. Only another console's choice overrules it, and no mere list of
 * screens.
 */
export function selectOwnChoice(guids: readonly string[]): readonly string[] {
  ownChoiceStandsUntilMs = performance.now() + OWN_CHOICE_STANDS_MS;
  noteChangeBegin(['chosen screens']);
  if (useEditorStore.getState().replacedChoices.length > 0) useEditorStore.setState({ replacedChoices: [] });
  return selectScreensForEdit(guids);
}

/** Takes over what the devices have selected whenever that changes, also by a load. Gives the function that ends it. */
export function followScreenSelection(): () => void {
  let hasHadScreens = false;
  function adoptIfChanged(): void {
    // Without any screens the project was closed. The next one has a choice of its own.
    if (useScreenStore.getState().normalScreenList.length === 0) ownChoiceStandsUntilMs = 0;
    const before = lastMarks;
    lastMarks = readMarks();
    const { normalScreenList } = useScreenStore.getState();
    const newMarks = new Map(
      normalScreenList.map((group) => [
        group.guid,
        findNewMark(group, before.get(group.guid), lastMarks.get(group.guid)),
      ]),
    );
    const isAnyGone = [...before.keys()].some((guid) => !lastMarks.has(guid));
    const isAnyMarked = [...newMarks.values()].some((mark) => mark !== undefined);
    if (isHeld || performance.now() < ownChoiceStandsUntilMs) return;
    hasHadScreens ||= before.size > 0;
    // The first list brings a choice that was made before the page was there. Any later one may come just before a press,
    // also that of the next project.
    if (isAnyMarked && hasHadScreens) chooseUnseen(() => adoptMarks(newMarks));
    else if (isAnyMarked || isAnyGone) adoptMarks(newMarks);
  }
  lastMarks = new Map();
  ownChoiceStandsUntilMs = 0;
  adoptIfChanged();
  return watchFields(useScreenStore, ['normalScreenList'], adoptIfChanged);
}

/** Changes marks on the devices without selecting by them. */
export function keepSelectionDuring(change: () => void): void {
  isHeld = true;
  try {
    change();
  } finally {
    isHeld = false;
  }
}
