import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { areaItemsOf, listSourceItems } from '../areas/bindableItems';
import { fillAreaPage } from '../areas/placeItems';
import { SOURCE_AREA_TYPES } from '../constants';
import { controlKeyNumbers, getAreaKeyNumbers } from '../keys/paging';

interface Placing {
  consoleType: ConsoleType | undefined;
  /** Whether objects without a position lie on free keys. */
  placesFree: boolean;
  /** The type of the areas that are filled. Without it, all are. */
  areaType?: CommandCategory;
}

/** Lays the objects of each area on the keys of the page that it shows. Changes the keyboard. */
export function placeBusinessItems(keyboard: readonly KeyArea[], { consoleType, placesFree, areaType }: Placing): void {
  const isMini = consoleType === ConsoleType.orlanmini;
  for (const area of keyboard) {
    if (area.areaType === CommandCategory.custom || (areaType && area.areaType !== areaType)) continue;
    const isJoined = area.isMixScreen && !isMini;
    // The even one of two joined areas is filled together with the odd one.
    if (isJoined && area.screenId % 2 === 0) continue;
    const isOfSources = isMini && SOURCE_AREA_TYPES.includes(area.areaType);
    const items = isOfSources ? listSourceItems(area.areaType) : areaItemsOf(area.areaType);
    const partner = isJoined ? keyboard.find(({ screenId }) => screenId === area.screenId + 1) : undefined;

    // A small console counts each area by itself, also one that an older configuration calls joined.
    const whole = { ...area, isMixScreen: isJoined, children: [...area.children, ...(partner?.children ?? [])] };
    fillAreaPage(whole, 0, controlKeyNumbers(whole.children), items, placesFree);
    if (!partner) {
      area.children = whole.children;
      continue;
    }
    const ownKeys = getAreaKeyNumbers(area.screenId);
    area.children = whole.children.filter(({ key }) => ownKeys.includes(key));
    partner.children = whole.children.filter(({ key }) => !ownKeys.includes(key));
    partner.currentIndex = area.currentIndex;
  }
}
