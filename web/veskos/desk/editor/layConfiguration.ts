// Brings the open configuration onto the keys that the editor draws.
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import { KeyLight } from '../../foundation/enums/deskKeys';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig, KeyConfig, KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { renderAreaPage } from '../areas/renderKeys';
import { applyConfiguredArea, listAreaIds } from '../keyboard/renderKeyboard';
import type { PanelLayout } from '../keys/layouts';
import { controlKeyNumbers, findAreaKeyConfig, hasPageKeys, keyIndexOnPage } from '../keys/paging';
import { isKeyBound } from './keyEdits';

interface Look {
  formatMessage: FormatMessage;
  consoleType: ConsoleType | undefined;
  /** The small console that is laid out. */
  miniSn?: string;
  /** The places of the objects in the habit that is chosen. They tell which keys show a spliced source. */
  keyPositions?: readonly KeyPositionBinding[];
}

/** Fills a copy of the layout. Each of its areas shows the page that it names. */
export function layConfiguration(
  layout: PanelLayout,
  config: Pick<CustomConfig, 'areaList' | 'resourceDir'>,
  look: Look,
): KeyArea[] {
  const keyboard = structuredClone(layout) as KeyArea[];
  for (const area of config.areaList) {
    if (area.areaType === CommandCategory.printing) continue;
    const covered = keyboard.filter(({ screenId }) => listAreaIds(area, look.consoleType).includes(screenId));
    // An area that has lost its page keys goes back to its first page, since nothing would lead back there. Two areas
    // that have just been joined may have shown different ones, and go on with the earlier.
    const page = hasPageKeys(area.keyList) ? Math.min(...covered.map(({ currentIndex }) => currentIndex)) : 0;
    for (const keyArea of covered) keyArea.currentIndex = page;
    applyConfiguredArea(area, keyboard, { ...look, resourceDir: config.resourceDir, usesKeyList: true });
    for (const screenKeyBoard of covered) {
      const { currentIndex } = screenKeyBoard;
      renderAreaPage({
        ...look,
        area,
        screenKeyBoard,
        resourceDir: config.resourceDir,
        // On the first page, a key that turns pages tells what it does, and on the others which page it is.
        isEdit: currentIndex > 0,
      });
      for (const key of screenKeyBoard.children) {
        key.state = isInUse(key, findAreaKeyConfig(area, key.key, currentIndex)) ? KeyLight.normal : KeyLight.dark;
      }
    }
    numberKeys(covered);
  }
  return keyboard;
}

const isInUse = (key: KeyButton, entry: KeyConfig | undefined) => isKeyBound(entry ?? key) && entry?.open !== false;

/** Gives the keys the positions that they stand for, and the last area of a pair the arrows for both. */
function numberKeys(areas: readonly KeyArea[]): void {
  const keys = areas.flatMap(({ children }) => children);
  const controlKeys = controlKeyNumbers(keys);
  for (const area of areas) {
    area.isEnablePage = area === areas.at(-1) && hasPageKeys(keys);
    for (const key of area.children) {
      key.keyIndex = keyIndexOnPage(areas[0] ?? area, controlKeys, key, area.currentIndex);
    }
  }
}
