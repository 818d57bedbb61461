// The steps that every edit of layers takes before and after its request.

import { isEqual } from '../../../common/isEqual';
import { pause } from '../../../common/pause';
import type { Repetition } from '../../../kit/form/setting';
import { confirmChange } from '../../api/changes/confirmChange';
import { makeOnce } from '../../api/changes/createOnce';
import { repeatChange } from '../../api/changes/repeatChange';
import { describeRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import {
  type ChangeReply,
  cancelledReply,
  type Failure,
  failedReply,
  isSuccess,
  type ServiceReply,
  type Success,
} from '../../api/client/serviceReply';
import type { Assessment } from '../../api/contract/system/assessments';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import type { LayerOnScreen } from '../../device/layerRules/layerLookup';
import { readAgain } from '../../device/reports/readReport';
import { OVER_RESOURCE_NOTICE_MS } from '../../device/resources/resourceVerdict';
import { getChosenSource, isSameSource } from '../../device/sources/layerSource';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import { passesAssessment } from '../assess/passesAssessment';
import type { EditorLayer, LayerOnDevice } from '../editorTypes';
import { findDeviceBar, findLayerBar, type LayerBarFinder } from '../lookups/editBars';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { awaitAnswer, findKeyUnderWay, LONGEST_WAIT_MS } from './editsUnderWay';
import { isInTheWay } from './isInTheWay';
import { isExchanging, untilExchanged } from './layerExchange';
import { findReferredLayer, isLiving, isStillThere, type LayerRef, renewRefs } from './layerRefs';

/**
 * How long an edit of a setting waits for the answer of its device. All later edits of the device wait behind it. Moves
 * and changes of the order may take much longer, and have the limits of the endpoint table.
 */
export const EDIT_TIMEOUT_MS = 5000;

/** How late a report may come after what it tells. */
const LATE_REPORT_MS = 100;
/** While another console goes on editing the device, its layers never settle. */
const MOST_READINGS = 5;

export type SomeLayers = [EditorLayer, ...EditorLayer[]];

/**
 * Gives the layers as they are now, if all of them are still there and may be edited. Otherwise it gives nothing, and
 * the operator is told of the obstacle.
 */
export function findEditableLayers(
  refs: readonly LayerRef[],
  findBar: LayerBarFinder = findLayerBar,
): SomeLayers | undefined {
  if (!refs.every(isLiving)) return undefined;
  const [first, ...others] = refs.flatMap((ref) => findReferredLayer(ref) ?? []);
  if (!first || others.length + 1 < refs.length) return undefined;
  const layers: SomeLayers = [first, ...others];
  return isInTheWay(findRequestBar(layers, findBar)) ? undefined : layers;
}

/** Finds what bars a request about these layers now. */
export function findRequestBar(
  layers: readonly EditorLayer[],
  findBar: LayerBarFinder = findLayerBar,
): MessageId | undefined {
  return isBlind() ? 'service-connection-lost' : layers.map(findBar).find(Boolean);
}

/** Whether no reports come, so that the page cannot know which layers the ids name by now. */
const isBlind = () => serviceConnectionAtom.get().state === 'lost';

/**
 * Waits until reports come and these regions can be edited, for an edit that has changed something and is not over. Neither
 * the rest of it nor its reversal could be sent before.
 */
export async function untilFree(places: readonly LayerOnScreen[]): Promise<void> {
  const beganAtMs = performance.now();
  const isFree = (place: LayerOnScreen) =>
    !isExchanging(place) && !findDeviceBar(findEditorScreen(place.layerIdObj.screenGuid));
  const areFree = () => !isBlind() && places.every(isFree);
  while (!areFree() && performance.now() - beganAtMs < LONGEST_WAIT_MS) await pause(LATE_REPORT_MS);
}

/**
 * Sends a change of layers, and once more when no answer comes. Each time these must still be the same layers, and nothing
 * may bar the change: PGM Edit may be off, or the layer be locked. The operator is told what is waited for.
 */
export function repeatLayerChange(
  refs: readonly LayerRef[],
  send: () => Promise<ChangeReply>,
  findBar?: LayerBarFinder,
  repetition?: Repetition,
): Promise<Failure | undefined> {
  const isFree = () => {
    const layers = refs.flatMap((ref) => findReferredLayer(ref) ?? []);
    return layers.length === refs.length && !findRequestBar(layers, findBar);
  };
  // Another console may have cut while the device was asked whether it has the resources.
  const exchange = untilExchanged(refs.flatMap((ref) => findReferredLayer(ref) ?? []));
  if (exchange) return exchange.then(() => repeatLayerChange(refs, send, findBar, repetition));
  if (!isFree()) return Promise.resolve(cancelledReply());
  const isStillMeant = () => repetition?.isStillMeant() !== false && isFree();
  const answer = repeatChange(send, { ...repetition, isStillMeant });
  return refs[0] ? awaitAnswer(refs[0].sn, answer) : answer;
}

/** The texts for refusals that have a meaning of their own for one kind of request, by their code. */
export type RefusalTexts = Readonly<Partial<Record<number, MessageId>>>;

/** Says that no reply came. The request may or may not have been carried out. */
export const isSilence = (reply: ServiceReply) => reply.code === ReplyCode.failure;

/** Gives the answer about layers, but no refusal when they have just ended. That may be reported only after it. */
export async function unlessEnded<Reply extends ServiceReply | undefined>(refs: readonly LayerRef[], reply: Reply) {
  if (!reply || isSuccess(reply) || isSilence(reply)) return reply;
  await pause(LATE_REPORT_MS);
  return refs.every(isStillThere) ? reply : cancelledReply();
}

/**
 * Says whether the device has taken a request, and tells the operator if not. Call it after what was drawn ahead has
 * been taken back, because a refusal makes the page read the device's layers again.
 */
export function isAccepted<Data>(
  sn: string,
  reply: ServiceReply<Data> | undefined,
  texts: RefusalTexts = {},
): reply is Success<Data> | undefined {
  if (!reply || isSuccess(reply)) return true;
  tellFailure(sn, reply, texts[reply.code]);
  return false;
}

/**
 * Says whether the device has the resources for an edit, by its answer to the assessment. If not, the operator is told,
 * and the edit must not go on.
 */
export function isAffordable(
  reply: ServiceReply<Assessment>,
  layer: LayerOnDevice,
  noticeMs = findKeyUnderWay(layer.sn) && OVER_RESOURCE_NOTICE_MS,
): boolean {
  if (passesAssessment(reply, layer, noticeMs)) return true;
  if (isSilence(reply)) giveUpEdits(layer.sn);
  return false;
}

/**
 * Reads the device's layers again, after an edit whose outcome only the device knows. False when the device did not
 * answer.
 */
export const readLayersBack = (sn: string): Promise<boolean> =>
  deviceManager.reloadSections(sn, [DeviceStoreKey.layerList]);

/**
 * Reads the device's layers until two readings agree, for an edit that depends on what the device really holds. A late
 * report about an edit before is made again on a newer reply, so a single reading can still show an old value.
 * `onReading` can already act on each of them.
 */
export async function readSettledLayers(sn: string, onReading?: () => void): Promise<boolean> {
  const readList = () => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.layerList);
  for (let count = 0, before: unknown; count < MOST_READINGS; count++) {
    if (!(await readLayersBack(sn))) return false;
    onReading?.();
    if (count > 0 && isEqual(before, readList())) break;
    before = readList();
    await pause(LATE_REPORT_MS);
  }
  return true;
}

/**
 * Waits until a device has changed its layers, and gives its refusal. Without an answer the layers are read, and
 * `isMade` looks for the change there. The operator is told what is waited for.
 */
export const confirmOnLayers = (sn: string, request: Promise<ChangeReply>, isMade: () => boolean) =>
  awaitAnswer(
    sn,
    confirmChange(request, () => findLayers(sn), isMade),
  );

const findLayers = async (sn: string) => ((await readLayersBack(sn)) ? undefined : failedReply());

/** What a new layer is known by among the others: its region, and the source that was chosen for it. */
interface WantedLayer {
  layerIdObj: Pick<LayerRecord['layerIdObj'], 'sceneType' | 'attachScreenId'>;
  source: { general: SourceReference; primary?: SourceReference };
}

/**
 * Has a device make these layers. Gives its refusal, and the function that lists what was made. Without an answer,
 * that is not made again by the next try for the same, which `what` names without the place: no hand drops a source
 * twice on the same point. `send` gives nothing when another look has come while that was looked for.
 */
export async function makeLayersOnce(
  sn: string,
  what: unknown,
  wanted: readonly WantedLayer[],
  send: () => Promise<ChangeReply> | undefined,
) {
  const known = new Set(readDeviceLayerList(sn).map(({ layerId }) => layerId));
  // Another console may make layers at the same time, which an undo must not take away.
  const isWanted = ({ layerIdObj: { sceneType, attachScreenId }, source }: LayerRecord) =>
    wanted.some(
      (one) =>
        one.layerIdObj.sceneType === sceneType &&
        one.layerIdObj.attachScreenId === attachScreenId &&
        isSameSource(getChosenSource<SourceReference>(one.source), getChosenSource<SourceReference>(source)),
    );
  const listMade = () =>
    readDeviceLayerList(sn).filter((layer) => !known.has(layer.layerId) && !layer.fillId && isWanted(layer));
  const isMade = () => listMade().length >= wanted.length;
  const failure = await makeOnce(
    `${sn} ${JSON.stringify(what)}`,
    async () => {
      const request = send();
      return request ? confirmOnLayers(sn, request, isMade) : cancelledReply();
    },
    () => findLayers(sn),
    isMade,
  );
  return { failure, listMade };
}

/** Tells the operator that a device has not taken an edit, after its old values are back on the page. */
export function tellFailure(sn: string, reply: Failure, textId?: MessageId): void {
  if (reply.code === ReplyCode.cancelled) return;
  const reason = textId && formatMessage({ id: textId });
  tellRefusal(sn, reply, findKeyUnderWay(sn)?.describe(reason ?? describeRefusal(reply)) ?? reason);
  if (isSilence(reply)) giveUpEdits(sn);
  // The device may have refused because its layers are no longer those that the page shows.
  else readAgain(sn, DeviceStoreKey.layerList);
}

/**
 * Gives up all edits that wait for a device which no longer answers. Otherwise they would be carried out when it wakes
 * up, long after the operator has moved on.
 */
export function giveUpEdits(sn: string): void {
  renewRefs(sn);
  readAgain(sn, DeviceStoreKey.layerList);
}
