// Deletes layers of one device, and brings deleted layers back. Each of the two edits is the reversal of the other.

import { deleteLayers } from '../../api/endpoints/layers';
import { deviceManager } from '../../device/core/DeviceManager';
import { withCutCompanions } from '../../device/layerRules/cutCompanions';
import { findLayer } from '../../device/layerRules/layerLookup';
import { getStackPlace } from '../../device/layerRules/layerStack';
import { dropWhere } from '../../device/reports/listChanges';
import { deviceReportBus } from '../../device/reports/reportBus';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { updateDeviceLayerList } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { type DeletedLayer, restoreLayers } from '../history/restoreLayers';
import { useEditorStore } from '../layerEditorStore';
import { findDeletionBar, type LayerBarFinder } from '../lookups/editBars';
import { confirmOnLayers, findEditableLayers, isSilence, readLayersBack, tellFailure } from './editRequests';
import { isInTheWay } from './isInTheWay';
import {
  endRefs,
  findReferredLayer,
  forgetDeletion,
  isLiving,
  type LayerRef,
  noteLayers,
  noteLooks,
  noteOwnWork,
  refTo,
} from './layerRefs';

export const removeLayers =
  (sn: string, refs: readonly LayerRef[], findBar: LayerBarFinder): LayerEdit =>
  async () => {
    // The page learns only by a reading which cut layer the device has made, and could not bring it back before.
    const lacksCut = (layer?: EditorLayer) => layer?.cutFill.enable === OnOff.on && !layer.cutId;
    if (refs.some((ref) => lacksCut(findReferredLayer(ref)))) await readLayersBack(sn);
    const layers = findEditableLayers(refs, findBar);
    const { layerList } = useEditorStore.getState();
    // A second press finds the layers gone, as it was meant.
    if (!layers) return { isDone: !refs.some((ref) => findLayer(layerList, ref)) };
    const deleted = layers.map((layer): DeletedLayer => {
      const cut = layer.cutId ? findLayer(layerList, { sn, layerId: layer.cutId }) : undefined;
      return { ref: refTo(layer), layer, cut, cutRef: cut && refTo(cut), place: getStackPlace(layer, layerList) };
    });

    const ids = [...layers, ...deleted.flatMap(({ cut }) => cut ?? [])].map(({ layerId }) => layerId);
    const body = withCutCompanions(
      layers.map(({ layerId }) => ({ sn, id: layerId })),
      layerList,
    );
    // Before an answer comes or is given up, another console may make a layer that gets the id.
    let wereGone = false;
    const areGone = () => {
      wereGone ||= readDeviceLayerList(sn).every(({ layerId }) => !ids.includes(layerId));
      return wereGone;
    };
    const isOtherLook = noteLooks(layers);
    const stopWatching = deviceManager.watchDevice(sn, areGone);
    const leaving = ids.map((layerId) => refTo({ sn, layerId }));
    const request = confirmOnLayers(sn, deleteLayers(body, { sn }), areGone).finally(stopWatching);
    const failure = await noteOwnWork(leaving, 'deletion', request);
    if (failure) forgetDeletion(leaving);
    // A device also refuses to delete what somebody else has deleted in the same moment. It is gone, as was meant.
    const isRefused = failure && !isSilence(failure);
    if (isRefused && !areGone()) await readLayersBack(sn);
    // A switch in between has taken the layer to air, or off it. Whoever runs the edit tells that.
    if (isRefused && isOtherLook()) return NOT_DONE;
    if (failure && !areGone()) {
      tellFailure(sn, failure);
      return NOT_DONE;
    }
    // After a take in between, the ids name other layers.
    if (!refs.every(isLiving)) return { isDone: true };
    endRefs((ref) => ref.sn === sn && ids.includes(ref.layerId));
    if (!areGone()) updateDeviceLayerList(sn, (all) => dropWhere(all, ({ layerId }) => ids.includes(layerId)));
    deviceReportBus.emit('layers-deleted', { sn, ids });
    return { isDone: true, reversal: bringBack(sn, deleted, findBar) };
  };

/**
 * Makes the edit that takes back a creation. Where somebody else has changed a new layer since, it stays, of which the
 * operator hears. The cut layers among them are left out, because they are deleted together with their fill layers.
 */
export function removeNewLayers(sn: string, layers: readonly LayerRecord[]): LayerEdit {
  const isOvertaken = noteLayers(layers.map((layer) => ({ ...layer, sn })));
  const refs = layers.filter(({ fillId }) => !fillId).map(({ layerId }) => refTo({ sn, layerId }));
  const remove = removeLayers(sn, refs, findDeletionBar);
  return async () => (isInTheWay(isOvertaken() ? 'layer-undo-overtaken' : undefined) ? { isDone: true } : remove());
}

const bringBack =
  (sn: string, deleted: readonly DeletedLayer[], findBar: LayerBarFinder): LayerEdit =>
  async () => {
    if (!(await restoreLayers(sn, deleted))) return NOT_DONE;
    const refs = deleted.map(({ ref }) => ref);
    return { isDone: true, reversal: removeLayers(sn, refs, findBar) };
  };
