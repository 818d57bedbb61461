import type { LayerOnScreen } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import { enqueueLayerEdit } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { endRefs } from '../actions/layerRefs';
import { useEditorStore } from '../layerEditorStore';
import { findEditHold } from '../lookups/editLock';

/** A change of one device. It names the state that is wanted, so one that was done in part can be run again. */
export type LayerEdit = () => Promise<EditResult>;

export interface EditResult {
  isDone: boolean;
  /** Takes back what has happened, also when that was only a part. */
  reversal?: LayerEdit;
}

export const NOT_DONE: EditResult = { isDone: false };

/** What one gesture has done, on all its devices. */
interface Step {
  /** Of its screen. A selection never spans two. */
  guid: string;
  edits: readonly LayerEdit[];
}

const MAX_STEPS = 100;

const undoSteps: Step[] = [];
const redoSteps: Step[] = [];
let clearCount = 0;
let isUnderHand = false;

export const layerHistoryAtom = createAtom('layer-history', { canUndo: false, canRedo: false });

export const undoLayerEdit = () => travel(undoSteps, redoSteps);
export const redoLayerEdit = () => travel(redoSteps, undoSteps);

export function clearLayerHistory(): void {
  clearCount++;
  undoSteps.length = 0;
  redoSteps.length = 0;
  publishLayerHistory();
}

/** For devices whose ids may name other layers now. What was begun on the old ones ends too. */
export function forgetLayersOf(snList: readonly string[]): void {
  endRefs(({ sn }) => snList.includes(sn));
  clearLayerHistory();
}

/** While a layer is under the operator's hand, a step would move it from under there. */
export function holdLayerHistory(holds: boolean): void {
  isUnderHand = holds;
}

/** Runs the edits of these layers in their turn, as one step of the history. True when all were done. */
export async function runLayerEdits(layers: readonly LayerOnScreen[], edits: readonly LayerEdit[]): Promise<boolean> {
  const hold = layers.map(({ layerIdObj }) => findEditHold(layerIdObj.screenGuid)).find(Boolean);
  return !isInTheWay(hold) && runAdmittedEdits(layers, edits);
}

/** The same for edits that the operator has made before any hold. */
export function runAdmittedEdits(layers: readonly LayerOnScreen[], edits: readonly LayerEdit[]): Promise<boolean> {
  const inPreview = layers.filter(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PVW);
  const guid = inPreview[0]?.layerIdObj.screenGuid;
  return enqueueLayerEdit(async () => {
    const { left, reversals, isCleared } = await run(edits);
    if (reversals.length > 0 && guid !== undefined && !isCleared) {
      // No step may touch the programme, and without this one the older steps would not fit any more.
      if (inPreview.length < layers.length) clearLayerHistory();
      else record({ guid, edits: reversals });
    }
    return edits.length > 0 && left.length === 0;
  });
}

function record(step: Step): void {
  undoSteps.push(step);
  if (undoSteps.length > MAX_STEPS) undoSteps.shift();
  redoSteps.length = 0;
  publishLayerHistory();
}

/** The steps of a screen that is not chosen wait for its return. No step depends on those of another screen. */
const findNextStep = (steps: readonly Step[]) =>
  steps.findLast(({ guid }) => useEditorStore.getState().viewScreenList.includes(guid));

/** What a device has refused stays to be done, and what it has taken can be taken back. */
async function travel(from: Step[], to: Step[]): Promise<boolean> {
  const { screenListModel } = useEditorStore.getState();
  if (isUnderHand || isInTheWay(screenListModel.map(({ guid }) => findEditHold(guid)).find(Boolean))) return false;
  return enqueueLayerEdit(async () => {
    const step = findNextStep(from);
    if (!step) return false;
    const { guid, edits } = step;
    // Also when it is the activated one already: the canvas may have been turned to other screens since.
    useEditorStore.getState().setActivatedScreen({ guid, sceneType: RegionFlag.PVW });
    const { left, reversals, isCleared } = await run(edits);
    if (!isCleared) {
      from.splice(from.indexOf(step), 1);
      if (left.length > 0) from.push({ guid, edits: left });
      if (reversals.length > 0) to.push({ guid, edits: reversals });
      publishLayerHistory();
    }
    return left.length === 0;
  });
}

async function run(edits: readonly LayerEdit[]) {
  const clearCountBefore = clearCount;
  const left: LayerEdit[] = [];
  const reversals: LayerEdit[] = [];
  for (const edit of edits) {
    const { isDone, reversal } = await edit();
    if (!isDone) left.push(edit);
    if (reversal) reversals.unshift(reversal);
  }
  return { left, reversals, isCleared: clearCount !== clearCountBefore };
}

export function publishLayerHistory(): void {
  const [canUndo, canRedo] = [Boolean(findNextStep(undoSteps)), Boolean(findNextStep(redoSteps))];
  const shown = layerHistoryAtom.get();
  if (shown.canUndo !== canUndo || shown.canRedo !== canRedo) layerHistoryAtom.set({ canUndo, canRedo });
}
