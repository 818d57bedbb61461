// Gives a new layer the settings of the deleted one that it stands for. Each function says whether all were taken.
import { isEqual } from '../../../common/isEqual';
import type { ListedDevice } from '../../api/client/send';
import type { ServiceReply } from '../../api/client/serviceReply';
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
  putLayersScaleMode,
  putLayersSerial,
  putLayersShadow,
  putLayersSource,
  putLayersSwitch,
} from '../../api/endpoints/layers';
import type { LayerKey } from '../../device/layerRules/layerLookup';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { EDIT_TIMEOUT_MS, isAccepted, readLayersBack } from '../actions/editRequests';
import { findReferredLayer, type LayerRef, refTo } from '../actions/layerRefs';
import { getAskedSource } from '../actions/replaceLayerSource';
import type { EditorLayer } from '../editorTypes';

interface Setting {
  read(layer: EditorLayer): object;
  write(key: LayerKey, fields: object): Promise<ServiceReply>;
}

type Answer = Promise<ServiceReply>;

const setting = <Entry extends object>(
  request: (body: Entry[], device: ListedDevice) => Answer,
  read: (layer: EditorLayer) => Omit<Entry, 'layerId'>,
): Setting => ({
  read,
  write({ sn, layerId }, fields) {
    // With the number of the creation, so that a late echo is not drawn on whichever layer has the id by then.
    const seq = tagSequence.current(DeviceReportTag.createLayerTag);
    return request([{ layerId, sn, ...fields } as Entry], { sn, seq, timeoutMs: EDIT_TIMEOUT_MS });
  },
});

/** For the requests that take the number before the device. */
const numbered =
  <Entry>(request: (body: Entry[], seq: ListedDevice['seq'], device: ListedDevice) => Answer) =>
  (body: Entry[], device: ListedDevice) =>
    request(body, device.seq, device);

const LOOK = [
  setting(putLayersSource, (layer) => ({ source: getAskedSource(layer) })),
  setting(putLayersGeneral, ({ general: { name } }) => ({ general: { name } })),
  setting(numbered(putLayersCrop), ({ crop }) => ({ crop })),
  setting(numbered(putLayersMask), ({ mask }) => ({ mask })),
  setting(numbered(putLayersBorder), ({ border }) => ({ border })),
  setting(numbered(putLayersShadow), ({ shadow }) => ({ shadow })),
  setting(numbered(putLayersOpacity), ({ opacity }) => ({ opacity })),
  setting(numbered(putLayersImageQuality), ({ imageQuality }) => ({ imageQuality })),
  setting(numbered(putLayersCutout), ({ cutout }) => ({ cutout })),
  setting(numbered(putLayersKeyFrame), ({ keyFrame }) => ({ keyFrame })),
  setting(postLayersThreedEnable, ({ threeD }) => ({ threeD })),
  setting(putLayersFlip, ({ general: { flipType } }) => ({ flipType })),
  setting(putLayersInverse, ({ general: { isInverse } }) => ({ isInverse })),
  setting(putLayersMonochrome, ({ general: { isMonochrome } }) => ({ isMonochrome })),
];

/** A cut layer has these from its fill layer. */
const PLACEMENT = [
  setting(putLayersAspectRatio, ({ aspectRatio }) => aspectRatio),
  setting(putLayersScaleMode, ({ scale }) => scale),
  setting(numbered(putLayersSerial), ({ serial }) => ({ serial })),
  setting(putLayersSwitch, ({ enable }) => ({ enable })),
];

const CUT_FILL = setting(putLayersCutFillSwitch, ({ cutFill }) => ({ cutFill }));
const LOCK = setting(putLayersLock, ({ isLock }) => ({ isLock }));

export async function restoreAttributes(ref: LayerRef, old: EditorLayer): Promise<boolean> {
  const isTaken = await restore(ref, old, [...LOOK, ...PLACEMENT]);
  // No request makes the boxes of an OSD or freezes a single layer.
  return isTaken && isEqual(findReferredLayer(ref)?.osd, old.osd) && !old.general.isFreeze;
}

/** Last of all, since a locked layer takes no other change. A new layer is unlocked, whatever a late report says. */
export const restoreLock = async (ref: LayerRef, old: EditorLayer) =>
  old.isLock !== OnOff.on ||
  (findReferredLayer(ref) !== undefined && isAccepted(ref.sn, await LOCK.write(ref, LOCK.read(old))));

/** The device makes the cut layer when the pair is switched on. */
export async function restoreCutLayer(fill: LayerRef, old: EditorLayer): Promise<boolean> {
  const switchedOn = { ...old, cutFill: { ...old.cutFill, enable: OnOff.on } };
  if (!(await restore(fill, switchedOn, [CUT_FILL])) || !(await readLayersBack(fill.sn))) return false;
  const layerId = findReferredLayer(fill)?.cutId;
  if (!layerId) return false;
  const hasLook = await restore(refTo({ sn: fill.sn, layerId }), old, LOOK);
  return (await restore(fill, old, [CUT_FILL])) && hasLook;
}

async function restore(ref: LayerRef, old: EditorLayer, settings: readonly Setting[]): Promise<boolean> {
  let isWhole = true;
  for (const { read, write } of settings) {
    const now = findReferredLayer(ref);
    if (!now) return false;
    if (!isEqual(read(now), read(old)) && !isAccepted(ref.sn, await write(ref, read(old)))) isWhole = false;
  }
  return isWhole;
}
