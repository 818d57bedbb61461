// The tools that place the selected layers. Some of them set a scale mode, by which the device places a layer itself.
// Even then the page first sends the window that it expects. So the change is drawn at once, assessed, and can be
// undone.

import type { Size } from '../../../common/geometry/shapes';
import { getCoveredOutputsWindow } from '../../device/geometry/layerWindow';
import { getSizeOrDefault, inScreenPixels } from '../../device/geometry/sourceLayerSize';
import { isLogoLayer } from '../../device/layerRules/layerLookup';
import { alignWindow } from '../../device/placement/alignWindow';
import { getCabinetFillWindow, getCanvasFillWindow, snapLayerToTemplateCell } from '../../device/placement/fillWindow';
import { paveWindow } from '../../device/placement/paveWindow';
import { getCoveredBounds } from '../../device/placement/placementScreen';
import { getPointToPointWindow, getResetWindow } from '../../device/placement/sourceSizeWindow';
import {
  AspectLock,
  type LayerAlignType,
  LayerAspectRatio,
  LayerPavingType,
  LayerScaleMode,
} from '../../foundation/enums/layer';
import { logger } from '../../foundation/logging/logger';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { nameLayer, refTo } from '../actions/layerRefs';
import type { FollowUp } from '../actions/layerWindows';
import { readTurnedField } from '../actions/readTurnedField';
import { getLayerAspectValue } from '../attributes/formLayers';
import { freeShape, setAspectMode } from '../attributes/layerAspect';
import type { EditorLayer } from '../editorTypes';
import { inTurn } from '../history/inTurn';
import { useEditorStore } from '../layerEditorStore';
import { isCustomLayout, layerLayouts } from '../layouts/layoutLibrary';
import { findShownSize } from '../lookups/sourceSize';
import { findScreenOfLayer, getShareWindow, placeLayers } from './placeLayers';
import { returningPlacement } from './returningPlacement';
import { changeScaleModes, setLayersScaleMode, supportsScaleMode } from './scaleMode';
import { toggleLayersLock } from './toggleLayersLock';

const { followCanvas, fullScreen, ptp } = LayerScaleMode;

const findFirstSelected = () => useEditorStore.getState().selectedLayerData[0];

const hasLockedShape = ({ aspectRatio }: EditorLayer) => aspectRatio.locked === AspectLock.lock;

/**
 * Gives layers with a locked shape the ratio of their source. Otherwise the lock would pull them back to the old shape
 * at the next resize.
 */
const takeShapeOfSource: FollowUp = (layers) =>
  setAspectMode(layers.filter(hasLockedShape), LayerAspectRatio.OriginalRatio);

/**
 * Gives a size in pixels of the screen. On a screen with a physical size, one pixel of the source counts as one physical
 * unit.
 */
function toScreenSize(size: Partial<Size>, screen: ScreenRecord): Size {
  const { width, height } = getSizeOrDefault(inScreenPixels(size, screen));
  return { width: Math.round(width), height: Math.round(height) };
}

const paveLayers = (type: LayerPavingType) =>
  placeLayers(
    type === LayerPavingType.fullscreen ? 'resize' : 'pave',
    (layer, place, screen) => {
      const { window, aspectRatio } = layer;
      const lockedRatio = hasLockedShape(layer)
        ? getLayerAspectValue(layer, aspectRatio.aspectRatio, window)
        : undefined;
      const layout = type === LayerPavingType.fullscreen ? layerLayouts.findApplied(layer.sn, screen) : undefined;
      if (!layout || !isCustomLayout(layout)) return paveWindow(window, place, { type, lockedRatio });
      const share = { ...place, window: getShareWindow(screen, layer.sn) };
      return paveWindow(window, share, { type, lockedRatio, margin: layout.margin });
    },
    freeShape(useEditorStore.getState().selectedLayerData),
  );

const alignLayers = (type: LayerAlignType) =>
  placeLayers('move', ({ window }, place) => alignWindow(window, place, type, findFirstSelected()?.window ?? window));

const fillsByItself = (layer: EditorLayer) =>
  supportsScaleMode(layer, fullScreen) && findScreenOfLayer(layer)?.deviceList.length === 1;

const fillScreen = () =>
  placeLayers(
    'resize',
    (layer, place) => (fillsByItself(layer) ? place.window : getCabinetFillWindow(layer.window, place)),
    (layers) => setLayersScaleMode(layers.filter(fillsByItself), fullScreen),
  );

const fillLayersToCanvas = () => placeLayers('resize', ({ window }, place) => getCanvasFillWindow(window, place));

const fillLayersToOutputs = () =>
  placeLayers('resize', ({ window }, _place, { mosaic }) => getCoveredOutputsWindow(window, mosaic.outputs));

const snapToCell = returningPlacement((layer, _place, screen) => {
  const layout = layerLayouts.findApplied(layer.sn, screen);
  return layout && snapLayerToTemplateCell(layer.window, getShareWindow(screen, layer.sn), layout);
});

const fillLayersToInterfaces = () =>
  placeLayers(
    'resize',
    (layer, place, screen) =>
      layerLayouts.findApplied(layer.sn, screen)
        ? snapToCell(layer, place, screen)
        : getCoveredBounds(layer.window, place.outputs),
    freeShape(useEditorStore.getState().selectedLayerData),
  );

const getOtherMode = (mode: LayerScaleMode | undefined) =>
  mode === followCanvas ? LayerScaleMode.custom : followCanvas;

/**
 * Lets the selected layers follow their canvas, or ends that. The first layer decides which of the two, unless the mode
 * is not offered for all of them: then each changes over by itself.
 */
function toggleLayersFollowCanvas() {
  const { selectedLayerData } = useEditorStore.getState();
  const isOffered = selectedLayerData.every((layer) => supportsScaleMode(layer, followCanvas));
  const modes = selectedLayerData.map((layer) => getOtherMode(readTurnedField(refTo(layer), 'scale')?.mode));
  const names = selectedLayerData.map(nameLayer);
  const modeOf = (layer: EditorLayer) => modes[isOffered ? 0 : names.indexOf(nameLayer(layer))] ?? followCanvas;
  return placeLayers(
    'resize',
    (layer, _place, screen) => (modeOf(layer) === followCanvas ? getShareWindow(screen, layer.sn) : layer.window),
    (layers) => changeScaleModes(layers, modeOf),
  );
}

const fitLayersToSourceSize = () =>
  placeLayers(
    'point',
    (layer, place, screen) => {
      const size = findShownSize(layer);
      return getPointToPointWindow(layer.window, size ? toScreenSize(size, screen) : layer.window, place.window);
    },
    (layers) => {
      const inPixels = layers.filter((layer) => !findScreenOfLayer(layer)?.physicalSize?.enable);
      return inTurn(takeShapeOfSource(layers), setLayersScaleMode(inPixels, ptp));
    },
  );

const resetLayerWindows = () =>
  placeLayers(
    'shape',
    (layer, place, screen) =>
      isLogoLayer(layer)
        ? layer.window
        : getResetWindow(layer.window, toScreenSize(findShownSize(layer) ?? {}, screen), place),
    (layers) => takeShapeOfSource(layers.filter((layer) => !isLogoLayer(layer))),
  );

/** Has a placement tell the log the selection, because where it puts a layer depends on much. */
const logged = (name: string, place: () => Promise<boolean>) => () => {
  const { selectedLayerData, selectedLayerIdData } = useEditorStore.getState();
  const [layers, ids] = [selectedLayerData, selectedLayerIdData].map((list) => JSON.stringify(list));
  logger.info(`[LayerManage] ${name} params= selectedLayerData=${layers} selectedLayerIdData=${ids}`);
  return place();
};

/** The actions that place or lock the selected layers. Each tells the operator itself what went wrong. */
export const placementActions = {
  layerPaving: paveLayers,
  layerAlignPosition: alignLayers,
  layerFullScreen: logged('layerFullScreenAction', fillScreen),
  layerFullCanvas: logged('layerFullCanvasAction', fillLayersToCanvas),
  layerFullInterface: logged('layerFullInterfaceAction', fillLayersToInterfaces),
  layerFollowCanvas: logged('layerFollowCanvasAction', toggleLayersFollowCanvas),
  layerPoint: logged('layerPointToPointAction', fitLayersToSourceSize),
  layerOutputPaving: fillLayersToOutputs,
  layerWindowReset: resetLayerWindows,
  layerLock: toggleLayersLock,
};
