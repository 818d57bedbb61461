import { compareScreens } from '../../device/screenRules/screenOrder';
import { ScreenSortWay, ScreenType } from '../../foundation/enums/screen';
import type { ScreenGroupOrder } from '../../foundation/layout/screenGroupOrder';
import type { DeskScreen } from '../../worker/modelTypes';
import { sortByPlaceIn } from './sortByPlaceIn';

export type ScreenOrder = ScreenGroupOrder;

const TYPE_RANKS = [ScreenType.normal, ScreenType.null, ScreenType.LED, ScreenType.AUX, ScreenType.superScreen];

/**
 * Sorts screens as the operator has arranged them. The others follow in the order of their device, super screens last.
 */
export function sortPanelScreens<Screen extends DeskScreen>(
  screens: readonly Screen[],
  sortWay: ScreenSortWay,
  order?: ScreenOrder,
): Screen[] {
  const sorted = screens.toSorted(
    (a, b) =>
      Number(a.isSuperScreen) - Number(b.isSuperScreen) ||
      (sortWay === ScreenSortWay.createTime && a.createTime && b.createTime ? a.createTime - b.createTime : 0) ||
      TYPE_RANKS.indexOf(a.type) - TYPE_RANKS.indexOf(b.type) ||
      a.screenId - b.screenId ||
      compareScreens(a, b),
  );
  return order ? sortByPlaceIn(listUids(order), sorted, ({ guid }) => guid) : sorted;
}

/** Gives the guids in the operator's order. It comes out of the page's storage, where a list may be missing. */
function listUids({ groupOrder = [], normalOrder = [], superOrder = [] }: Partial<ScreenOrder>): string[] {
  const leadingGroup = groupOrder.find((group) => group === 'normal_screen' || group === 'super_screen');
  return leadingGroup === 'super_screen' ? [...superOrder, ...normalOrder] : [...normalOrder, ...superOrder];
}
