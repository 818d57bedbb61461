import { isEqual } from '../../../common/isEqual';
import { filterLayersById } from '../../device/layerRules/layerLookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { useEditorStore } from '../layerEditorStore';
import { selectLayers } from './selectLayers';

/**
 * The selection that the last action has made. The next one may have begun before that, and must not take it for a
 * choice of the operator.
 */
let lastSelection: readonly DeviceKey[] | undefined;

/**
 * Notes what is selected when an action begins. Gives the function that selects the layers that it has made: a late
 * answer must not replace a selection that the operator has made since.
 */
export function selectWhenMade(): (made: readonly DeviceKey[]) => void {
  const { activatedScreen, selectedLayerIdData } = useEditorStore.getState();
  return (made) => {
    const now = useEditorStore.getState();
    // A layer that the new one has replaced is no longer selected, without the operator's doing.
    const isLeft = (key: DeviceKey) => filterLayersById([key], now.layerList).length > 0;
    const left = selectedLayerIdData.filter(isLeft);
    const hasMovedOn =
      !isEqual(now.selectedLayerIdData.filter(isLeft), left) && now.selectedLayerIdData !== lastSelection;
    if (made.length === 0 || now.activatedScreen !== activatedScreen || hasMovedOn) return;
    selectLayers(made);
    lastSelection = useEditorStore.getState().selectedLayerIdData;
  };
}
