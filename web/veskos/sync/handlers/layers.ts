import { CommandCategory } from '../../foundation/enums/keyArea';
import type { PanelLayerRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { toOnOff } from '../../foundation/utils/toOnOff';
import type { DataChangeManager } from '../DataChangeManager';
import type { DeletedLayers, MiniEcho } from '../dataChangeCommands';
import { type BoundObject, deletePresetBindData } from '../keyBindings/clearBindings';
import { getLayerOriginId, isOriginOnDevice } from '../keyBindings/layerOriginId';
import { dropTemporaryBindings } from '../keyBindings/temporaryBindings';
import { getLayerKey, isLayerKept } from '../payload/layerRecords';

/** Takes the page's list of all layers. */
export function replaceLayers({ state }: DataChangeManager, records: readonly PanelLayerRecord[]): void {
  const layers = new Map<string, PanelLayerRecord[]>();
  for (const record of records) {
    if (!isLayerKept(record.type, record.enable)) continue;
    const ofDevice = layers.get(record.deviceSn);
    if (ofDevice) ofDevice.push(record);
    else layers.set(record.deviceSn, [record]);
  }
  state.layers = layers;
}

/** Takes the choice of a key at once. The page's list of layers says the same a little later. */
export function selectLayerTag(
  manager: DataChangeManager,
  { selectedLayerIds = [], shownBy }: { selectedLayerIds?: readonly DeviceKey[] } & MiniEcho,
): void {
  const selected = new Set(selectedLayerIds.map(getLayerKey));
  const { layers } = manager.state;
  for (const [sn, ofDevice] of layers) {
    const mark = ({ id }: PanelLayerRecord) => toOnOff(selected.has(getLayerKey({ sn, id })));
    layers.set(
      sn,
      ofDevice.map((layer) => ({ ...layer, selected: mark(layer) })),
    );
  }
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
  const { state } = manager;
  const byId = new Map(state.layers.get(sn)?.map((layer) => [layer.id, layer]));
  const objects = ids.flatMap((id) => {
    const layer = byId.get(id);
    byId.delete(id);
    const originIds = layer ? [getLayerOriginId(layer)] : listBoundOrigins(manager, { sn, id });
    return originIds.map((originId) => ({ id: String(id), originId }));
  });
  state.layers.set(sn, [...byId.values()]);
  dropTemporaryBindings(state, CommandCategory.layer, objects);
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
