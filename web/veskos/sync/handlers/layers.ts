import { CommandCategory } from '../../foundation/enums/keyArea';
import type { PanelLayerRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { toOnOff } from '../../foundation/utils/toOnOff';
import type { DataChangeManager } from '../DataChangeManager';
import type { MiniEcho } from '../dataChangeCommands';
import { type BoundObject, deletePresetBindData } from '../keyBindings/clearBindings';
import { getLayerOriginId, isOriginOnDevice } from '../keyBindings/layerOriginId';
import { dropTemporaryBindings } from '../keyBindings/temporaryBindings';
import { getLayerKey, isLayerKept } from '../payload/layerRecords';
import type { Reporter } from './reporter';

type Items = readonly Pick<LayerRecord, 'layerId'>[];

/** For so long the page may still list a layer whose deletion was reported. */
const PAGE_LAG_MS = 2000;

/** Takes the page's list of all layers. */
export function replaceLayers(manager: DataChangeManager, records: readonly PanelLayerRecord[], number = 0): void {
  const { state } = manager;
  const layers = new Map<string, PanelLayerRecord[]>();
  for (const record of records) {
    if (!isLayerKept(record.type, record.enable)) continue;
    const ofDevice = layers.get(record.deviceSn);
    if (ofDevice) ofDevice.push(record);
    else layers.set(record.deviceSn, [record]);
  }
  state.layers = layers;
  state.layersNumber = number;
  freeKeysOfDeleted(manager);
}

/** Takes the choice of a key at once. The page's list of layers says the same a little later. */
export function selectLayerTag(
  manager: DataChangeManager,
  { selectedLayerIds = [], miniSn }: { selectedLayerIds?: readonly DeviceKey[] } & MiniEcho,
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
  manager.startDataChange(miniSn);
}

/**
 * Takes a deletion that another console has made. The echo of our own may come when the page has brought the layer
 * back, or has made another one with its id. So only the page's list says whether the layer has gone.
 */
export function deleteLayerTag(manager: DataChangeManager, items: Items, { sn, isOwn }: Reporter): void {
  if (isOwn) {
    const reportedAtMs = performance.now();
    const echoes = items.map(({ layerId: id }) => ({ sn, id, reportedAtMs }));
    manager.state.deletedLayers = [...manager.state.deletedLayers, ...echoes];
    freeKeysOfDeleted(manager);
    return;
  }
  void manager.emptyBizBind(CommandCategory.layer, removeLayers(manager, sn, items));
  manager.startDataChange();
}

/** Takes those layers off their keys that this console has deleted, once the page no longer lists them. */
function freeKeysOfDeleted(manager: DataChangeManager): void {
  const { state } = manager;
  const isListed = ({ sn, id }: DeviceKey) => state.layers.get(sn)?.some((layer) => layer.id === id);
  const fresh = state.deletedLayers.filter(({ reportedAtMs }) => performance.now() - reportedAtMs < PAGE_LAG_MS);
  state.deletedLayers = fresh.filter(isListed);
  const objects = fresh
    .filter((layer) => !isListed(layer))
    .flatMap(({ sn, id }) => removeLayers(manager, sn, [{ layerId: id }]));
  if (objects.length > 0) void manager.emptyBizBind(CommandCategory.layer, objects);
}

/**
 * Takes the layers off their keys that a loaded preset has replaced, only here and not at the service. The page sends
 * the new ones.
 */
export function scenePlayTag(
  manager: DataChangeManager,
  { deleteLayers }: { deleteLayers?: Items | null },
  { sn }: Reporter,
): void {
  deletePresetBindData(manager, CommandCategory.layer, removeLayers(manager, sn, deleteLayers ?? []));
  manager.startDataChange();
}

/** Removes layers, and gives the names under which they were bound to keys. */
function removeLayers(manager: DataChangeManager, sn: string, items: Items): BoundObject[] {
  const { state } = manager;
  const byId = new Map(state.layers.get(sn)?.map((layer) => [layer.id, layer]));
  const objects = items.flatMap(({ layerId: id }) => {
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
