import { filterLayersById } from '../../device/layerRules/layerLookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { useEditorStore } from '../layerEditorStore';
import { selectLayers } from './selectLayers';

/**
 * The selection that the last action has made. The next one may have begun before that, and must not take it for a
 * choice of the operator.
 * @owner request
 */
let lastSelection: readonly DeviceKey[] | undefined;

/** How many actions have begun, and which of them has made that selection. An older one that ends later leaves it. */
let actionCount = 0;
let lastAction = 0;

/**
 * Notes what is selected when an action begins. Gives the function that says whether the operator has selected
 * something else since, by the editor as it is or was.
 */
export function noteChoice(): (now?: ReturnType<typeof useEditorStore.getState>) => boolean {
  const { activatedScreen, selectedLayerIdData } = useEditorStore.getState();
  return (now = useEditorStore.getState()) => {
    // A layer that the new one has replaced is no longer selected, without the operator's doing.
    const isLeft = (key: DeviceKey) => filterLayersById([key], now.layerList).length > 0;
    const left = selectedLayerIdData.filter(isLeft);
    const leftNow = now.selectedLayerIdData.filter(isLeft);
    // Each choice has keys of its own, also one that goes back to the same layers.
    const isUntouched = leftNow.length === left.length && leftNow.every((key, at) => key === left[at]);
    const isSame = isUntouched || now.selectedLayerIdData === lastSelection;
    return now.activatedScreen !== activatedScreen || !isSame;
  };
}

/**
 * Gives the function that selects the layers that an action has made: a late answer must not replace a selection that
 * the operator has made since.
 */
export function selectWhenMade(): (made: readonly DeviceKey[]) => void {
  const hasMovedOn = noteChoice();
  const action = ++actionCount;
  return (made) => {
    if (made.length === 0 || action < lastAction || hasMovedOn()) return;
    const { selectedLayerIdData: before } = useEditorStore.getState();
    selectLayers(made);
    lastAction = action;
    const { selectedLayerIdData: selected } = useEditorStore.getState();
    // What was selected already may be the operator's own choice.
    if (selected !== before) lastSelection = selected;
  };
}
