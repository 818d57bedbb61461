import { putVexhubLayersSwitch } from '../../api/endpoints/layers';
import { readLedMode } from '../../device/layerRules/fixedLayers';
import { filterLayersById, findLayer, getLayerClearList, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { groupByDevice } from '../../device/layerRules/layersByDevice';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE, runLayerEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findDeletionBar, findLayerSceneBar, type LayerBarFinder, listReached } from '../lookups/editBars';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { activeScreenGuidAtom } from '../multiviewer/editedMultiviewer';
import { findEditableLayers, isAccepted, repeatLayerChange } from './editRequests';
import { hasUnfinishedEdits } from './editsUnderWay';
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

export const deleteSelectedLayers = () => deleteLayers(useEditorStore.getState().selectedLayerIdData);

/** Deletes all layers in the activated region of a screen, locked layers too. */
export async function clearScreenLayers(): Promise<boolean> {
  const { activatedScreen } = useEditorStore.getState();
  if (activatedScreen) return clearRegion(activatedScreen);
  logger.error('删除图层时未获取到激活屏幕');
  return false;
}

/**
 * Deletes all layers in a region, or only those of one device. Which layers lie there is read in the turn of the edit,
 * since the edits before may make and delete some. A cut layer is deleted together with its fill layer.
 */
export function clearRegion(region: ActivatedScreen, onlySn?: string): Promise<boolean> {
  const { guid: screenGuid, sceneType } = region;
  const known = listRegion(region);
  const mayHaveLayers = (sn: string) => hasUnfinishedEdits(sn) || known.some((layer) => layer.sn === sn);
  const places = listReached(
    (findEditorScreen(screenGuid)?.snList ?? [])
      .filter((sn) => (onlySn === undefined || sn === onlySn) && mayHaveLayers(sn))
      .map((sn) => ({ sn, layerIdObj: { screenGuid, sceneType } })),
  );
  if (isInTheWay(places.map(findLayerSceneBar).find(Boolean))) return Promise.resolve(false);

  const clear =
    (own: string, isBackground: boolean): LayerEdit =>
    async () => {
      const layers = listRegion(region).filter(
        (layer) => layer.sn === own && isBackgroundLayer(layer) === isBackground,
      );
      const [first] = layers;
      if (!first) return { isDone: true };
      // A region has one background on each of its devices.
      if (isBackground) return switchBackground(refTo(first), OnOff.off)();
      return removeLayers(own, layers.map(refTo), findLayerSceneBar)();
    };
  return runLayerEdits(
    places,
    places.flatMap(({ sn }) => [clear(sn, true), clear(sn, false)]),
  );
}

function listRegion(region: ActivatedScreen): EditorLayer[] {
  const { layerList } = useEditorStore.getState();
  const screen = findEditorScreen(region.guid);
  const keys = getLayerClearList(layerList, region, screen && readLedMode(screen), (text) => logger.warn(text)) ?? [];
  return listDeletable(layerList.filter((layer) => findLayer(keys, layer)));
}

/** Leaves out cut layers, which are deleted only with their fill layers, and backgrounds that are off already. */
const listDeletable = (layers: readonly EditorLayer[]) =>
  layers.filter((layer) => (isBackgroundLayer(layer) ? layer.enable === OnOff.on : !layer.fillId));

/**
 * Deletes the named layers. A cut layer is deleted only together with its fill layer. A background cannot be deleted,
 * so it is switched off.
 */
export async function deleteAll(named: readonly EditorLayer[], findBar: LayerBarFinder): Promise<boolean> {
  const layers = listReached(listDeletable(named));
  if (isInTheWay(layers.map(findBar).find(Boolean))) return false;
  const stacked = groupByDevice(layers.filter((layer) => !isBackgroundLayer(layer)));
  return runLayerEdits(layers, [
    ...stacked.map(([sn, own]) => removeLayers(sn, own.map(refTo), findBar)),
    ...layers.filter(isBackgroundLayer).map((layer) => switchBackground(refTo(layer), OnOff.off)),
  ]);
}

/** Switches a background whatever its screen is like, as a part of a larger edit. */
export const switchBackground =
  (ref: LayerRef, enable: OnOff): LayerEdit =>
  async () => {
    if (!findEditableLayers([ref], findLayerSceneBar)) return NOT_DONE;
    const { sn, layerId } = ref;
    const body = [{ layerId, sn, enable }];
    const failure = await repeatLayerChange([ref], () => putVexhubLayersSwitch(body, { sn }), findLayerSceneBar);
    if (!isAccepted(sn, failure)) return NOT_DONE;
    if (isLiving(ref)) changeLayerModel(body);
    return { isDone: true, reversal: switchBackground(ref, enable === OnOff.on ? OnOff.off : OnOff.on) };
  };
