// Gives a layer that was made again the settings of the deleted layer. Each function says whether the device has taken
// all of them.
import { isEqual } from '../../../common/isEqual';
import { send } from '../../api/client/send';
import type { ServiceReply } from '../../api/client/serviceReply';
import type { Body, EndpointName } from '../../api/contract/index';
import type { LayerKey } from '../../device/layerRules/layerLookup';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { EDIT_TIMEOUT_MS, isAccepted, readLayersBack } from '../actions/editRequests';
import { findReferredLayer, type LayerRef, refTo } from '../actions/layerRefs';
import { getAskedSource } from '../actions/replaceLayerSource';
import type { EditorLayer } from '../editorTypes';

/** One request that sets something on a layer, and how its fields are read from a layer's record. */
interface Setting {
  read(layer: EditorLayer): object;
  write(key: LayerKey, fields: object): Promise<ServiceReply>;
}

type FieldsOf<Name extends EndpointName> = Body<Name> extends (infer Entry)[] ? Omit<Entry, 'layerId'> : never;

const setting = <Name extends EndpointName>(name: Name, read: (layer: EditorLayer) => FieldsOf<Name>): Setting => ({
  read,
  write({ sn, layerId }, fields) {
    // The request carries the number of the creation. So a late echo of it is not drawn on another layer that has got
    // the id by then.
    const seq = tagSequence.current(DeviceReportTag.createLayerTag);
    return send(name, ...([{ sn, seq, timeoutMs: EDIT_TIMEOUT_MS, body: [{ layerId, sn, ...fields }] }] as never));
  },
});

const LOOK = [
  setting('PUT layers/source', (layer) => ({ source: getAskedSource(layer) })),
  setting('PUT layers/general', ({ general: { name } }) => ({ general: { name } })),
  setting('PUT layers/crop', ({ crop }) => ({ crop })),
  setting('PUT layers/mask', ({ mask }) => ({ mask })),
  setting('PUT layers/border', ({ border }) => ({ border })),
  setting('PUT layers/shadow', ({ shadow }) => ({ shadow })),
  setting('PUT layers/opacity', ({ opacity }) => ({ opacity })),
  setting('PUT layers/image-quality', ({ imageQuality }) => ({ imageQuality })),
  setting('PUT layers/cutout', ({ cutout }) => ({ cutout })),
  setting('PUT layers/key-frame', ({ keyFrame }) => ({ keyFrame })),
  setting('POST layers/threed-enable', ({ threeD }) => ({ threeD })),
  setting('PUT layers/flip', ({ general: { flipType } }) => ({ flipType })),
  setting('PUT layers/inverse', ({ general: { isInverse } }) => ({ isInverse })),
  setting('PUT layers/monochrome', ({ general: { isMonochrome } }) => ({ isMonochrome })),
];

/** The settings that only fill layers and single layers get. A cut layer has them from its fill layer. */
const PLACEMENT = [
  setting('PUT layers/aspect-ratio', ({ aspectRatio }) => aspectRatio),
  setting('PUT layers/scale-mode', ({ scale }) => scale),
  setting('PUT layers/serial', ({ serial }) => ({ serial })),
  setting('PUT layers/switch', ({ enable }) => ({ enable })),
];

const CUT_FILL = setting('PUT layers/cut-fill-switch', ({ cutFill }) => ({ cutFill }));
const LOCK = setting('PUT layers/lock', ({ isLock }) => ({ isLock }));

export async function restoreAttributes(ref: LayerRef, old: EditorLayer): Promise<boolean> {
  const isTaken = await restore(ref, old, [...LOOK, ...PLACEMENT]);
  // No request can make the boxes of an OSD layer again, or freeze a single layer.
  return isTaken && isEqual(findReferredLayer(ref)?.osd, old.osd) && !old.general.isFreeze;
}

/**
 * Locks the layer again if the deleted one was locked. This comes last, since a locked layer takes no other change. The
 * request is always sent: a new layer is unlocked, even if a late report says otherwise.
 */
export const restoreLock = async (ref: LayerRef, old: EditorLayer) =>
  old.isLock !== OnOff.on ||
  (findReferredLayer(ref) !== undefined && isAccepted(ref.sn, await LOCK.write(ref, LOCK.read(old))));

/**
 * Restores the cut layer of a fill layer. The device makes a cut layer when cut and fill are switched on, so they are
 * switched on first and set as before at the end.
 */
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
