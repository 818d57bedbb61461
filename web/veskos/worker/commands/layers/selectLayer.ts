import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { DataChangeCommandTag } from '../../../foundation/enums/messages';
import type { DeviceKey } from '../../../foundation/types/deviceKey';
import { type DeviceStatus, type KeyCommand, ResultAction } from '../../protocol';
import { findNamedLayer } from './deleteLayers';
import type { LayerCommand } from './LayerCommand';

export function layerSelect(desk: LayerCommand, key: KeyCommand, deviceStatus?: DeviceStatus): void {
  const layer = findNamedLayer(desk, key);
  if (layer) selectLayer(desk, { id: layer.layerId, sn: layer.sn }, deviceStatus);
  else desk.model.getDataChangeMgt()?.orlanminiHandler.tellAgain(deviceStatus?.miniSn);
}

/**
 * Selects one layer, which may be too new to be in the page's list. The page sends the selection to the devices, in
 * turn with the operator's other selections. A small console has already sent its own selection to its switcher.
 */
export function selectLayer(desk: LayerCommand, extra: DeviceKey, isMiniAndInProject?: DeviceStatus): void {
  const isNotSendDataChange = isMiniAndInProject?.isOrlanMini;
  const action = isNotSendDataChange ? ResultAction.finish : ResultAction.start;
  desk.post(Code.layerSelect, { extra, action, isMiniAndInProject });
  desk.model.getDataChangeMgt()?.commandDispatcher({
    command: DataChangeCommandTag.selectLayerTag,
    payload: { selectedLayerIds: [extra], isNotSendDataChange, miniSn: isMiniAndInProject?.miniSn },
  });
}
