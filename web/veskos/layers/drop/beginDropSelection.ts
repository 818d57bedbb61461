import { isEqual } from '../../../common/isEqual';
import { filterLayersById } from '../../device/layerRules/layerLookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { selectLayers } from '../actions/selectLayers';
import { useEditorStore } from '../layerEditorStore';

/**
 * The selection that the last drop has made. The next drop may have begun before that, and must not take it for a
 * choice of the operator.
 */
let lastSelection: readonly DeviceKey[] | undefined;

/**
 * Notes what is selected when a drop begins. Gives the function that selects what the drop has made: a late answer must
 * not replace a selection that the operator has made since.
 */
export function beginDropSelection(): (dropped: readonly DeviceKey[]) => void {
  const { activatedScreen, selectedLayerIdData } = useEditorStore.getState();
  return (dropped) => {
    const now = useEditorStore.getState();
    // A layer that the new one has replaced is no longer selected, without the operator's doing.
    const isLeft = (key: DeviceKey) => filterLayersById([key], now.layerList).length > 0;
    const left = selectedLayerIdData.filter(isLeft);
    const hasMovedOn =
      !isEqual(now.selectedLayerIdData.filter(isLeft), left) && now.selectedLayerIdData !== lastSelection;
    if (now.activatedScreen !== activatedScreen || hasMovedOn) return;
    selectLayers(dropped);
    lastSelection = useEditorStore.getState().selectedLayerIdData;
  };
}
