import { logger } from '../../foundation/logging/logger';
import { useEditorStore } from '../layerEditorStore';
import { placementActions } from '../placement/placementActions';
import { copyLayers } from './copyLayers';
import { deleteLayers } from './deleteLayers';
import type { LayerAction, LayerActionHandlers, LayerActionType } from './layerAction';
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

/** The placements that the log tells with the selection, because where they put a layer depends on much. */
const LOGGED_ACTIONS: Partial<Record<LayerActionType, string>> = {
  layerFullInterface: 'layerFullInterfaceAction',
  layerFullCanvas: 'layerFullCanvasAction',
  layerFollowCanvas: 'layerFollowCanvasAction',
  layerFullScreen: 'layerFullScreenAction',
  layerPoint: 'layerPointToPointAction',
};

/**
 * Carries out an action on layers. All buttons, menus and keys come through here. Each action tells the operator itself
 * what went wrong.
 */
export function layerDispatcher({ type, params }: LayerAction): void {
  const name = LOGGED_ACTIONS[type];
  if (name) logger.info(`[LayerManage] ${name} params=${JSON.stringify(params)}${describeSelection()}`);
  LAYER_ACTION_HANDLERS[type](params as never);
}

function describeSelection(): string {
  const { selectedLayerData, selectedLayerIdData } = useEditorStore.getState();
  const [layers, ids] = [selectedLayerData, selectedLayerIdData].map((list) => JSON.stringify(list));
  return ` selectedLayerData=${layers} selectedLayerIdData=${ids}`;
}
