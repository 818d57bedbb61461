import { getScreenLayers, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import type { EditorLayer } from '../editorTypes';
import type { LayerEditorState } from '../layerEditorStore';

/**
 * Finds the background in the activated region of a screen. Of several devices, the first one passes its own on to the
 * others. A device that belongs to the screen without an output shows no background there, so the next one is meant.
 */
export function findActiveBackground(state: LayerEditorState): EditorLayer | undefined {
  const { activatedScreen, activatedScreenData: screen, layerList } = state;
  const sn = screen?.snList.find((one) => screen.mosaic.outputs.some((output) => output.sn === one));
  return getScreenLayers(activatedScreen?.guid, layerList, [activatedScreen?.sceneType]).find(
    (layer) => layer.sn === (sn ?? screen?.snList[0]) && isBackgroundLayer(layer),
  );
}
