import { getScreenLayers, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { findBackgroundDevice } from '../../device/screenRules/screenOutputs';
import type { EditorLayer } from '../editorTypes';
import type { LayerEditorState } from '../layerEditorStore';

/**
 * Finds the background in the activated region of a screen. Of several devices, the first one passes its own on to the
 * others.
 */
export function findActiveBackground(state: LayerEditorState): EditorLayer | undefined {
  const { activatedScreen, activatedScreenData, layerList } = state;
  const sn = activatedScreenData && findBackgroundDevice(activatedScreenData);
  return getScreenLayers(activatedScreen?.guid, layerList, [activatedScreen?.sceneType]).find(
    (layer) => layer.sn === sn && isBackgroundLayer(layer),
  );
}
