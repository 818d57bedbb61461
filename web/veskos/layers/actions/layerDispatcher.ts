import { useEditorStore } from '../layerEditorStore';
import { placementActions } from '../placement/placementActions';
import { copyLayers } from './copyLayers';
import { deleteLayers } from './deleteLayers';
import type { LayerAction, LayerActionHandlers } from './layerAction';
import { orderSelectedLayer } from './orderLayer';
import { selectLayers } from './selectLayers';
import { sourceRemoteCtlAction } from './sourceRemoteCtl';

const LAYER_ACTION_HANDLERS: LayerActionHandlers = {
  ...placementActions,
  layerSelect: ({ selectedLayerIds }) => selectLayers(selectedLayerIds),
  layerZOrder: orderSelectedLayer,
  layerCopy: copyLayers,
  sourceRemoteCtl: sourceRemoteCtlAction,
  layerDelete: () => deleteLayers(useEditorStore.getState().selectedLayerIdData),
};

/**
 * Carries out an action on layers. All buttons, menus and keys come through here. Each action tells the operator itself
 * what went wrong.
 */
export function layerDispatcher({ type, params }: LayerAction): void {
  LAYER_ACTION_HANDLERS[type](params as never);
}
