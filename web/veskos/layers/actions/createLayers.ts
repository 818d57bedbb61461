import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { findLayerSceneBar } from '../lookups/editBars';
import { isInTheWay } from './isInTheWay';
import { removeNewLayers } from './removeLayers';
import { type NewLayerEntry, sendCreation } from './sendCreation';

/**
 * Creates layers on one device. Gives their keys, or none when the device has refused. `passes` is asked just before
 * the request is sent, and can stop it.
 */
export async function createLayers(
  sn: string,
  entries: readonly NewLayerEntry[],
  passes?: () => Promise<boolean>,
): Promise<DeviceKey[]> {
  const places = entries.map((entry) => toPlace(sn, entry));
  let keys: DeviceKey[] = [];
  const edit: LayerEdit = async () => {
    if (passes && !(await passes())) return NOT_DONE;
    if (isInTheWay(places.map(findLayerSceneBar).find(Boolean))) return NOT_DONE;
    const created = await sendCreation(sn, entries);
    keys = created.map(({ layerId }) => ({ sn, id: layerId }));
    return created.length > 0 ? { isDone: true, reversal: removeNewLayers(sn, created) } : NOT_DONE;
  };
  await runLayerEdits(places, [edit]);
  return keys;
}

function toPlace(sn: string, { layerIdObj: { attachScreenId, sceneType } }: NewLayerEntry) {
  const screenGuid = readDeviceScreenList(sn).find(({ screenId }) => screenId === attachScreenId)?.guid ?? '';
  return { sn, layerIdObj: { screenGuid, sceneType } };
}
