import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';
import { isAffordable, readLayersBack, readSettledLayers } from '../actions/editRequests';
import { isInTheWay } from '../actions/isInTheWay';
import { type LayerRef, reviveRef } from '../actions/layerRefs';
import { returnLayerToPlace } from '../actions/orderLayer';
import { getAskedSource } from '../actions/replaceLayerSource';
import { type NewLayerEntry, sendCreation } from '../actions/sendCreation';
import { assessCreation } from '../assess/layerQuestions';
import type { EditorLayer } from '../editorTypes';
import { findLayerSceneBar } from '../lookups/editBars';
import { restoreAttributes, restoreCutLayer, restoreLock } from './restoreAttributes';

export interface DeletedLayer {
  ref: LayerRef;
  layer: EditorLayer;
  /** The cut layer that was deleted together with this fill layer. */
  cut: EditorLayer | undefined;
  /** What older steps of the history know the cut layer by. */
  cutRef?: LayerRef | undefined;
  /** The layer's place in its stack, before any of the layers was deleted. */
  place: number;
}

/**
 * Brings deleted layers back. A device cannot take a deletion back, so the layers are created again and get their old
 * settings. True when they are there again.
 */
export async function restoreLayers(sn: string, deleted: readonly DeletedLayer[]): Promise<boolean> {
  const backToFront = deleted.toSorted((a, b) => a.place - b.place);
  const layers = backToFront.map(({ layer }) => layer);
  if (!(await mayCreate(sn, layers))) return false;
  const created = await sendCreation(sn, layers.map(toEntry));
  if (!created) return false;
  for (const [at, { layerId }] of created.entries()) {
    const ref = backToFront[at]?.ref;
    if (ref) reviveRef(ref, layerId);
  }

  const outcomes: boolean[] = [];
  for (const { ref, layer, cut, cutRef, place } of backToFront) {
    outcomes.push(
      await restoreAttributes(ref, layer),
      !cut || (await restoreCutLayer(ref, layer, cut, cutRef)),
      // A layer that lies over all others has no place among them.
      place < 0 || (await returnLayerToPlace(ref, place)).isDone,
    );
  }
  await readSettledLayers(sn);
  // A late report about the deleted layer may have made a setting look restored that the new layer does not have yet.
  if (!outcomes.includes(false)) {
    for (const { ref, layer } of backToFront) outcomes.push(await restoreAttributes(ref, layer));
  }
  for (const { ref, layer } of backToFront) outcomes.push(await restoreLock(ref, layer));
  await readLayersBack(sn);
  if (outcomes.includes(false)) {
    toast.warning(formatMessage({ id: 'layer-restored-in-part' }));
  }
  return true;
}

async function mayCreate(sn: string, layers: readonly EditorLayer[]): Promise<boolean> {
  const isHindered = () => isInTheWay(layers.map(findLayerSceneBar).find(Boolean));
  const [first] = layers;
  if (!first || isHindered()) return false;
  const reply = await assessCreation(layers.map(toEntry), { sn });
  return isAffordable(reply, first) && !isHindered();
}

function toEntry(layer: EditorLayer): NewLayerEntry {
  const { sn, layerIdObj, general, window, aspectRatio, keyPosition } = layer;
  const { type, sceneType, attachScreenId, attachScreenType } = layerIdObj;
  const source = getAskedSource(layer).general;
  return {
    sn,
    layerIdObj: { type, sceneType, attachScreenId, attachScreenType },
    general: { name: general.name },
    source: { general: source, primary: source },
    window,
    locked: aspectRatio.locked,
    keyPosition,
  };
}
