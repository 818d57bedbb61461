// The questions whether an edit of layers fits its device, one for each kind of edit. Their bodies are those of the
// edits.
import type { ListedDevice } from '../../api/client/send';
import type { Body } from '../../api/contract/index';
import {
  assessLayerSourceReplacement,
  putSystemAuxiliaryAssessLayersCopy,
  putSystemAuxiliaryAssessLayersCreate,
  putSystemAuxiliaryAssessLayersWindow,
} from '../../api/endpoints/system';
import type { LayerAddParam } from '../../device/placement/newLayerEntry';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceLayerList, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { assessChange } from './assessDeviceLayers';
import { buildAssessLayers, withCutWindowsOf, withSourceOf } from './changedLayers';

const indexEntries = <Entry extends { layerId: number }>(entries: readonly Entry[]) =>
  new Map(entries.map((entry) => [entry.layerId, entry]));

const readLayers = (sn: string, ids: ReadonlyMap<number, unknown>): LayerRecord[] =>
  readDeviceLayerList(sn).filter(({ layerId }) => ids.has(layerId));

export function assessCreation(entries: readonly LayerAddParam[], device: ListedDevice, isFinal?: boolean) {
  const { sn } = device;
  const places = entries.map(({ layerIdObj, source, window }) => {
    const { attachScreenId, sceneType, type } = layerIdObj;
    const screenGuid = readDeviceScreenList(sn).find(({ screenId }) => screenId === attachScreenId)?.guid ?? '';
    const { sourceId, sourceType } = source.general;
    return { sn, layerIdObj: { screenGuid, sceneType, type }, source: { general: { sourceId, sourceType } }, window };
  });
  return assessChange({
    sn,
    logContext: 'layer-create',
    isFinal,
    layers: places.map((place) => ({ ...place, enable: OnOff.on })),
    askService: () => putSystemAuxiliaryAssessLayersCreate(places, device),
  });
}

export function assessCopies(body: Body<'PUT layers/copy'>, device: ListedDevice) {
  const { sn } = device;
  const entries = indexEntries(body);
  return assessChange({
    sn,
    logContext: 'layer-copy',
    layers: buildAssessLayers(readLayers(sn, entries), entries),
    askService: () => putSystemAuxiliaryAssessLayersCopy(body, device),
  });
}

export function assessWindows(body: Body<'PUT layers/window'>, device: ListedDevice, isFinal?: boolean) {
  const { sn } = device;
  const entries = indexEntries(body);
  const moved = readLayers(sn, entries).map((layer) => ({ ...layer, ...entries.get(layer.layerId) }));
  const cuts = indexEntries(readDeviceLayerList(sn).filter(({ layerId, fillId }) => fillId && !entries.has(layerId)));
  const followers = [...cuts.values()].filter(({ fillId }) => entries.has(fillId));
  return assessChange({
    sn,
    logContext: 'layer-window',
    isFinal,
    layers: [...moved, ...withCutWindowsOf(moved, followers, cuts)],
    askService: () => putSystemAuxiliaryAssessLayersWindow(body, device),
  });
}

export function assessSources(body: Body<'PUT layers/source'>, device: ListedDevice, isFinal?: boolean) {
  const { sn } = device;
  const entries = indexEntries(body);
  return assessChange({
    sn,
    logContext: 'layer-source',
    isFinal,
    layers: withSourceOf(readLayers(sn, entries), entries),
    askService: () => assessLayerSourceReplacement(body, device),
  });
}
