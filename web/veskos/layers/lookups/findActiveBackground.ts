import { isDeviceOnline } from '../../api/stores/devicePageState';
import { getScreenLayers, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import type { EditorLayer } from '../editorTypes';
import type { LayerEditorState } from '../layerEditorStore';
import { readScreenLayers } from '../screenLayers';

/**
 * Finds the background in the activated region of a screen. Of several devices, the first one passes its own on to the
 * others. While that is offline, the next one stands in, since it still shows its part of the picture.
 */
export function findActiveBackground(state: LayerEditorState): EditorLayer | undefined {
  const { activatedScreen, activeScreenDeviceInfo: devices } = state;
  const sn = (devices.find(isDeviceOnline) ?? devices[0])?.sn;
  const guid = activatedScreen?.guid;
  return getScreenLayers(guid, readScreenLayers(guid), [activatedScreen?.sceneType]).find(
    (layer) => layer.sn === sn && isBackgroundLayer(layer),
  );
}
