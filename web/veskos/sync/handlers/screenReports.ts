import { CommandCategory } from '../../foundation/enums/keyArea';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { PageMessageKind, WorkerCustomTag } from '../../worker/protocol';
import type { DataChangeManager } from '../DataChangeManager';
import { replaceHabitBindings } from '../keyBindings/changeHabit';
import { readKeyLayout } from '../keyBindings/KeyLayout';
import {
  getScreenIdOn,
  hasOutputs,
  PLACEHOLDER_SCREEN_UID,
  type ReportedScreen,
  type ReportedSuperScreen,
  type ScreenFacts,
  toManagedScreen,
  toManagedSuperScreen,
} from '../payload/managedScreens';
import { toOnOff } from '../payload/toOnOff';
import type { ShowState } from '../showState';
import { isCreatedOnKey, type Reporter } from './reporter';
import { deleteScreen, showSelection } from './screens';

/** Reports name a screen in one of three ways. */
interface ScreenName {
  guid?: string;
  screenGuid?: string;
  screenId?: number;
}

type Named<Fields = object> = readonly (ScreenName & Fields)[];
type MosaicEntry = Omit<ReportedScreen, 'general' | 'screenIdObj'> &
  Partial<Pick<ReportedScreen, 'screenIdObj'>> & { sn?: string };

/** Every device of a shared screen sends one, and tells only of its own outputs. */
export function createNormalScreenTag(manager: DataChangeManager, record: ReportedScreen, reporter: Reporter): void {
  const { state } = manager;
  const { sn } = reporter;
  adoptPlaceholder(state, record, reporter);
  const known = state.screens.get(record.guid);
  const snList = record.snList?.length ? record.snList : [sn];
  const screen = toManagedScreen({ ...record, snList }, { originId: manager.projectId });
  const outputSnList = [...new Set([...(known?.outputSnList ?? []), ...(hasOutputs(record) ? [sn] : [])])];
  state.screens.set(screen.uid, {
    ...screen,
    screenId: known?.screenId ?? screen.screenId,
    screenIds: { ...known?.screenIds, [sn]: screen.screenId },
    outputSnList,
    isEmpty: outputSnList.length === 0,
    createTime: screen.createTime || known?.createTime,
  });
  if (isCreatedOnKey(reporter)) noteCreationKey(manager, record);
  const awaitsKey = isCreatedOnKey(reporter) && !readKeyLayout(manager).getScreenKeys(screen.uid)?.length;
  if (!awaitsKey) manager.startDataChange();
}

/** The service has bound the key, and no report tells of that. Unknown here, the screen would be dealt another one. */
function noteCreationKey(manager: DataChangeManager, { guid, keyPosition }: ReportedScreen): void {
  const { projectId } = manager;
  const habitId = manager.model.getActiveHabitConfig()?.id;
  const positions = [keyPosition ?? []].flat();
  if (habitId === undefined || positions.length === 0) return;
  const object = { businessId: guid, businessType: CommandCategory.screen, businessDetailType: 0, originId: projectId };
  replaceHabitBindings(manager, [{ ...object, positions, habitId, projectId, hide: OnOff.off }]);
}

export function createSuperScreenTag(manager: DataChangeManager, record: ReportedSuperScreen): void {
  const createTime = manager.state.screens.get(record.guid)?.createTime;
  manager.state.screens.set(record.guid, { ...toManagedSuperScreen(record), createTime });
  manager.startDataChange();
}

/** An entry speaks for one device: the outputs that the screen has on the others stay. */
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
  items: Named<{ general: { name: string } }>,
  { sn }: Reporter,
): void {
  changeScreens(manager, items, sn, ({ general }) => ({ name: general.name }));
}

export function updateSuperScreenNameTag(
  manager: DataChangeManager,
  item: ReportedSuperScreen,
  { sn }: Reporter,
): void {
  changeScreens(manager, [item], sn, ({ name }) => ({ name }));
}

export function screenFreezeTag(manager: DataChangeManager, items: Named<{ freeze: OnOff }>, { sn }: Reporter): void {
  changeScreens(manager, items, sn, ({ freeze }) => ({ freeze: toOnOff(freeze) }));
}

export function screenFtbTag(
  manager: DataChangeManager,
  items: Named<{ ftb: { enable: OnOff } }>,
  { sn }: Reporter,
): void {
  changeScreens(manager, items, sn, ({ ftb }) => ({ ftb: toOnOff(ftb.enable) }));
}

export function screenPgmEditTag(manager: DataChangeManager, items: Named<{ pgmEdit: OnOff }>, { sn }: Reporter): void {
  changeScreens(manager, items, sn, ({ pgmEdit }) => ({ pgmEdit: toOnOff(pgmEdit) }));
}

export function screenSelectTag(manager: DataChangeManager, items: Named<{ select: OnOff }>, { sn }: Reporter): void {
  const { state } = manager;
  for (const item of items) {
    const screen = findScreen(state, item, sn);
    if (!screen || screen.type === ScreenType.null) continue;
    if (item.select) state.selectedUids.add(screen.uid);
    else state.selectedUids.delete(screen.uid);
  }
  showSelection(manager, false);
}

/** A shared screen goes with its last device. */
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

/** The guid decides where there is one. The same id may name another screen on the next device. */
function findScreen({ screens }: ShowState, { guid, screenGuid, screenId }: ScreenName, sn: string) {
  const uid = screenGuid || guid;
  if (uid) return screens.get(uid);
  return [...screens.values()].find((screen) => screen.snList.includes(sn) && getScreenIdOn(screen, sn) === screenId);
}

/** The first report of an unknown screen that this console asked for tells the guid of the one on the key. */
function adoptPlaceholder(state: ShowState, record: MosaicEntry, { sn, isOwn }: Reporter): void {
  const { guid: uid, screenId, snList, screenIdObj } = record;
  // A new list of the page does not hold it.
  const placeholder = state.screens.get(PLACEHOLDER_SCREEN_UID) ?? state.emptyScreenInfo;
  if (placeholder?.uid !== PLACEHOLDER_SCREEN_UID) return;
  if (!isOwn || screenIdObj?.type === ScreenType.MVR || state.screens.has(uid)) return;

  state.screens.delete(PLACEHOLDER_SCREEN_UID);
  state.screens.set(uid, { ...placeholder, uid, screenId, snList: snList?.length ? [...snList] : [sn] });
  if (state.selectedUids.delete(PLACEHOLDER_SCREEN_UID)) state.selectedUids.add(uid);
  if (state.activeScreen?.uid === PLACEHOLDER_SCREEN_UID) state.activeScreen = { ...state.activeScreen, uid };
  if (state.emptyScreenInfo?.uid === PLACEHOLDER_SCREEN_UID) state.emptyScreenInfo = { ...state.emptyScreenInfo, uid };
  state.temporaryBindingData = state.temporaryBindingData.map((binding) =>
    binding.businessId === PLACEHOLDER_SCREEN_UID ? { ...binding, businessId: uid } : binding,
  );
}
