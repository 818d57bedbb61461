import { ownedBy } from '../api/stores/owners';
import { findScreenByGuid } from '../device/screenRules/screenLookup';
import { createAtom } from '../foundation/stores/atom';
import { useEditorStore } from './layerEditorStore';

/** The guid of the screen on which the pointer was pressed last. Empty before the first press. */
const mouseSelectScreenAtom = ownedBy('project', createAtom('mouse-select-screen', ''));

/** Gives the screen that the pointer has chosen on the canvas. A desk key may have activated another one since. */
export const MouseSelectScreenModel = {
  init: ({ mouseSelectScreen }: { mouseSelectScreen: string }) => mouseSelectScreenAtom.set(mouseSelectScreen),
  get mouseSelectScreen() {
    return mouseSelectScreenAtom.get();
  },
  /** The record of the screen, or nothing once the screen is gone. */
  get mouseSelectScreenData() {
    return findScreenByGuid(mouseSelectScreenAtom.get(), useEditorStore.getState().screenListModel);
  },
  setMouseSelectScreen: (guid: string) => mouseSelectScreenAtom.set(guid),
};
