// Decides which object each key of an area shows.
import { KeyLight } from '../../foundation/enums/deskKeys';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceType } from '../../foundation/enums/source';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import type { KeyBusinessItem } from '../keys/businessItems';
import { isControlKey, resetAreaPage } from '../keys/paging';
import { areaItemsOf } from './bindableItems';

/**
 * Fills the page that an area shows. Objects without a position, which `placesFree` lays on free keys, first fill the
 * pages before it. The positions of the items are used up, so pass copies.
 */
export function fillAreaPage(
  area: KeyArea,
  firstPage: number,
  controlKeys: readonly number[],
  items: KeyBusinessItem[],
  placesFree: boolean,
): KeyArea {
  const shownPage = Math.max(firstPage, area.currentIndex ?? 0);
  for (let page = firstPage; page <= shownPage; page++) {
    const keys = resetAreaPage(area, controlKeys, page);
    for (const key of keys) if (!isControlKey(key)) placeSavedItem(key, items);
    if (placesFree) placeFreeItems(keys, items);
    if (page === shownPage) area.children = keys;
  }
  return area;
}

/** Shows the object whose positions include that of the key. */
export function placeSavedItem(key: KeyButton, items: KeyBusinessItem[]): void {
  const place = items.findIndex(({ keyPosition }) => keyPosition?.includes(key.keyIndex ?? -1));
  const item = items[place];
  if (!item) return;
  showItem(key, item);
  item.keyPosition = item.keyPosition.toSpliced(item.keyPosition.indexOf(key.keyIndex ?? -1), 1);
  if (item.keyPosition.length === 0) items.splice(place, 1);
}

/** Gives the free keys of a page to the objects that have no position. */
export function placeFreeItems(keys: readonly KeyButton[], items: KeyBusinessItem[]): void {
  for (const key of keys) {
    if (key.businessID !== undefined || isControlKey(key)) continue;
    const place = items.findIndex(({ keyPosition }) => !keyPosition?.length);
    const [item] = place < 0 ? [] : items.splice(place, 1);
    if (!item) return;
    showItem(key, item);
  }
}

function showItem(key: KeyButton, { id, name, areaType, type }: KeyBusinessItem): void {
  const isLink = areaType === CommandCategory.input && type === LayerSourceType.IPCSplice;
  Object.assign(key, { text: name, state: KeyLight.dark, businessID: id, linkInfo: isLink ? { isLink } : undefined });
}

/** The number of pages that an area needs for its objects, at least one. */
export function countAreaPages(
  { areaType, children }: Pick<KeyArea, 'areaType' | 'children'>,
  placesFree: boolean,
): number {
  const positions = areaItemsOf(areaType).flatMap(({ keyPosition }) => (keyPosition?.length ? keyPosition : [0]));
  const perPage = Math.max(1, children.filter((key) => !isControlKey(key)).length);
  const last = positions.reduce((highest, position) => Math.max(highest, position), 0);
  return Math.max(1, Math.ceil(last / perPage), placesFree ? Math.ceil(positions.length / perPage) : 1);
}
