// Which screens have a view on the screen page.
import { keepIfEqual } from '../../../common/isEqual';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { watchFields } from '../../foundation/stores/storeFields';
import { readOrderedScreens } from '../list/screenOrder';
import { useScreenStore } from '../stores/screenStore';

const BIG_CONSOLE_VIEW_COUNT = 3;

/** Keeps the list of views in step with the screens. Gives the function that ends it. */
export function followControlScreenList(): () => void {
  updateControlScreenList();
  return watchFields(useScreenStore, ['screenList', 'screenOrderData', 'selectedId'], updateControlScreenList);
}

function updateControlScreenList(): void {
  const { selectedId, selectedType, controlScreenList: old, setControlScreenList } = useScreenStore.getState();
  const screens = readOrderedScreens();
  const index = screens.findIndex(({ id }) => id === selectedId);
  // The selected screen is gone, and another one is about to be selected.
  if (index < 0 && screens.length > 0) return;

  const count = ConfigManage.getExpandCfg()?.isBigConsole ? BIG_CONSOLE_VIEW_COUNT : 1;
  // A view that was clicked must not move away under the pointer.
  const place = selectedType === 'canvasSelect' ? old.findIndex(({ id }) => id === selectedId) : -1;
  const keepsPlace = place >= 0 && place < count && place <= index;
  const run = keepsPlace ? screens.slice(index - place).slice(0, count) : getScreenWindowAround(screens, index, count);
  const views = run.map(({ id, type, deviceList }) => ({ id, type, deviceList, domId: `screenId_${id}` }));
  setControlScreenList(keepIfEqual(old, views));
}

/** The entry stands in the middle, as far as the ends of the list allow. */
function getScreenWindowAround<Entry>(list: readonly Entry[], index: number, count: number): Entry[] {
  const start = Math.max(0, Math.min(index - Math.floor(count / 2), list.length - count));
  return list.slice(start, start + count);
}
