import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../layerEditorStore';
import { firstSelectedScreenWithDevices } from '../screenActivation';

/** The multiviewer that is being edited, by its guid. While there is one, the canvas shows nothing else. @owner view */
export const activeScreenGuidAtom = createAtom<string | undefined>('active-screen-guid', undefined);

/**
 * Brings a multiviewer to the canvas and makes it the active screen, so that all tools for layers work on its windows.
 * The screens that the operator has chosen for the show stay chosen. Gives the function that ends it.
 */
export function editMultiviewer(guid: string): () => void {
  const before = useEditorStore.getState().activatedScreen;
  activeScreenGuidAtom.set(guid);
  useEditorStore.getState().setActivatedScreen({ guid, sceneType: RegionFlag.PGM });
  return () => {
    if (activeScreenGuidAtom.get() === guid) activeScreenGuidAtom.set(undefined);
    if (useEditorStore.getState().activatedScreen?.guid === guid) {
      useEditorStore.getState().setActivatedScreen(findScreenToReturnTo(before));
    }
  };
}

/**
 * Finds the screen to activate afterwards. The canvas may have got other screens meanwhile, by a choice at the desk.
 */
function findScreenToReturnTo(before: ActivatedScreen | undefined): ActivatedScreen | undefined {
  const { viewScreenList, screenListModel } = useEditorStore.getState();
  const isShown = before && viewScreenList.includes(before.guid) && findScreenByGuid(before.guid, screenListModel);
  return isShown ? before : firstSelectedScreenWithDevices(viewScreenList, screenListModel);
}
