import { isEqual } from '../../../common/isEqual';
import { activateScreen } from '../../layers/actions/activateScreen';
import { selectLayers } from '../../layers/actions/selectLayers';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { leaveFieldOf } from '../../workspace/attributes/leaveField';

/**
 * Selects the layer of a key. It may be one of another region. The tools then work there, as after a click. A small
 * console has told its switcher already.
 */
export function selectByKey({ sn, layerId, layerIdObj }: EditorLayer, isKnownToDevice = false): void {
  const { activatedScreen, selectedLayerIdData, setSelectedLayerIdData } = useEditorStore.getState();
  const keys = [{ sn, id: layerId }];
  // The key of the selected layer changes no field, and must not stop the typing.
  if (layerIdObj.screenGuid !== activatedScreen?.guid) leaveFieldOf('layers', 'screen', 'choice');
  else if (!isEqual(selectedLayerIdData, keys)) leaveFieldOf('layers');
  activateScreen({ guid: layerIdObj.screenGuid, sceneType: layerIdObj.sceneType });
  if (isKnownToDevice) setSelectedLayerIdData(keys);
  else selectLayers(keys);
}
