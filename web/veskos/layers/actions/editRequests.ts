// What every edit does around its request.
import { tellRefusal } from '../../api/changes/tellRefusal';
import { type Failure, isSuccess, type ServiceReply, type Success } from '../../api/client/serviceReply';
import type { Assessment } from '../../api/contract/system/assessments';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { readAgain } from '../../device/reports/readReport';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { passesAssessment } from '../assess/passesAssessment';
import type { EditorLayer, LayerOnDevice } from '../editorTypes';
import { clearLayerHistory, forgetLayersOf } from '../history/layerHistory';
import { findLayerBar, type LayerBarFinder } from '../lookups/editBars';
import { noteFailedEdit } from './editsUnderWay';
import { isInTheWay } from './isInTheWay';
import { findReferredLayer, isLiving, type LayerRef } from './layerRefs';
import { settleDeviceWindows } from './windowsAhead';

/** All edits wait behind a move or a change of order, so these are not given the 80 seconds that a device may take. */
export const EDIT_TIMEOUT_MS = 5000;

export type SomeLayers = [EditorLayer, ...EditorLayer[]];

/** The layers as they are now, if all of them are still there and may be edited. Else the operator is told why not. */
export function findEditableLayers(
  refs: readonly LayerRef[],
  findBar: LayerBarFinder = findLayerBar,
): SomeLayers | undefined {
  if (!refs.every(isLiving)) return undefined;
  const [first, ...others] = refs.flatMap((ref) => findReferredLayer(ref) ?? []);
  if (!first || others.length + 1 < refs.length) {
    // One has gone without a report, so the history is of another look.
    clearLayerHistory();
    return undefined;
  }
  const layers: SomeLayers = [first, ...others];
  // Without reports the page cannot know which layers the ids name by now.
  const isBlind = serviceConnectionAtom.get().state === 'lost';
  return isInTheWay(isBlind ? 'service-connection-lost' : layers.map(findBar).find(Boolean)) ? undefined : layers;
}

/** No reply came, so the request may or may not have been carried out. */
const isSilence = (reply: ServiceReply) => reply.code === ReplyCode.failure;

/** Tells a refusal. Put back what was drawn before asking. */
export function isAccepted<Data>(sn: string, reply: ServiceReply<Data>): reply is Success<Data> {
  if (isSuccess(reply)) return true;
  tellFailure(sn, reply);
  return false;
}

/** The edit goes on only if this holds. */
export function isAffordable(reply: ServiceReply<Assessment>, layer: LayerOnDevice, noticeMs?: number): boolean {
  if (passesAssessment(reply, layer, noticeMs)) return true;
  noteFailedEdit();
  if (isSilence(reply)) giveUpEdits(layer.sn);
  return false;
}

/** For edits whose outcome only the device knows. False when it did not say. */
export const readLayersBack = (sn: string) => deviceManager.reloadSections(sn, [DeviceStoreKey.layerList]);

function tellFailure(sn: string, reply: Failure): void {
  noteFailedEdit();
  tellRefusal(sn, reply);
  if (isSilence(reply)) giveUpEdits(sn);
  // The refusal may be due to something that the page has missed.
  else readAgain(sn, DeviceStoreKey.layerList);
}

/** What waits for a silent device must not play out when it wakes up, long after the operator has moved on. */
function giveUpEdits(sn: string): void {
  settleDeviceWindows(sn);
  forgetLayersOf([sn]);
  readAgain(sn, DeviceStoreKey.layerList);
}
