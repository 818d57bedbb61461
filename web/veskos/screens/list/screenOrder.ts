// The order in which the operator has put the screens. It holds on every page and on the desk.
import * as v from 'valibot';
import { keepIfEqual } from '../../../common/isEqual';
import { ScreenGroupKind } from '../../foundation/enums/screen';
import { buildScreenGroupOrder, type ScreenGroupOrder } from '../../foundation/layout/screenGroupOrder';
import { pageStorage } from '../../foundation/storage/pageStorage';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { sortByPlaceIn } from '../../sync/payload/sortByPlaceIn';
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

/** The normal screens, then the super screens. Those that were never placed come last in their group. */
export function orderScreens(screens: readonly ScreenListItem[], order = NO_ORDER): ScreenListItem[] {
  const placed = sortByPlaceIn([...order.normalOrder, ...order.superOrder], screens, ({ id }) => id);
  return placed.sort((a, b) => Number(a.isSuperScreen) - Number(b.isSuperScreen));
}

export function readOrderedScreens(): ScreenListItem[] {
  const { screenList, screenOrderData } = useScreenStore.getState();
  return orderScreens(screenList, screenOrderData);
}

/** A screen stays in its group, and `atIndex` counts within that. */
export function moveScreenInList({ id, atIndex }: { id: string; atIndex: number }): void {
  const screens = readOrderedScreens();
  const moved = screens.find((screen) => screen.id === id);
  if (!moved) return;
  const others = screens.filter((screen) => screen !== moved && screen.isSuperScreen === moved.isSuperScreen);
  const otherGroup = screens.filter((screen) => screen.isSuperScreen !== moved.isSuperScreen);
  saveScreenOrder([...others.toSpliced(Math.max(0, atIndex), 0, moved), ...otherGroup]);
}

export const dropFromScreenOrder = (guids: readonly string[]) =>
  changeOrderLists((list) => list.filter((id) => !guids.includes(id)));

/** For a screen that has got another guid. */
export const replaceInScreenOrder = (oldGuid: string, guid: string) =>
  changeOrderLists((list) => list.map((id) => (id === oldGuid ? guid : id)));

/** All projects share the one stored order, so the screens that are not listed now keep theirs. */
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
