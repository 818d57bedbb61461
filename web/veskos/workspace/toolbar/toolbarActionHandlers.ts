import { LayerCopyType, LayerPavingType, LayerZOrderType } from '../../foundation/enums/layer';
import { businessLogger } from '../../foundation/logging/logger';
import { copyLayers } from '../../layers/actions/copyLayers';
import { clearScreenLayers } from '../../layers/actions/deleteLayers';
import { orderSelectedLayer } from '../../layers/actions/orderLayer';
import { useEditorStore } from '../../layers/layerEditorStore';
import { applyLayerLayoutTemplate } from '../../layers/layouts/applyLayerLayoutTemplate';
import { layerLayouts } from '../../layers/layouts/layoutLibrary';
import { placementActions } from '../../layers/placement/placementActions';
import { setScreenAudio } from '../../screens/settings/screenAudio';
import { applyActiveScreenBrightness } from '../../screens/settings/screenBrightness';
import { canvasHostAtom } from '../canvas/canvasHost';
import { toggleScreenSenseLock } from './screenSenseLock';

function fitCanvasToContent(): void {
  try {
    canvasHostAtom.get()?.handleCanvasResponsive();
  } catch (error) {
    const { message: reason, stack } = error instanceof Error ? error : { message: String(error) };
    businessLogger.error('画布自适应失败', {
      screenGuid: useEditorStore.getState().activatedScreen?.guid,
      reason,
      stack,
    });
  }
}

/** Fits the view to the selected layers. Without a selection it stays as it is. */
const fitCanvasToSelection = () => canvasHostAtom.get()?.handleCanvasResponsive(true);

/** The actions of the bar above the canvas, by name. Each looks for obstacles itself. */
export const toolbarActionHandlers = {
  onResetView: () => canvasHostAtom.get()?.handleResetView(),
  onEnlarge: () => canvasHostAtom.get()?.handleCanvasZoom('zoomIn'),
  onShrink: () => canvasHostAtom.get()?.handleCanvasZoom('zoomOut'),
  onFitScreen: fitCanvasToContent,
  onFitSelected: fitCanvasToSelection,
  onHorPaving: () => placementActions.layerPaving(LayerPavingType.horizontal),
  onVerticalPaving: () => placementActions.layerPaving(LayerPavingType.vertical),
  onFullScreen: () => placementActions.layerPaving(LayerPavingType.fullscreen),
  onLock: toggleScreenSenseLock,
  onForward: () => orderSelectedLayer(LayerZOrderType.Forward),
  onBackward: () => orderSelectedLayer(LayerZOrderType.Backward),
  onTop: () => orderSelectedLayer(LayerZOrderType.Top),
  onBottom: () => orderSelectedLayer(LayerZOrderType.Bottom),
  onCopy: () => copyLayers(LayerCopyType.normal),
  onMirror: () => copyLayers(LayerCopyType.horizontal),
  onAlign: placementActions.layerAlignPosition,
  onClear: clearScreenLayers,
  onScreenBrightnessChange: applyActiveScreenBrightness,
  onCreateTemplate: layerLayouts.create,
  onChangeTemplate: applyLayerLayoutTemplate,
  onDeleteTemplate: layerLayouts.remove,
  onEditTemplate: layerLayouts.edit,
  onScreenAudioSetting: setScreenAudio,
};
