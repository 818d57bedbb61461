import { isEqual } from '../../../common/isEqual';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { findLayer } from '../../device/layerRules/layerLookup';
import { groupByDevice, uniqueLayerScreens, uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import { isPictureOsdLayer } from '../attributes/osdPicture';
import type { EditorLayer } from '../editorTypes';
import { inTurn } from '../history/inTurn';
import { holdLayerHistory, type LayerEdit, nextStepNumber, runAdmittedEdits } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findLayerObstacle, findScreenHold } from '../lookups/editLock';
import { osdPlaceSetting } from '../osd/osdPlaceSetting';
import { endLayerGestures } from './editsUnderWay';
import { isInTheWay } from './isInTheWay';
import { isExchanging, isGoingOnAir } from './layerExchange';
import { haveOthersEdited, isLiving, type LayerRef, refTo } from './layerRefs';
import { listMoved, toPlaces, windowSetting } from './windowSetting';

/** One step of a drag. */
export interface WindowChange {
  data: readonly LayerWindowEntry[];
  /** "stop" carries the last rectangles. "cancel" returns the layers to where the gesture found them. */
  phase: 'move' | 'stop' | 'cancel';
  /** The layers that the hand has taken. When one of them ends, no later step may begin with its id anew. */
  refs?: readonly LayerRef[];
}

/** The operator's hand on layers that it drags. */
interface Drag {
  /** The newest rectangles. */
  data: readonly LayerWindowEntry[];
  gesture: ReturnType<typeof beginMove>;
  refs: readonly LayerRef[];
  /** Whether the layers were going on air when the hand took them. */
  isInSwitch: boolean;
  /**
   * Whether they have begun to do so since, are gone, or the screen was locked. They stay where they are, whatever the hand
   * does.
   */
  isOver: boolean;
  tellReplaced(): boolean;
}

let drag: Drag | undefined; // @owner view

/**
 * Takes one step of a drag, and draws it at once. While a device is answering, only the newest step waits to be sent. The
 * last rectangles are always sent.
 */
export function sendLayerWindowChange({ data, phase, refs = [] }: WindowChange): void {
  if (drag && !data.every((entry) => findLayer(drag?.data ?? [], entry))) letGo();
  if (!drag && (phase === 'cancel' || !refs.every(isLiving))) return;
  drag ??= take(data);
  // A cut of others may leave them in the preview. Until that is known, the hand goes on.
  const isOnAir = (layer: EditorLayer) => isGoingOnAir(layer) && !isExchanging(layer);
  drag.isOver ||=
    findScreenHold() !== undefined ||
    !drag.refs.every(isLiving) ||
    (!drag.isInSwitch && drag.gesture.layers.some(isOnAir));
  if (phase !== 'cancel' && !drag.isOver && !isEqual(data, drag.data)) move(drag, data);
  if (phase !== 'move') letGo(phase === 'cancel');
}

function take(entries: readonly LayerWindowEntry[]): Drag {
  holdLayerHistory(true);
  const gesture = beginMove(entries);
  const { layers } = gesture;
  const data = entries.map((entry) => ({ ...entry, window: findLayer(layers, entry)?.window ?? entry.window }));
  const isInSwitch = layers.some(isGoingOnAir);
  return { data, gesture, refs: layers.map(refTo), isInSwitch, isOver: false, tellReplaced: noteMoved(layers) };
}

function move(held: Drag, data: readonly LayerWindowEntry[]): void {
  held.data = data;
  if (held.gesture.move(data)) return;
  // An own switch has ended the gesture and the drag. After a save, the hand goes on.
  held.isOver = !held.isInSwitch && held.gesture.layers.some(isGoingOnAir);
  if (held.isOver) return;
  held.gesture = beginMove(data);
  held.gesture.move(data);
}

function letGo(isCancelled = false): void {
  const held = drag;
  drag = undefined;
  holdLayerHistory(false);
  if (!held) return;
  if (isCancelled && !held.isOver) held.gesture.cancel();
  void held.gesture.end().then((isTaken) => (isTaken && !held.isOver) || held.tellReplaced());
}

/** Cancels the drag that is under way, if there is one. It is called when the page ends its work. */
export const cancelOpenGesture = () => letGo(true);

/**
 * Begins a gesture that moves or resizes layers. When they may not be edited it tells why, has no layers, and ignores what
 * follows.
 */
export function beginMove(entries: readonly LayerWindowEntry[]) {
  const layers = findMovable(entries);
  const { move, end, cancel } = settingOf(layers).begin(layers);
  return {
    layers,
    /** Gives false when something else has ended the gesture, such as a save. */
    move: (data: readonly LayerWindowEntry[]) => layers.length === 0 || move(toPlaces(toWindows(data))),
    end,
    cancel,
  };
}

/** A picture over a programme is always selected alone. */
const settingOf = (layers: readonly EditorLayer[]) =>
  layers.some(isPictureOsdLayer) ? osdPlaceSetting : windowSetting;

const toWindows = (entries: readonly LayerWindowEntry[]) =>
  new Map(entries.map((entry) => [refTo(entry), entry.window]));

/** Finds the layers of these entries. When one of them may not be edited it tells why, and gives none. */
function findMovable(entries: readonly LayerWindowEntry[]): readonly EditorLayer[] {
  const { layerList } = useEditorStore.getState();
  const layers = entries.flatMap((entry) => findLayer(layerList, entry) ?? []);
  return isInTheWay(layers.map(findLayerObstacle).find(Boolean)) ? [] : layers;
}

/**
 * Notes layers that are being moved. The function that it gives tells the operator when others have replaced them since,
 * and always gives false. His own cut does so too, but is no news.
 */
function noteMoved(layers: readonly EditorLayer[]): () => boolean {
  const [refs, beganAtMs] = [layers.map(refTo), performance.now()];
  const areReplaced = () => !refs.every(isLiving) && haveOthersEdited(refs, beganAtMs);
  return () => {
    isInTheWay(areReplaced() ? 'layer-edit-overtaken' : undefined);
    return false;
  };
}

/**
 * Makes the edit that completes a placement on one device, for example by setting a scale mode. It runs after the
 * device has taken the new rectangles.
 */
export type FollowUp = (layers: readonly EditorLayer[]) => LayerEdit;

/** Gives layers new rectangles at once. True when every device has taken its rectangles. */
export async function commitLayerWindows(entries: readonly LayerWindowEntry[], followUp?: FollowUp): Promise<boolean> {
  const layers = findMovable(entries);
  if (layers.length === 0) return false;
  // A knob may only just have come to rest. Its step comes before this one.
  endLayerGestures(uniqueLayerSns(layers), uniqueLayerScreens(layers));
  const tellReplaced = noteMoved(layers);
  const windows = toWindows(entries);
  const change = toPlaces(windows);
  const setting = settingOf(layers);
  if (!followUp || setting === osdPlaceSetting) {
    const moved = listMoved(layers, windows);
    return moved.length === 0 || (await setting.set(moved, change)) || tellReplaced();
  }
  const number = nextStepNumber();
  const runs = groupByDevice(layers).map(([, own]) =>
    runAdmittedEdits(own, [inTurn(setting.beginEdit(listMoved(own, windows), change), followUp(own))], number),
  );
  return (await Promise.all(runs)).every(Boolean) || tellReplaced();
}
