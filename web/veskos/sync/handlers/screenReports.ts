import { CommandCategory } from '../../foundation/enums/keyArea';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { DeskShare } from '../../worker/modelTypes';
import { PageMessageKind, WorkerCustomTag } from '../../worker/protocol';
import { changeReportedShare } from '../../worker/screenReports';
import type { DataChangeManager } from '../DataChangeManager';
import { replaceHabitBindings } from '../keyBindings/changeHabit';
import { readKeyLayout } from '../keyBindings/KeyLayout';
import {
  getScreenIdOn,
  hasOutputs,
  type ReportedScreen,
  type ReportedSuperScreen,
  type ScreenFacts,
  toManagedScreen,
  toManagedSuperScreen,
} from '../payload/managedScreens';
import type { ShowState } from '../showState';
import { isCreatedOnKey, type Reporter } from './reporter';
import { deleteScreen, showSelection } from './screens';

/** Reports name a screen in one of these ways. */
interface ScreenName {
  guid?: string;
  screenGuid?: string;
  screenId?: number;
}

type Named<Fields = object> = readonly (ScreenName & Fields)[];
type MosaicEntry = Omit<ReportedScreen, 'general' | 'screenIdObj'> &
  Partial<Pick<ReportedScreen, 'screenIdObj'>> & { sn?: string };

/** Takes new screens. Some devices send a lone one without a list around it. */
export function createNormalScreenTag(
  manager: DataChangeManager,
  body: ReportedScreen | readonly ReportedScreen[],
  reporter: Reporter,
): void {
  for (const record of [body].flat()) takeNewScreen(manager, record, reporter);
}

/** Takes a new screen. Every device of a shared screen sends such a report, and tells only of its own outputs. */
function takeNewScreen(manager: DataChangeManager, record: ReportedScreen, reporter: Reporter): void {
  const { state } = manager;
  const { sn } = reporter;
  if (adoptPlaceholder(state, record, reporter) && !isCreatedOnKey(reporter)) keepAdoptedKey(manager, record.guid);
  const known = state.screens.get(record.guid);
  // A report without the list of devices speaks only for its own.
  const snList = record.snList?.length ? record.snList : [...new Set([...(known?.snList ?? []), sn])];
  const screen = toManagedScreen({ ...record, snList }, { originId: manager.projectId });
  const outputSnList = [...new Set([...(known?.outputSnList ?? []), ...(hasOutputs(record) ? [sn] : [])])];
  state.screens.set(screen.uid, {
    ...screen,
    screenId: known?.screenId ?? screen.screenId,
    deviceList: [...(known?.deviceList ?? []).filter((share) => share.sn !== sn), toReportedShare(record, sn)],
    outputSnList,
    isEmpty: outputSnList.length === 0,
    createTime: screen.createTime || known?.createTime,
  });
  if (isCreatedOnKey(reporter)) noteCreationKey(manager, record);
  const awaitsKey = isCreatedOnKey(reporter) && !readKeyLayout(manager).getScreenKeys(screen.uid)?.length;
  if (!awaitsKey) manager.startDataChange();
}

/** Makes the share of a device from its own report, which may leave out what is off. */
function toReportedShare({ guid, screenId, freeze, ftb, pgmEdit }: ReportedScreen, sn: string): DeskShare {
  const { off } = OnOff;
  const states = { freeze: freeze ?? off, ftb: ftb ?? { enable: off }, pgmEdit: pgmEdit ?? off };
  return { sn, screenInfo: { guid, screenId, ...states } };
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

export function createSuperScreenTag(
  manager: DataChangeManager,
  record: ReportedSuperScreen,
  reporter: Reporter,
): void {
  const createTime = manager.state.screens.get(record.guid)?.createTime;
  if (isCreatedOnKey(reporter)) noteCreationKey(manager, record);
  manager.state.screens.set(record.guid, { ...toManagedSuperScreen(record), createTime });
  manager.startDataChange();
}

/**
 * Takes the outputs of a screen. An entry speaks for one device: the outputs that the screen has on the others stay.
 */
export function screenMosaicTag(manager: DataChangeManager, entries: readonly MosaicEntry[], reporter: Reporter): void {
  const { state } = manager;
  if (entries[0]) adoptPlaceholder(state, entries[0], reporter);
  for (const entry of entries) {
    const screen = state.screens.get(entry.guid);
    if (!screen) continue;
    const sn = entry.sn ?? reporter.sn;
    const others = screen.outputSnList.filter((other) => other !== sn);
    const outputSnList = hasOutputs(entry) ? [...others, sn] : others;
    const createTime = entry.createTime || screen.createTime;
    state.screens.set(screen.uid, { ...screen, outputSnList, isEmpty: outputSnList.length === 0, createTime });
  }
  const { uid, isEmpty } = state.emptyScreenInfo ?? {};
  if (!isEmpty || entries.some(({ guid }) => guid !== uid)) manager.startDataChange();
}

export function updateNormalScreenNameDataTag(
  manager: DataChangeManager,
  items: Named<{ screenName?: string; general?: { name?: string } }>,
  { sn }: Reporter,
): void {
  changeScreens(manager, items, sn, ({ screenName, general }) => {
    const name = screenName || general?.name;
    return name ? { name } : {};
  });
}

export function updateSuperScreenNameTag(
  manager: DataChangeManager,
  item: ReportedSuperScreen,
  { sn }: Reporter,
): void {
  changeScreens(manager, [item], sn, ({ name }) => ({ name }));
}

/** Makes the handler for a switch of whole screens, such as freeze. */
const takesSwitch =
  (tag: DeviceReportTag) =>
  (manager: DataChangeManager, data: Named, { sn }: Reporter): void => {
    const { screens } = manager.state;
    for (const screen of screens.values()) screens.set(screen.uid, changeReportedShare(screen, { tag, sn, data }));
    manager.startDataChange();
  };

export const screenFreezeTag = takesSwitch(DeviceReportTag.screenFreezeTag);
export const screenFtbTag = takesSwitch(DeviceReportTag.screenFtbTag);
export const screenPgmEditTag = takesSwitch(DeviceReportTag.screenPgmEditTag);

/**
 * Takes over a selection that another console has made. The echoes of our own come device by device, when the page may
 * have sent a newer one.
 */
export function screenSelectTag(
  manager: DataChangeManager,
  items: Named<{ select: OnOff }>,
  { sn, isOwn }: Reporter,
): void {
  if (isOwn) return;
  const { state } = manager;
  for (const item of items) {
    const screen = findScreen(state, item, sn);
    if (!screen || screen.type === ScreenType.null) continue;
    if (item.select) state.selectedUids.add(screen.uid);
    else state.selectedUids.delete(screen.uid);
  }
  showSelection(manager);
}

/** Takes a deleted screen off its device. A shared screen goes with its last device. */
export function deleteNormalScreenTag(manager: DataChangeManager, items: Named, { sn }: Reporter): void {
  const { state } = manager;
  const gone: string[] = [];
  for (const screen of items.flatMap((item) => findScreen(state, item, sn) ?? [])) {
    const withoutDevice = (list: string[]) => list.filter((other) => other !== sn);
    const [snList, outputSnList] = [withoutDevice(screen.snList), withoutDevice(screen.outputSnList)];
    if (snList.length === 0) gone.push(screen.uid);
    else state.screens.set(screen.uid, { ...screen, snList, outputSnList, isEmpty: outputSnList.length === 0 });
  }
  dropScreens(manager, gone);
}

export function deleteSuperScreenTag(manager: DataChangeManager, items: readonly { guid: string }[]): void {
  dropScreens(
    manager,
    items.map(({ guid }) => guid),
  );
}

function dropScreens(manager: DataChangeManager, uids: readonly string[]): void {
  const extra = deleteScreen(manager, uids);
  if (extra.length === 0) return;
  manager.model.postToPage({
    type: PageMessageKind.custom,
    payload: { tag: WorkerCustomTag.deleteScreenOrder, data: { extra } },
  });
}

function changeScreens<Item extends ScreenName>(
  manager: DataChangeManager,
  items: readonly Item[],
  sn: string,
  change: (item: Item) => Partial<ScreenFacts>,
): void {
  for (const item of items) {
    const screen = findScreen(manager.state, item, sn);
    if (!screen) continue;
    manager.state.screens.set(screen.uid, { ...screen, ...change(item) });
    manager.startDataChange();
  }
}

/**
 * Finds the screen that a report names: by the guid if there is one, since the same id may name another screen on the
 * next device.
 */
function findScreen({ screens }: ShowState, { guid, screenGuid, screenId }: ScreenName, sn: string) {
  const uid = screenGuid || guid;
  if (uid) return screens.get(uid);
  return [...screens.values()].find((screen) => screen.snList.includes(sn) && getScreenIdOn(screen, sn) === screenId);
}

/**
 * Puts a new screen in the place and on the key of its placeholder, the empty screen that was shown while a key created
 * it. The report must answer this console and have the placeholder's name. True when it has.
 */
function adoptPlaceholder(state: ShowState, record: MosaicEntry | ReportedScreen, { sn, isOwn }: Reporter): boolean {
  const { guid: uid, screenId, snList: listed, screenIdObj } = record;
  const { emptyScreenInfo } = state;
  if (!emptyScreenInfo || emptyScreenInfo.snList.length > 0) return false;
  const oldUid = emptyScreenInfo.uid;
  // The page may have sent a new list of screens meanwhile, which does not hold the placeholder.
  const placeholder = state.screens.get(oldUid) ?? emptyScreenInfo;
  const isNamesake = !('general' in record) || record.general.name === placeholder.name;
  if (!isOwn || !isNamesake || screenIdObj?.type === ScreenType.MVR || state.screens.has(uid)) return false;

  const snList = listed?.length ? [...listed] : [sn];
  state.screens.delete(oldUid);
  state.screens.set(uid, { ...placeholder, uid, screenId, snList });
  if (state.selectedUids.delete(oldUid)) state.selectedUids.add(uid);
  if (state.activeScreen?.uid === oldUid) state.activeScreen = { ...state.activeScreen, uid };
  state.emptyScreenInfo = { ...emptyScreenInfo, uid, snList };
  state.temporaryBindingData = state.temporaryBindingData.map((binding) =>
    binding.businessId === oldUid ? { ...binding, businessId: uid } : binding,
  );
  return true;
}
