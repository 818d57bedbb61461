import { CommandCategory } from '../../foundation/enums/keyArea';
import type { PanelLayerRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { toOnOff } from '../../foundation/utils/toOnOff';
import type { DataChangeManager } from '../DataChangeManager';
import type { DeletedLayers, MiniEcho } from '../dataChangeCommands';
import { type BoundObject, deletePresetBindData } from '../keyBindings/clearBindings';
import { getLayerOriginId, isOriginOnDevice } from '../keyBindings/layerOriginId';
import { dropTemporaryBindings } from '../keyBindings/temporaryBindings';
import { getLayerKey } from '../payload/layerRecords';

/** Changes the worker's copy of the layers, which knows some things sooner than the page tells them. */
function changeLayers(
  { model }: DataChangeManager,
  change: (layers: readonly PanelLayerRecord[]) => readonly PanelLayerRecord[],
): void {
  const { panelModel } = model;
  if (panelModel) model.panelModel = { ...panelModel, panelAllLayers: change(panelModel.panelAllLayers) };
}

/** Takes the choice of a key at once. The page's list of layers says the same a little later. */
export function selectLayerTag(
  manager: DataChangeManager,
  { selectedLayerIds = [], shownBy }: { selectedLayerIds?: readonly DeviceKey[] } & MiniEcho,
): void {
  const selected = new Set(selectedLayerIds.map(getLayerKey));
  const mark = ({ deviceSn: sn, id }: PanelLayerRecord) => toOnOff(selected.has(getLayerKey({ sn, id })));
  changeLayers(manager, (layers) => layers.map((layer) => ({ ...layer, selected: mark(layer) })));
  manager.startDataChange(shownBy);
}

/**
 * Takes layers that are gone off their keys. The device gives their ids to the next new layers. The service is not asked
 * to clear the keys of replaced ones: it does so when the new layers get theirs.
 */
export function takeOffKeys(manager: DataChangeManager, { sn, ids, isReplaced }: DeletedLayers): void {
  const objects = removeLayers(manager, sn, ids);
  if (!isReplaced) return void manager.emptyBizBind(CommandCategory.layer, objects);
  deletePresetBindData(manager, CommandCategory.layer, objects);
  manager.startDataChange();
}

/** Removes layers, and gives the names under which they were bound to keys. */
function removeLayers(manager: DataChangeManager, sn: string, ids: readonly number[]): BoundObject[] {
  const { panelAllLayers } = manager.model.getPanelModel();
  const objects = ids.flatMap((id) => {
    const layer = panelAllLayers.find((one) => one.deviceSn === sn && one.id === id);
    const originIds = layer ? [getLayerOriginId(layer)] : listBoundOrigins(manager, { sn, id });
    return originIds.map((originId) => ({ id: String(id), originId }));
  });
  changeLayers(manager, (layers) => layers.filter(({ deviceSn, id }) => deviceSn !== sn || !ids.includes(id)));
  dropTemporaryBindings(manager.state, CommandCategory.layer, objects);
  return objects;
}

/**
 * Lists the origins with which the habit holds a layer that is no longer known here. The page may have sent its list
 * without the layer before the device reported the deletion, and the device gives the id to a new layer.
 */
function listBoundOrigins({ model }: DataChangeManager, { sn, id }: DeviceKey): string[] {
  const originIds = (model.getActiveHabitConfig()?.keyPositions ?? [])
    .filter(
      ({ businessType, businessId }) => businessType === CommandCategory.layer && String(businessId) === String(id),
    )
    .map(({ originId }) => originId)
    .filter((originId) => isOriginOnDevice(originId, sn));
  return originIds.length > 0 ? originIds : [sn];
}
