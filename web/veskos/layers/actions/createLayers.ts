import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { EditorLayer } from '../editorTypes';
import { allOrNone } from '../history/inTurn';
import { type LayerEdit, NOT_DONE, type RegionEdit, runLayerEdits } from '../history/layerHistory';
import { findDeletionBar, findLayerSceneBar } from '../lookups/editBars';
import { isInTheWay } from './isInTheWay';
import { untilExchanged } from './layerExchange';
import { isLiving, type LayerRef, refTo } from './layerRefs';
import { removeLayers, removeNewLayers } from './removeLayers';
import { type NewLayerEntry, sendCreation, toPlace } from './sendCreation';

interface CreateOptions {
  /** Is asked just before the request is sent, and can stop it. */
  passes?: () => Promise<boolean>;
  /** The layer that the new one replaces. It is deleted once the new one is there. */
  replaces?: EditorLayer;
}

/** The layers that have taken the places of others, by the references of those. */
const successors = new WeakMap<LayerRef, LayerRef>();

/** Gives the layer that is now where this one was. A second press may still name the old one, which the first has replaced. */
function findNewest(ref: LayerRef): LayerRef {
  const successor = successors.get(ref);
  return !successor || isLiving(ref) ? ref : findNewest(successor);
}

/** Creates layers on one device. Gives their keys, or none when the device has refused. */
export async function createLayers(
  sn: string,
  entries: readonly NewLayerEntry[],
  { passes, replaces }: CreateOptions = {},
): Promise<DeviceKey[]> {
  const places = entries.map((entry) => toPlace(sn, entry));
  let keys: DeviceKey[] = [];
  const edit: RegionEdit = async (isAsSeen) => {
    if (passes && !(await passes())) return NOT_DONE;
    // While the device judged the source, a switch pressed before may have been sent, which takes the old layer along.
    if (replaces) await untilExchanged([replaces]);
    if (!isAsSeen() || isInTheWay(places.map(findLayerSceneBar).find(Boolean))) return NOT_DONE;
    const created = await sendCreation(sn, entries);
    keys = created?.map(({ layerId }) => ({ sn, id: layerId })) ?? [];
    return created ? { isDone: true, reversal: keys.length > 0 ? removeNewLayers(sn, created) : undefined } : NOT_DONE;
  };
  if (!replaces) {
    await runLayerEdits(places, [edit]);
    return keys;
  }
  const replaced = refTo(replaces);
  const removal: LayerEdit = async () => {
    // A switch in between has taken both along, of which the operator has to hear.
    if (keys.length === 0) return NOT_DONE;
    const newest = findNewest(replaced);
    const result = await removeLayers(newest.sn, [newest], findDeletionBar)();
    for (const { id } of keys) successors.set(newest, refTo({ sn, layerId: id }));
    return result;
  };
  // Two layers in the same place are not what the operator wants. So the new one goes again if the old one stays.
  const swap: RegionEdit = (isAsSeen) => allOrNone(() => edit(isAsSeen), removal)();
  const isDone = await runLayerEdits([...places, replaces], [swap]);
  return isDone ? keys : [];
}
