import { type LayerAlignType, LayerCopyType, LayerPavingType, LayerZOrderType } from '../../foundation/enums/layer';
import { clearScreenLayers } from '../../layers/actions/deleteLayers';
import type { LayerAction } from '../../layers/actions/layerAction';
import { layerDispatcher } from '../../layers/actions/layerDispatcher';
import { applyLayerLayoutTemplate } from '../../layers/layouts/applyLayerLayoutTemplate';
import { createLayerLayout, deleteLayerLayout, editLayerLayout } from '../../layers/layouts/layoutLibrary';
import { setScreenAudio } from '../../screens/settings/screenAudio';
import { applyActiveScreenBrightness } from '../../screens/settings/screenBrightness';
import { canvasHostAtom } from '../canvas/canvasHost';
import { toggleScreenSenseLock } from './screenSenseLock';

const dispatches = (action: LayerAction) => () => layerDispatcher(action);

const fitCanvasToContent = () => canvasHostAtom.get()?.handleCanvasResponsive();

/** Fits the view to the selected layers. Without a selection it stays as it is. */
const fitCanvasToSelection = () => canvasHostAtom.get()?.handleCanvasResponsive(true);

/** The actions of the bar above the canvas, by name. Each looks for obstacles itself. */
export const toolbarActionHandlers = {
  onResetView: () => canvasHostAtom.get()?.handleResetView(),
  onEnlarge: () => canvasHostAtom.get()?.handleCanvasZoom('zoomIn'),
  onShrink: () => canvasHostAtom.get()?.handleCanvasZoom('zoomOut'),
  onFitScreen: fitCanvasToContent,
  onFitSelected: fitCanvasToSelection,
  onHorPaving: dispatches({ type: 'layerPaving', params: LayerPavingType.horizontal }),
  onVerticalPaving: dispatches({ type: 'layerPaving', params: LayerPavingType.vertical }),
  onFullScreen: dispatches({ type: 'layerPaving', params: LayerPavingType.fullscreen }),
  onLock: toggleScreenSenseLock,
  onForward: dispatches({ type: 'layerZOrder', params: LayerZOrderType.Forward }),
  onBackward: dispatches({ type: 'layerZOrder', params: LayerZOrderType.Backward }),
  onTop: dispatches({ type: 'layerZOrder', params: LayerZOrderType.Top }),
  onBottom: dispatches({ type: 'layerZOrder', params: LayerZOrderType.Bottom }),
  onCopy: dispatches({ type: 'layerCopy', params: LayerCopyType.normal }),
  onMirror: dispatches({ type: 'layerCopy', params: LayerCopyType.horizontal }),
  onAlign: (params: LayerAlignType) => layerDispatcher({ type: 'layerAlignPosition', params }),
  onClear: clearScreenLayers,
  onScreenBrightnessChange: applyActiveScreenBrightness,
  onCreateTemplate: createLayerLayout,
  onChangeTemplate: applyLayerLayoutTemplate,
  onDeleteTemplate: deleteLayerLayout,
  onEditTemplate: editLayerLayout,
  onScreenAudioSetting: setScreenAudio,
};
