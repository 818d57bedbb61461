import { putLayersSwitch } from '../../api/endpoints/layers';
import { readLedMode } from '../../device/layerRules/fixedLayers';
import { filterLayersById, findLayer, getLayerClearList, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { groupByDevice } from '../../device/layerRules/layersByDevice';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findDeletionBar, findLayerSceneBar, type LayerBarFinder } from '../lookups/editBars';
import { activeScreenGuidAtom } from '../multiviewer/editedMultiviewer';
import { findEditableLayers, isAccepted } from './editRequests';
import { isInTheWay } from './isInTheWay';
import { isLiving, type LayerRef, refTo } from './layerRefs';
import { removeLayers } from './removeLayers';

/**
 * Deletes all these layers, or none of them if one of them may not be deleted. While a multiviewer is edited, a key of
 * the desk may select a layer of the show, which the canvas does not draw. Such a layer stays.
 */
export function deleteLayers(keys: readonly DeviceKey[]): Promise<boolean> {
  const multiviewer = activeScreenGuidAtom.get();
  const layers = filterLayersById(keys, useEditorStore.getState().layerList);
  return deleteAll(
    layers.filter(({ layerIdObj }) => !multiviewer || layerIdObj.screenGuid === multiviewer),
    findDeletionBar,
  );
}

/** Deletes all layers in the activated region of a screen, locked layers too. */
export function clearScreenLayers(): Promise<boolean> {
  const { activatedScreen: active, layerList, screenListModel } = useEditorStore.getState();
  if (!active) logger.error('删除图层时未获取到激活屏幕');
  const screen = findScreenByGuid(active?.guid, screenListModel);
  const screenMode = screen && readLedMode(screen);
  const keys = getLayerClearList(layerList, active ?? {}, screenMode, (text) => logger.warn(text)) ?? [];
  return deleteAll(
    layerList.filter((layer) => findLayer(keys, layer)),
    findLayerSceneBar,
  );
}

/**
 * Deletes the named layers. A cut layer is deleted only together with its fill layer. A background cannot be deleted,
 * so it is switched off.
 */
async function deleteAll(named: readonly EditorLayer[], findBar: LayerBarFinder): Promise<boolean> {
  const layers = named.filter((layer) => (isBackgroundLayer(layer) ? layer.enable === OnOff.on : !layer.fillId));
  if (isInTheWay(layers.map(findBar).find(Boolean))) return false;
  const stacked = groupByDevice(layers.filter((layer) => !isBackgroundLayer(layer)));
  return runLayerEdits(layers, [
    ...stacked.map(([sn, own]) => removeLayers(sn, own.map(refTo), findBar)),
    ...layers.filter(isBackgroundLayer).map((layer) => switchBackground(refTo(layer), OnOff.off)),
  ]);
}

const switchBackground =
  (ref: LayerRef, enable: OnOff): LayerEdit =>
  async () => {
    if (!findEditableLayers([ref], findLayerSceneBar)) return NOT_DONE;
    const { sn, layerId } = ref;
    const body = [{ layerId, sn, enable }];
    if (!isAccepted(sn, await putLayersSwitch(body, { sn }))) return NOT_DONE;
    if (isLiving(ref)) changeLayerModel(body);
    return { isDone: true, reversal: switchBackground(ref, enable === OnOff.on ? OnOff.off : OnOff.on) };
  };
