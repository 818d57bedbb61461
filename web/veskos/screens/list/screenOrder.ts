// The order in which the operator has put the screens. It holds on every page and on the desk.
import * as v from 'valibot';
import { keepIfEqual } from '../../../common/isEqual';
import { OnOff, ScreenGroupKind } from '../../foundation/enums/screen';
import { buildScreenGroupOrder, type ScreenGroupOrder } from '../../foundation/layout/screenGroupOrder';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { NormalScreenGroup } from '../../foundation/types/screen';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { sortByPlaceIn } from '../../sync/payload/sortByPlaceIn';
import type { ScreenShare } from '../model/screenSetting';
import { useScreenStore } from '../stores/screenStore';

const STORAGE_KEY = 'screen_order';

const toOrder = (screens: readonly ScreenListItem[]): ScreenGroupOrder =>
  buildScreenGroupOrder([
    { key: ScreenGroupKind.normal, list: screens.filter(({ isSuperScreen }) => !isSuperScreen) },
    { key: ScreenGroupKind.super, list: screens.filter(({ isSuperScreen }) => isSuperScreen) },
  ]);

const NO_ORDER = toOrder([]);

const ids = v.fallback(v.array(v.string()), []);
const STORED_ORDER = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({ groupOrder: v.fallback(v.array(v.string()), NO_ORDER.groupOrder), normalOrder: ids, superOrder: ids }),
);

export function restoreScreenOrder(): void {
  const stored = v.safeParse(STORED_ORDER, pageStorage.getItem(STORAGE_KEY));
  useScreenStore.setState({ screenOrderData: stored.success ? stored.output : undefined });
}

const [NORMAL_GROUP = '', SUPER_GROUP = ''] = NO_ORDER.groupOrder;

const groupOf = ({ isSuperScreen }: ScreenListItem) => (isSuperScreen ? SUPER_GROUP : NORMAL_GROUP);

/**
 * Puts the screens in order, one group after the other, the normal screens first unless told otherwise. Screens that
 * were never placed come last.
 */
export function orderScreens(screens: readonly ScreenListItem[], order = NO_ORDER): ScreenListItem[] {
  const placed = sortByPlaceIn([...order.normalOrder, ...order.superOrder], screens, ({ id }) => id);
  const lastGroup = order.groupOrder[0] === SUPER_GROUP ? NORMAL_GROUP : SUPER_GROUP;
  return placed.sort((a, b) => Number(groupOf(a) === lastGroup) - Number(groupOf(b) === lastGroup));
}

export function readOrderedScreens(): ScreenListItem[] {
  const { screenList, screenOrderData } = useScreenStore.getState();
  return orderScreens(screenList, screenOrderData);
}

interface ListMove {
  id: string;
  atIndex: number;
  /** The rows that the operator sees, where a page lists only some of the screens. */
  listed?: readonly string[];
}

/** Moves a screen within its group. `atIndex` counts within that. */
export function moveScreenInList({ id, atIndex, listed }: ListMove): void {
  const screens = readOrderedScreens();
  const moved = screens.find((screen) => screen.id === id);
  if (!moved) return;
  const others = screens.filter((screen) => screen !== moved && screen.isSuperScreen === moved.isSuperScreen);
  const otherGroup = screens.filter((screen) => screen.isSuperScreen !== moved.isSuperScreen);
  const seen = others.filter((screen) => listed?.includes(screen.id) ?? true);
  const next = seen[Math.max(0, atIndex)];
  const place = next ? others.indexOf(next) : others.findLastIndex((screen) => seen.includes(screen)) + 1;
  saveScreenOrder([...others.toSpliced(place, 0, moved), ...otherGroup]);
}

/**
 * Whether a screen can be dropped on another one. It may take its place in the same group. Alone in its group, it may
 * also go before or after the other.
 */
export function canMoveScreenAcrossGroup(
  screen: ScreenListItem | undefined,
  originalScreen: ScreenListItem | undefined,
): boolean {
  if (!screen || !originalScreen) return false;
  if (groupOf(screen) === groupOf(originalScreen)) return true;
  const screens = readOrderedScreens();
  const others = screens.filter((one) => groupOf(one) === groupOf(originalScreen));
  const isAtEdge = [others[0]?.id, others.at(-1)?.id].includes(originalScreen.id);
  return screens.length === others.length + 1 && isAtEdge;
}

/** Puts the group of a lone screen to the other side of the group that it was dropped on. */
export function moveScreenAcrossGroup(id: string, ontoId: string): boolean {
  const find = (wanted: string) => readOrderedScreens().find((screen) => screen.id === wanted);
  const [screen, onto] = [find(id), find(ontoId)];
  if (!screen || !onto || groupOf(screen) === groupOf(onto) || !canMoveScreenAcrossGroup(screen, onto)) return false;
  const wasFirst = readOrderedScreens()[0] === screen;
  const [own, other] = [groupOf(screen), groupOf(onto)];
  const old = useScreenStore.getState().screenOrderData ?? NO_ORDER;
  store({ ...old, groupOrder: wasFirst ? [other, own] : [own, other] });
  return true;
}

/** Gives what a device has of its enabled screens, in the operator's order. */
export const getEnabledDeviceScreens = (
  normalScreenList: readonly NormalScreenGroup[],
  deviceSn: string,
): ScreenShare[] =>
  sortByPlaceIn(
    useScreenStore.getState().screenOrderData?.normalOrder ?? [],
    normalScreenList
      .flatMap(({ deviceList }) => deviceList)
      .filter(({ sn, screenInfo }) => sn === deviceSn && screenInfo.enable === OnOff.on)
      .map(({ sn, screenInfo }) => ({ ...screenInfo, sn })),
    ({ guid }) => guid,
  );

export const dropFromScreenOrder = (guids: readonly string[]) =>
  changeOrderLists((list) => list.filter((id) => !guids.includes(id)));

/** Gives the place of a screen to the same screen with a new guid. */
export const replaceInScreenOrder = (oldGuid: string, guid: string) =>
  changeOrderLists((list) => list.map((id) => (id === oldGuid ? guid : id)));

/** Stores the order. All projects share one, so the screens that are not listed now keep their places. */
function saveScreenOrder(screens: readonly ScreenListItem[]): void {
  const old = useScreenStore.getState().screenOrderData ?? NO_ORDER;
  const listed = toOrder(screens);
  const join = (shown: string[], before: string[]) => [...new Set([...shown, ...before])];
  store({
    groupOrder: old.groupOrder,
    normalOrder: join(listed.normalOrder, old.normalOrder),
    superOrder: join(listed.superOrder, old.superOrder),
  });
}

function changeOrderLists(change: (list: string[]) => string[]): void {
  const old = useScreenStore.getState().screenOrderData;
  if (old)
    store(keepIfEqual(old, { ...old, normalOrder: change(old.normalOrder), superOrder: change(old.superOrder) }));
}

function store(screenOrderData: ScreenGroupOrder): void {
  useScreenStore.setState({ screenOrderData });
  pageStorage.setItem(STORAGE_KEY, JSON.stringify(screenOrderData));
}
