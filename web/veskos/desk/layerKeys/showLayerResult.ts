import { isEqual } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { findLayer } from '../../device/layerRules/layerLookup';
import { dropWhere } from '../../device/reports/listChanges';
import { LayerCommandCode as Code } from '../../foundation/enums/commands';
import { formatMessage } from '../../foundation/messages/lookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { activateScreen } from '../../layers/actions/activateScreen';
import { selectLayers } from '../../layers/actions/selectLayers';
import { changeLayerModel } from '../../layers/changeLayers';
import { replaceLayers } from '../../layers/history/replaceLayers';
import { useEditorStore } from '../../layers/layerEditorStore';
import { setErrMsgVisible } from '../../layers/resourceNotices';
import type { OverResourceNotice } from '../../worker/commands/layers/LayerCommand';
import { ResultAction, type WorkerResultMessage } from '../../worker/protocol';
import { leaveFieldOf } from '../../workspace/attributes/leaveField';

/** Shows on the page what a layer key has done so far. */
export function showLayerResult({ tag, data }: WorkerResultMessage['payload']): void {
  const { action, extra } = data;
  if (action === ResultAction.message) toast.warning(String(extra));
  else if (tag === Code.layerCopy) showLack(extra as OverResourceNotice);
  else if (tag === Code.layerFullOutput || tag === Code.layerFullscreen) changeLayerModel(extra as LayerWindowEntry[]);
  else if (tag === Code.layerDelete && action === ResultAction.finish) forgetLayers(extra as DeviceKey[]);
  else if (tag === Code.layerSelect) showSelection(extra as DeviceKey, data.isMiniAndInProject?.isOrlanMini);
}

function forgetLayers(keys: readonly DeviceKey[]): void {
  for (const { id, sn } of keys) replaceLayers(sn, (layers) => dropWhere(layers, ({ layerId }) => layerId === id));
}

function showLack({ msg, overResourceOutputs, closeTime, screenGuid, sceneType }: OverResourceNotice): void {
  const notice = { msg: formatMessage({ id: msg }), overResourceOutputs, closeTimeMs: closeTime };
  setErrMsgVisible(notice, { guid: screenGuid, screenScene: sceneType });
}

/**
 * Selects the layer that a key has selected. It may be one of another region. The tools then work there, as after a
 * click.
 */
function showSelection(key: DeviceKey, isKnownToDevice = false): void {
  const { activatedScreen, layerList, selectedLayerIdData, setSelectedLayerIdData } = useEditorStore.getState();
  const layer = findLayer(layerList, { layerId: key.id, sn: key.sn });
  // The key of the selected layer changes no field, and must not stop the typing.
  if (layer && layer.layerIdObj.screenGuid !== activatedScreen?.guid) leaveFieldOf('layers', 'screen', 'choice');
  else if (!isEqual(selectedLayerIdData, [key])) leaveFieldOf('layers');
  if (layer) activateScreen({ guid: layer.layerIdObj.screenGuid, sceneType: layer.layerIdObj.sceneType });
  if (isKnownToDevice) setSelectedLayerIdData([key]);
  else selectLayers([key]);
}
