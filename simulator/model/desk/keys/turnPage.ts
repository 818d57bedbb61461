import { ConsoleKeyCode } from '../../../../web/veskos/foundation/enums/desk';
import { CommandCategory } from '../../../../web/veskos/foundation/enums/keyArea';
import type { Desk } from '../sections';
import { findLastPosition } from './objectsOnKeys';
import { countObjectKeys, getPanel, type PanelKey } from './panel';

/** Turns an area to its next page. The first one follows the last, since most areas have no key to turn back. */
export function turnPage(desk: Desk, { area, page, entry }: PanelKey): void {
  const { pages, model } = getPanel(desk);
  const pageCount = countPages();
  const step = entry?.keyMode === ConsoleKeyCode.pageUp ? pageCount - 1 : 1;
  pages[area.areaFixId] = (page + step) % pageCount;

  function countPages(): number {
    const lastConfigured = Math.max(0, ...area.keyList.map(({ pageIndex }) => pageIndex)) + 1;
    if (area.areaType === CommandCategory.custom) return lastConfigured;
    const perPage = Math.max(1, countObjectKeys(model, area));
    return Math.max(1, Math.ceil(findLastPosition(desk, area.areaType) / perPage));
  }
}
