import { toast } from '../../../kit/toast/toast';
import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { isPictureSourceOnKeyFrameLayer } from '../../device/sources/layerSource';
import type { SourceItem } from '../../device/sources/sourceItems';
import { AspectLock } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { activateScreen } from '../actions/activateScreen';
import { createLayers } from '../actions/createLayers';
import { isAffordable } from '../actions/editRequests';
import { isLiving, refTo } from '../actions/layerRefs';
import { replaceLayerSource } from '../actions/replaceLayerSource';
import { selectWhenMade } from '../actions/selectWhenMade';
import { moveLayersTo } from '../actions/windowSetting';
import { RESOURCE_NOTICE_MS } from '../assess/passesAssessment';
import { switchLayer } from '../attributes/backgroundSettings';
import { readStoredAspectLock } from '../attributes/storedAspectLock';
import { type ResourceErrorMessage, setErrMsgVisible } from '../resourceNotices';
import { assessDrop, describeLack } from './assessDrop';
import { type DropChange, type DropPlace, planDrop } from './planDrop';

/**
 * Drops a source on a screen. The source becomes a new layer, or replaces the source of the layer under it. That layer
 * is then selected. False when nothing has changed; the operator has been told why.
 */
export async function dropSourceOnScreen(source: SourceItem, place: DropPlace): Promise<boolean> {
  const { change, refusal } = planDrop(source, place);
  if (!change) {
    tellDropRefusal(refusal, place);
    return false;
  }
  activateScreen(place);
  return carryOut(change, place, selectWhenMade());
}

export const tellDropRefusal = (msg: string, place: ActivatedScreen) => tell({ msg, overResourceOutputs: [] }, place);

const tell = (message: ResourceErrorMessage, { guid, sceneType }: ActivatedScreen) =>
  setErrMsgVisible({ ...message, closeTimeMs: RESOURCE_NOTICE_MS }, { guid, screenScene: sceneType });

/**
 * Makes the change of a drop. All that has to be asked first is a part of the edit, so that a take right after the drop
 * waits for the layer.
 */
async function carryOut(
  change: DropChange,
  place: DropPlace,
  select: (dropped: readonly DeviceKey[]) => void,
): Promise<boolean> {
  const { source } = change;
  if (change.kind === 'create') {
    const entry = { ...change.entry, locked: AspectLock.unlock };
    const passes = async () => {
      entry.locked = await readStoredAspectLock();
      return hasResources(change, place);
    };
    const made = await createLayers(source.sn, [entry], { passes, replaces: change.replaces });
    select(made);
    return made.length > 0;
  }

  const ref = refTo(change.layer);
  const key = { sn: ref.sn, id: ref.layerId };
  async function passes(): Promise<boolean> {
    if (!(await hasResources(change, place))) return false;
    // After a take or a deletion by someone else, the id names another layer.
    if (!isLiving(ref)) tellDropRefusal(formatMessage({ id: 'source-drop-overtaken' }), place);
    return isLiving(ref);
  }
  const isStill = isPictureSourceOnKeyFrameLayer({ source: { general: source } }, change.layer);
  if (!(await replaceLayerSource(key, source, { passes, followUp: toFollowUp(change) }))) return false;
  if (isStill) toast.warning(formatMessage({ id: 'layer-key-frame-static-replace-tip' }));
  // A CUT may have come since, and the id names another layer.
  if (isLiving(ref)) select([key]);
  return true;
}

function toFollowUp({ layer, newWindow }: DropChange & { kind: 'source' }) {
  if (newWindow) return () => moveLayersTo(new Map([[refTo(layer), newWindow]]));
  // One that is on now may be off in the turn of the drop, after a CLEAR.
  return isBackgroundLayer(layer) ? () => switchLayer(layer, () => OnOff.on) : undefined;
}

async function hasResources(change: DropChange, place: DropPlace): Promise<boolean> {
  const reply = await assessDrop(change);
  const lack = describeLack(reply, change);
  if (lack) tell(lack, place);
  const layerIdObj = { screenGuid: place.guid, sceneType: place.sceneType };
  return !lack && isAffordable(reply, { sn: change.source.sn, layerIdObj });
}
