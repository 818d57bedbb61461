// Gives a layer that was made again the settings of the deleted layer. Each function says whether the device has taken
// all of them.

import { isEqual } from '../../../common/isEqual';
import type { ListedDevice } from '../../api/client/send';
import type { ChangeReply } from '../../api/client/serviceReply';
import {
  postLayersThreedEnable,
  putLayersAspectRatio,
  putLayersBorder,
  putLayersCrop,
  putLayersCutFillSwitch,
  putLayersCutout,
  putLayersFlip,
  putLayersGeneral,
  putLayersImageQuality,
  putLayersInverse,
  putLayersKeyFrame,
  putLayersLock,
  putLayersMask,
  putLayersMonochrome,
  putLayersOpacity,
  putLayersOsdComponent,
  putLayersScaleMode,
  putLayersSerial,
  putLayersShadow,
  putLayersSource,
  putLayersSwitch,
} from '../../api/endpoints/layers';
import { findLayer, type LayerKey } from '../../device/layerRules/layerLookup';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { EDIT_TIMEOUT_MS, isAccepted, readLayersBack, repeatLayerChange } from '../actions/editRequests';
import { findReferredLayer, type LayerRef, refTo, reviveRef } from '../actions/layerRefs';
import { getAskedSource } from '../actions/replaceLayerSource';
import { withoutCursor } from '../attributes/keyingFields';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findLayerSceneBar } from '../lookups/editBars';
import { listComponents } from '../osd/listComponents';

/** One request that sets something on a layer, and how its fields are read from a layer's record. */
interface Setting {
  read(layer: EditorLayer): object;
  write(key: LayerKey, fields: object): Promise<ChangeReply>;
}

const setting = <Entry extends object>(
  request: (body: Entry[], device: ListedDevice) => Promise<ChangeReply>,
  read: (layer: EditorLayer) => Omit<Entry, 'layerId'>,
): Setting => ({
  read,
  write({ sn, layerId }, fields) {
    // By its number, a late report cannot undo an edit that follows at once.
    const seq = tagSequence.next();
    return request([{ layerId, sn, ...fields } as Entry], { sn, seq, timeoutMs: EDIT_TIMEOUT_MS });
  },
});

const LOOK = [
  setting(putLayersSource, (layer) => ({ source: getAskedSource(layer) })),
  setting(putLayersGeneral, ({ general: { name } }) => ({ general: { name } })),
  setting(putLayersCrop, ({ crop }) => ({ crop })),
  setting(putLayersMask, ({ mask }) => ({ mask })),
  setting(putLayersBorder, ({ border }) => ({ border })),
  setting(putLayersShadow, ({ shadow }) => ({ shadow })),
  setting(putLayersOpacity, ({ opacity }) => ({ opacity })),
  setting(putLayersImageQuality, ({ imageQuality }) => ({ imageQuality })),
  setting(putLayersCutout, ({ cutout }) => ({ cutout: withoutCursor(cutout) })),
  setting(putLayersKeyFrame, ({ keyFrame }) => ({ keyFrame })),
  setting(postLayersThreedEnable, ({ threeD }) => ({ threeD })),
  setting(putLayersFlip, ({ general: { flipType } }) => ({ flipType })),
  setting(putLayersInverse, ({ general: { isInverse } }) => ({ isInverse })),
  setting(putLayersMonochrome, ({ general: { isMonochrome } }) => ({ isMonochrome })),
  setting(putLayersOsdComponent, (layer) => ({ changedValue: { components: [...listComponents(layer)] } })),
];

/** The settings that only fill layers and single layers get. A cut layer has them from its fill layer. */
const PLACEMENT = [
  setting(putLayersAspectRatio, ({ aspectRatio }) => aspectRatio),
  setting(putLayersSerial, ({ serial }) => ({ serial })),
  setting(putLayersSwitch, ({ enable }) => ({ enable })),
];

/** By its scale mode a device places a layer itself. So only a layer that is in its old place may get it back. */
const SCALE_MODE = setting(putLayersScaleMode, ({ scale }) => scale);
const CUT_FILL = setting(putLayersCutFillSwitch, ({ cutFill }) => ({ cutFill }));
const LOCK = setting(putLayersLock, ({ isLock }) => ({ isLock }));

export async function restoreAttributes(ref: LayerRef, old: EditorLayer): Promise<boolean> {
  const isTaken = await restore(ref, old, [...LOOK, ...PLACEMENT, SCALE_MODE]);
  // No request can freeze a single layer.
  return isTaken && !old.general.isFreeze;
}

/**
 * Locks the layer again if the deleted one was locked. This comes last, since a locked layer takes no other change. The
 * request is always sent: a new layer is unlocked, even if a late report says otherwise.
 */
export const restoreLock = async (ref: LayerRef, old: EditorLayer) =>
  old.isLock !== OnOff.on || (findReferredLayer(ref) !== undefined && (await write(ref, old, LOCK)));

/**
 * Restores the cut layer of a fill layer. The device makes a cut layer when cut and fill are switched on, so they are
 * switched on first and set as before at the end. A reference to the deleted cut layer names the new one from then on.
 */
export async function restoreCutLayer(
  fill: LayerRef,
  { cutFill: { enable } }: EditorLayer,
  cut: EditorLayer,
  deleted?: LayerRef,
): Promise<boolean> {
  // Only the fill layer is known to be as the operator has switched the two: its cut layer waits for a reading.
  const old = { ...cut, cutFill: { ...cut.cutFill, enable } };
  const switchedOn = { ...old, cutFill: { ...old.cutFill, enable: OnOff.on } };
  if (!(await restore(fill, switchedOn, [CUT_FILL])) || !(await readLayersBack(fill.sn))) return false;
  const layerId = findReferredLayer(fill)?.cutId;
  if (!layerId) return false;
  if (deleted) reviveRef(deleted, layerId);
  const made = refTo({ sn: fill.sn, layerId });
  const hasLook = await restore(made, old, LOOK);
  // A reading that came with another name and look at once would count as one of another layer, and end the history.
  const { general } = findReferredLayer(made) ?? old;
  if (hasLook) changeLayerModel([{ sn: fill.sn, layerId, general: { ...general, name: old.general.name } }]);
  // The switching on may not be reported yet. So the old value is sent even if the page still shows it.
  const isAsBefore = enable === OnOff.on ? await restore(fill, old, [CUT_FILL]) : await write(fill, old, CUT_FILL);
  return isAsBefore && hasLook;
}

/**
 * Gives a layer that is still there the settings that it had before an edit of many at once, except for its scale mode.
 * Cut and fill come first where they were off, because they may forbid the old source.
 */
export async function returnAttributes(ref: LayerRef, old: EditorLayer, oldCut: EditorLayer | undefined) {
  const isShapeOff = old.cutFill.enable === OnOff.on || (await restore(ref, old, [CUT_FILL]));
  const isTaken = await restore(ref, old, [...LOOK, ...PLACEMENT]);
  const cut = oldCut && findLayer(useEditorStore.getState().layerList, oldCut);
  const isCutTaken = isEqual(cut, oldCut) || !oldCut || (await restoreCutLayer(ref, old, oldCut));
  // No request can freeze a single layer, or let it go on.
  const isMovingAsBefore = findReferredLayer(ref)?.general.isFreeze === old.general.isFreeze;
  return isShapeOff && isTaken && isCutTaken && isMovingAsBefore;
}

async function restore(ref: LayerRef, old: EditorLayer, settings: readonly Setting[]): Promise<boolean> {
  let isWhole = true;
  for (const setting of settings) {
    const now = findReferredLayer(ref);
    if (!now) return false;
    if (!isEqual(setting.read(now), setting.read(old)) && !(await write(ref, old, setting))) isWhole = false;
  }
  return isWhole;
}

/** Gives the layer its old value. A layer that was just locked again is no obstacle to that. */
async function write(ref: LayerRef, old: EditorLayer, setting: Setting): Promise<boolean> {
  const send = () => setting.write(ref, setting.read(old));
  return isAccepted(ref.sn, await repeatLayerChange([ref], send, findLayerSceneBar));
}
