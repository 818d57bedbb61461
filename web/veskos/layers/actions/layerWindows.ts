import { findLayer } from '../../device/layerRules/layerLookup';
import type { EditorLayer } from '../editorTypes';
import { inTurn } from '../history/inTurn';
import { holdLayerHistory, type LayerEdit, runAdmittedEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findEditHold, findLayerObstacle } from '../lookups/editLock';
import { groupByDevice } from '../lookups/layersByDevice';
import { DeviceGesture } from './DeviceGesture';
import { enqueueLayerEdit } from './editsUnderWay';
import { isInTheWay } from './isInTheWay';
import type { WindowChange, WindowEntry } from './layerAction';
import { refTo } from './layerRefs';

interface Gesture {
  entries: readonly WindowEntry[];
  layers: readonly EditorLayer[];
  /** None when the layers may not be edited. */
  shares: readonly DeviceGesture[];
  hasWaitingMove: boolean;
  /** A switch has begun under the hand. It takes the layers as they were drawn, so they stay so. */
  isOvertaken: boolean;
}

let open: Gesture | undefined;

/**
 * Draws every step at once. While a device is answering, only the newest step waits, so that a slow one shows no trail
 * afterwards. The last rectangles of a gesture are always sent.
 */
export function sendLayerWindowChange({ data, phase }: WindowChange): void {
  if (open && !data.every((entry) => findLayer(open?.entries ?? [], entry))) close('finish');
  if (open?.layers.some(({ layerIdObj }) => findEditHold(layerIdObj.screenGuid))) open.isOvertaken = true;
  if (open?.isOvertaken) {
    if (phase !== 'move') close('finish');
    return;
  }
  if (phase === 'cancel') {
    close('cancel');
    return;
  }
  open ??= begin(data);
  holdLayerHistory(true);
  for (const share of open.shares) share.draw(data);
  if (phase === 'stop') close('finish');
  else queueMove(open);
}

/** What else a placement changes on the layers of a device. It runs once that has taken their rectangles. */
export type FollowUp = (layers: readonly EditorLayer[]) => LayerEdit;

/** A whole gesture in one step. True when every device has taken its rectangles. */
export function commitLayerWindows(entries: readonly WindowEntry[], followUp?: FollowUp): Promise<boolean> {
  const gesture = begin(entries);
  for (const share of gesture.shares) share.draw(entries);
  if (!followUp) return queueEnd(gesture, 'finish');
  const { layers, shares } = gesture;
  return runAdmittedEdits(
    layers,
    shares.map((share) => inTurn(() => share.finish(), followUp(layers.filter(({ sn }) => sn === share.sn)))),
  );
}

export const isGestureOpen = () => open !== undefined;

/** For the end of the page's work. */
export const cancelOpenGesture = () => close('cancel');

function begin(entries: readonly WindowEntry[]): Gesture {
  const { layerList } = useEditorStore.getState();
  const named = entries.flatMap((entry) => findLayer(layerList, entry) ?? []);
  const layers = isInTheWay(named.map(findLayerObstacle).find(Boolean)) ? [] : named;
  const shares = groupByDevice(layers).map(([sn, own]) => new DeviceGesture(sn, own.map(refTo)));
  return { entries, layers, shares, hasWaitingMove: false, isOvertaken: false };
}

function queueMove(gesture: Gesture): void {
  if (gesture.hasWaitingMove) return;
  gesture.hasWaitingMove = true;
  void enqueueLayerEdit(async () => {
    gesture.hasWaitingMove = false;
    for (const share of gesture.shares) if (gesture === open) await share.sendMove();
    return true;
  });
}

function close(way: 'finish' | 'cancel'): void {
  const gesture = open;
  open = undefined;
  holdLayerHistory(false);
  if (gesture) void queueEnd(gesture, way);
}

const queueEnd = ({ layers, shares }: Gesture, way: 'finish' | 'cancel') =>
  runAdmittedEdits(
    layers,
    shares.map((share) => () => share[way]()),
  );
