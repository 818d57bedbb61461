import { atEnd } from '../../api/stores/owners';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { findLayer } from '../../device/layerRules/layerLookup';
import { groupByDevice, uniqueLayerScreens } from '../../device/layerRules/layersByDevice';
import type { EditorLayer } from '../editorTypes';
import { inTurn } from '../history/inTurn';
import { holdLayerHistory, type LayerEdit, nextStepNumber, runAdmittedEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findLayerObstacle, findScreenHold } from '../lookups/editLock';
import { moveOsdPicture, placeOsdPicture } from '../osd/moveOsdPicture';
import { DeviceGesture } from './DeviceGesture';
import { enqueueLayerEdit } from './editsUnderWay';
import { isInTheWay } from './isInTheWay';
import { isGoingOnAir, untilExchanged } from './layerExchange';
import { haveOthersEdited, isLiving, type LayerRef, refTo } from './layerRefs';

/** One step of a drag, of a held key or of a field's slider. */
export interface WindowChange {
  data: readonly LayerWindowEntry[];
  /** "stop" carries the last rectangles. "cancel" returns the layers to where the gesture found them. */
  phase: 'move' | 'stop' | 'cancel';
  /** The layers that the hand has taken. When one of them ends, no later step may begin with its id anew. */
  refs?: readonly LayerRef[];
}

/**
 * A gesture is one move or resize of layers by the operator's hand, from the first step until the layers are let go. It
 * is drawn ahead of the devices, and becomes one step of the history.
 */
interface Gesture {
  entries: readonly LayerWindowEntry[];
  layers: readonly EditorLayer[];
  /** One share for each device that has some of the layers. There are none when the layers may not be edited. */
  shares: readonly DeviceGesture[];
  /** The shares of which a step waits in the edit queue. When its turn comes, it sends the newest rectangles. */
  waitingShares: Set<DeviceGesture>;
  /** Whether its layers were going on air when it began. */
  isInSwitch: boolean;
  /**
   * Whether its layers have begun to go on air during the gesture, or the screen was locked. They stay as they are drawn,
   * and later steps of the gesture are ignored.
   */
  isOvertaken: boolean;
  /** Whether others have replaced the layers since it began. The operator's own cut does so too, but is no news. */
  areReplaced(): boolean;
}

let open: Gesture | undefined;

// The hand may still hold layers of a device whose project is over.
atEnd('device', (sn) => {
  if (open?.shares.some((share) => share.sn === sn)) close('finish');
});

/**
 * Takes one step of a gesture, and draws it at once. While a device is answering, only the newest step waits to be
 * sent, so that a slow device shows no trail afterwards. The last rectangles of a gesture are always sent.
 */
export function sendLayerWindowChange({ data, phase, refs = [] }: WindowChange): void {
  if (moveOsdPicture({ data, phase })) return;
  if (open && !data.every((entry) => findLayer(open?.entries ?? [], entry))) close('finish');
  if (open && (findScreenHold() || (!open.isInSwitch && open.layers.some(isGoingOnAir)))) open.isOvertaken = true;
  if (open?.isOvertaken) {
    if (phase !== 'move') close('finish');
    return;
  }
  if (phase === 'cancel') {
    close('cancel');
    return;
  }
  if (!open && !refs.every(isLiving)) return;
  open ??= begin(data);
  holdLayerHistory(true);
  for (const share of open.shares) share.draw(data);
  if (phase === 'stop') close('finish');
  else queueMove(open);
}

/**
 * Makes the edit that completes a placement on one device, for example by setting a scale mode. It runs after the
 * device has taken the new rectangles.
 */
export type FollowUp = (layers: readonly EditorLayer[]) => LayerEdit;

/**
 * Gives layers new rectangles at once, as a gesture of a single step. True when every device has taken its rectangles.
 */
export function commitLayerWindows(entries: readonly LayerWindowEntry[], followUp?: FollowUp): Promise<boolean> {
  const placed = placeOsdPicture(entries);
  if (placed) return placed;
  const gesture = begin(entries);
  for (const share of gesture.shares) share.draw(entries);
  if (!followUp) return queueEnd(gesture, 'finish');
  return runShares(gesture, (share, layers) => inTurn(() => share.finish(), followUp(layers)));
}

/** Ends the gesture that is under way where it is now. Further moves of the hand begin another one. */
export const finishOpenGesture = () => close('finish');

/** Cancels the gesture that is under way, if there is one. It is called when the page ends its work. */
export const cancelOpenGesture = () => close('cancel');

function begin(entries: readonly LayerWindowEntry[]): Gesture {
  const { layerList } = useEditorStore.getState();
  const named = entries.flatMap((entry) => findLayer(layerList, entry) ?? []);
  const layers = isInTheWay(named.map(findLayerObstacle).find(Boolean)) ? [] : named;
  const shares = groupByDevice(layers).map(([sn, own]) => new DeviceGesture(sn, own.map(refTo)));
  const [refs, beganAtMs] = [layers.map(refTo), performance.now()];
  const areReplaced = () => !refs.every(isLiving) && haveOthersEdited(refs, beganAtMs);
  return {
    entries,
    layers,
    shares,
    waitingShares: new Set(),
    isInSwitch: layers.some(isGoingOnAir),
    isOvertaken: false,
    areReplaced,
  };
}

function queueMove(gesture: Gesture): void {
  const { waitingShares, shares } = gesture;
  for (const share of shares.filter((one) => !waitingShares.has(one))) {
    waitingShares.add(share);
    const sendNewest = async () => {
      await untilExchanged(gesture.layers);
      waitingShares.delete(share);
      if (gesture === open) await share.sendMove();
      return true;
    };
    void enqueueLayerEdit(sendNewest, [share.sn], uniqueLayerScreens(gesture.layers));
  }
}

function close(way: 'finish' | 'cancel'): void {
  const gesture = open;
  open = undefined;
  holdLayerHistory(false);
  if (gesture) void queueEnd(gesture, way);
}

const queueEnd = (gesture: Gesture, way: 'finish' | 'cancel') => runShares(gesture, (share) => () => share[way]());

/**
 * Runs the edits of a gesture. Each device has its own, so that a silent device holds up no other. Together they are
 * one step of the history.
 */
async function runShares(
  { layers, shares, areReplaced }: Gesture,
  toEdit: (share: DeviceGesture, layers: readonly EditorLayer[]) => LayerEdit,
): Promise<boolean> {
  const number = nextStepNumber();
  const runs = shares.map((share) => {
    const own = layers.filter(({ sn }) => sn === share.sn);
    return runAdmittedEdits(own, [toEdit(share, own)], number);
  });
  const areDone = (await Promise.all(runs)).every(Boolean);
  // An edit that was dropped has not let go of its layers.
  for (const share of shares) share.release();
  return !isInTheWay(!areDone && areReplaced() ? 'layer-edit-overtaken' : undefined) && areDone && shares.length > 0;
}
