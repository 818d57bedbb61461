import { isEqual } from '../../../common/isEqual';
import { confirmChange } from '../../api/changes/confirmChange';
import { failedReply } from '../../api/client/serviceReply';
import { putLayersZorder } from '../../api/endpoints/layers';
import { hasLogoOrLockedLayer } from '../../device/layerRules/layerLookup';
import { getLayerStack, getMoveTowards, getPlaceAfterMove, getStackPlace } from '../../device/layerRules/layerStack';
import { readPastStore } from '../../device/reread/rereadSection';
import { LayerZOrderType } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findLayerSceneBar, type LayerBarFinder } from '../lookups/editBars';
import { findEditableLayers, readLayersBack, tellFailure } from './editRequests';
import { awaitAnswer } from './editsUnderWay';
import { findReferredLayer, type LayerRef, refTo } from './layerRefs';

const listLayers = () => useEditorStore.getState().layerList;

export const orderSelectedLayer = (direction: LayerZOrderType) =>
  orderLayer(direction, useEditorStore.getState().selectedLayerData);

/** Moves a layer within its stack. Of several layers none is moved. */
export async function orderLayer(direction: LayerZOrderType, selected: readonly EditorLayer[]): Promise<boolean> {
  if (selected.length !== 1) return false;
  const refs = selected.map(refTo);
  const order = { toolbarEvent: LayerZOrderType[direction], zorder: { type: 1, para: direction } };
  logger.info(`[perf][layer-zorder]: zorder start type=1 para=${direction} ${JSON.stringify(order)}`);

  const edit: LayerEdit = async () => {
    const [layer] = findEditableLayers(refs) ?? [];
    if (!layer || hasLogoOrLockedLayer([layer])) return NOT_DONE;
    const place = getStackPlace(layer, listLayers());
    // A background and a cut layer lie in no stack.
    if (place < 0) return NOT_DONE;
    const isThere = place === getPlaceAfterMove(place, getLayerStack(layer, listLayers()).length, direction);
    if (isThere) return { isDone: true };
    const reversal = orderLayerTo(refTo(layer), place);
    return (await restack(layer, direction)) ? { isDone: true, reversal } : NOT_DONE;
  };
  return runLayerEdits(selected, [edit]);
}

/**
 * Returns a layer that was made again to its place in the stack. It may not have its resources yet, so only an obstacle
 * of its screen or device stops this.
 */
export const returnLayerToPlace = (ref: LayerRef, place: number) => orderLayerTo(ref, place, findLayerSceneBar)();

/**
 * Makes the edit that brings a layer to a place in its stack. A device knows no places, only the moves forward,
 * backward, to the front and to the back, so this may take several requests.
 */
const orderLayerTo =
  (ref: LayerRef, wanted: number, findBar?: LayerBarFinder): LayerEdit =>
  async () => {
    let reversal: LayerEdit | undefined;
    // The number of moves is limited, in case a device accepts a move but leaves the layer where it is.
    for (let movesLeft = listLayers().length; movesLeft > 0; movesLeft--) {
      const [layer] = findEditableLayers([ref], findBar) ?? [];
      if (!layer) break;
      const [place, count] = [getStackPlace(layer, listLayers()), getLayerStack(layer, listLayers()).length];
      const reachable = Math.min(wanted, count - 1);
      if (place === reachable) return { isDone: true, reversal };
      if (!(await restack(layer, getMoveTowards(place, count, reachable)))) break;
      reversal ??= orderLayerTo(ref, place);
    }
    return { isDone: false, reversal };
  };

async function restack(layer: EditorLayer, para: LayerZOrderType): Promise<boolean> {
  const { sn, layerId } = layer;
  const ref = refTo(layer);
  const stack = getLayerStack(layer, listLayers());
  const place = getStackPlace(layer, stack);
  const moved = stack.toSpliced(place, 1).toSpliced(getPlaceAfterMove(place, stack.length, para), 0, layer);
  const draw = (order: readonly EditorLayer[]) =>
    changeLayerModel(stack.map(({ zorder }, at) => ({ sn, layerId: order[at]?.layerId ?? layerId, zorder })));

  draw(moved);
  const seq = tagSequence.next(DeviceReportTag.layerZOrderTag);
  const body = [{ layerId, sn, zorder: { type: 1 as const, para } }];
  // The page keeps what is drawn as long as a gesture goes on, such as a name that is typed. So the device itself is asked.
  const listIds = (layers: readonly { layerId: number }[]) => layers.map((one) => one.layerId);
  let order: number[] | undefined;
  async function ask() {
    const told = (await readPastStore(sn, DeviceStoreKey.layerList)) as readonly LayerRecord[] | undefined;
    const held = told?.map((one) => ({ ...one, sn }));
    order = held && listIds(getLayerStack(layer, held));
    return told ? undefined : failedReply();
  }
  const isMoved = () => isEqual(order, listIds(moved));
  const request = putLayersZorder(body, { sn, seq });
  const failure = await awaitAnswer(
    sn,
    confirmChange(request, ask, isMoved, () => readLayersBack(sn)),
  );
  if (failure) {
    if (findReferredLayer(ref)) draw(stack);
    tellFailure(sn, failure);
    return false;
  }
  await readLayersBack(sn);
  return true;
}
