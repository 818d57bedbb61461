// The history holds the steps for undo and redo. Each edit of layers gives the edit that takes it back, its reversal.
// An undo runs the reversals of one step, and what these give in turn is the step for redo. Only edits of a preview are
// kept.
import { isEqual } from '../../../common/isEqual';
import { ownedBy } from '../../api/stores/owners';
import { uniqueLayerScreens, uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { endLayerGestures, enqueueLayerEdit, LONGEST_WAIT_MS } from '../actions/editsUnderWay';
import { isInTheWay } from '../actions/isInTheWay';
import { untilExchanged } from '../actions/layerExchange';
import { isLiving, noteLayers, noteRegion, type PlacedLayer, refTo } from '../actions/layerRefs';
import { useEditorStore } from '../layerEditorStore';
import { findDeviceBar } from '../lookups/editBars';
import { findEditHold, findScreenHold } from '../lookups/editLock';
import { findEditorScreen } from '../lookups/findEditorScreen';

/**
 * A change to layers of one device. It names the state that is wanted, so an edit that was done only in part can be run
 * again.
 */
export type LayerEdit = () => Promise<EditResult>;

export interface EditResult {
  isDone: boolean;
  /**
   * The edit that takes back what was done, even if that was only a part. It is missing when there is nothing to take
   * back, or no way to do so.
   */
  reversal?: LayerEdit;
}

export const NOT_DONE: EditResult = { isDone: false };

/**
 * An edit for a region as a whole, such as a new layer. After each wait of its own it asks whether the region still has
 * the look of the press. If not, that was told, and nothing may be sent.
 */
export type RegionEdit = (isAsSeen: () => boolean) => Promise<EditResult>;

/** One step of undo or redo. Its edits cover all devices that the operator's action has changed. */
interface Step {
  /**
   * The number of the step, in the order in which the operator acted. A device that answers late must not change it.
   */
  number: number;
  /** The screen that the step belongs to. A selection never spans two screens. */
  guid: string;
  edits: readonly LayerEdit[];
  /** Whether others have changed its layers since, or a switch has replaced them. */
  isOvertaken(): boolean;
}

const MAX_STEPS = 100;

const undoSteps: Step[] = [];
const redoSteps: Step[] = [];

/** An edit that is not over, with the number of its step. */
interface EditUnderWay {
  number: number;
  isDone: Promise<boolean>;
  isOvertaken(): boolean;
}

/** The newest edit under way on each screen, for which an undo is meant that is pressed meanwhile. */
const editsUnderWay = ownedBy('project', new Map<string, EditUnderWay>());

let stepCount = 0;
let isUnderHand = false;
/** The region that the last step has activated, and not the operator. */
let lastActivated: ActivatedScreen | undefined; // @owner atEnd

export const layerHistoryAtom = createAtom('layer-history', { canUndo: false, canRedo: false }); // @owner atEnd

export const undoLayerEdit = () => travel(undoSteps, redoSteps);
export const redoLayerEdit = () => travel(redoSteps, undoSteps);

export function clearLayerHistory(): void {
  undoSteps.length = 0;
  redoSteps.length = 0;
  publishLayerHistory();
}

/**
 * Stops undo and redo while the operator is dragging a layer. A step would pull the layer from under the operator's
 * hand.
 */
export function holdLayerHistory(holds: boolean): void {
  isUnderHand = holds;
}

/**
 * Runs edits through the edit queue, as one step of the history. True when all were done. While the screen is locked
 * nothing runs, nor when another look has come before the turn of an edit, nor on air so late that it would be a surprise.
 * The operator is told why.
 */
export async function runLayerEdits(layers: readonly PlacedLayer[], edits: readonly RegionEdit[]): Promise<boolean> {
  const hold = layers.map(({ layerIdObj }) => findEditHold(layerIdObj.screenGuid)).find(Boolean);
  if (isInTheWay(hold)) return false;
  const refs = layers.flatMap(({ sn, layerId }) => (layerId === undefined ? [] : refTo({ sn, layerId })));
  // A cut or preset before the press may take the layers away. What is meant for the region goes on with the new ones.
  const areGone = untilExchanged(layers)?.then(() =>
    isInTheWay(refs.every(isLiving) ? undefined : 'layer-edit-overtaken'),
  );
  const findEnds = layers.map(noteRegion);
  let isOvertaken = false;
  function isAsSeen(): boolean {
    const ends = findEnds.map((findEnd) => findEnd());
    isOvertaken ||=
      ends.includes('given up') || isInTheWay(ends.includes('replaced') ? 'layer-edit-overtaken' : undefined);
    return !isOvertaken;
  }
  const isOnAir = layers.some(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM);
  const pressedAtMs = performance.now();
  /** Is known when the turn comes. What has begun by then is brought to its end. */
  let isLate: boolean | undefined;
  const toSeenLook = (edit: RegionEdit) => async () => {
    if ((areGone && (await areGone)) || !isAsSeen()) return NOT_DONE;
    isLate ??= isOnAir && performance.now() - pressedAtMs > LONGEST_WAIT_MS && isInTheWay('layer-edit-late');
    if (isLate) return NOT_DONE;
    const result = await edit(isAsSeen);
    // An edit whose look ends while it is under way leaves it to this to tell why.
    if (!result.isDone) isAsSeen();
    return result;
  };
  return runAdmittedEdits(layers, edits.map(toSeenLook));
}

/** Gives the number of the next step. Edits that are run with the same number become one step of the history. */
export const nextStepNumber = () => ++stepCount;

/**
 * Runs edits like `runLayerEdits`, but without asking whether the screen takes new edits. It is for edits that the
 * operator began before the screen was locked.
 */
export function runAdmittedEdits(
  layers: readonly PlacedLayer[],
  edits: readonly LayerEdit[],
  number = nextStepNumber(),
): Promise<boolean> {
  const isOvertaken = noteLayers(layers);
  const edit = async () => {
    await untilExchanged(layers);
    const { left, reversals } = await run(edits);
    record(layers, reversals, number, isOvertaken);
    return edits.length > 0 && left.length === 0;
  };
  const isDone = enqueueLayerEdit(edit, uniqueLayerSns(layers), uniqueLayerScreens(layers));
  noteUnderWay(layers, { number, isDone, isOvertaken });
  return isDone;
}

function noteUnderWay(layers: readonly PlacedLayer[], edit: EditUnderWay): void {
  for (const guid of uniqueLayerScreens(layers)) {
    editsUnderWay.set(guid, edit);
    void edit.isDone.then(() => editsUnderWay.get(guid) === edit && editsUnderWay.delete(guid));
  }
}

/**
 * Keeps a step whose requests go their own way, such as the drag of a border's width. It gets its place among the edits
 * that the operator made before and after it. When it turns out to have changed nothing, it is dropped again.
 * `isOtherLook` says whether another look has come since the hand took the layers.
 */
export async function keepLayerStep(
  layers: readonly PlacedLayer[],
  reversals: readonly LayerEdit[],
  hasChanged: Promise<boolean>,
  ownNumber: number,
  isOtherLook: () => boolean,
): Promise<void> {
  const areChanged = noteLayers(layers);
  const isOvertaken = () => isOtherLook() || areChanged();
  noteUnderWay(layers, { number: ownNumber, isDone: hasChanged, isOvertaken });
  const edit = async () => {
    record(layers, reversals, ownNumber, isOvertaken);
    return true;
  };
  await enqueueLayerEdit(edit, uniqueLayerSns(layers), uniqueLayerScreens(layers));
  if (await hasChanged) return;
  const at = undoSteps.findIndex(({ number }) => number === ownNumber);
  const step = undoSteps[at];
  // Another device may have taken its share of the step.
  const edits = step?.edits.filter((one) => !reversals.includes(one)) ?? [];
  if (step) undoSteps.splice(at, 1, ...(edits.length > 0 ? [{ ...step, edits }] : []));
  publishLayerHistory();
}

function record(
  layers: readonly PlacedLayer[],
  edits: readonly LayerEdit[],
  number: number,
  isOvertaken: () => boolean,
): void {
  const guid = layers[0]?.layerIdObj.screenGuid;
  // An undo must not change the programme.
  const isOnAir = layers.some(({ layerIdObj }) => layerIdObj.sceneType !== RegionFlag.PVW);
  if (edits.length === 0 || guid === undefined || isOnAir) return;
  const at = undoSteps.findLastIndex((step) => step.number <= number);
  const before = undoSteps[at];
  if (before?.number === number) {
    const isAnyOvertaken = () => before.isOvertaken() || isOvertaken();
    undoSteps[at] = { ...before, edits: [...before.edits, ...edits], isOvertaken: isAnyOvertaken };
  } else undoSteps.splice(at + 1, 0, { number, guid, edits, isOvertaken });
  if (undoSteps.length > MAX_STEPS) undoSteps.shift();
  // What was undone on screens that are out of view waits there.
  const ended = [guid, ...useEditorStore.getState().viewScreenList];
  redoSteps.splice(0, redoSteps.length, ...redoSteps.filter((step) => !ended.includes(step.guid)));
  publishLayerHistory();
}

/**
 * Finds the newest step of the screens that are on the canvas. The steps of other screens wait until those are shown
 * again. No step depends on the steps of another screen.
 */
const findNextStep = (steps: readonly Step[], guids: readonly string[] = useEditorStore.getState().viewScreenList) =>
  steps.findLast(({ guid }) => guids.includes(guid));

/**
 * Takes the newest step of one list, runs it, and puts its reversal on the other list. What a device has refused stays
 * in the first list, so that it can be tried again. Where others have overtaken the step, nothing changes, as the one before
 * it was not meant. The operator hears that once, for all steps that are lost there.
 */
async function travel(from: Step[], to: Step[]): Promise<boolean> {
  const { viewScreenList: shown, activatedScreen } = useEditorStore.getState();
  if (isInTheWay(findScreenHold())) return false;
  if (isUnderHand) return false;
  // A silent device holds up only the steps of its own screens.
  const snList = shown.flatMap((screen) => findEditorScreen(screen)?.snList ?? []);
  // A knob or an arrow key has only just rested, and its gesture is the newest step.
  endLayerGestures(snList);
  const [newest] = shown.flatMap((screen) => editsUnderWay.get(screen) ?? []).toSorted((a, b) => b.number - a.number);
  return enqueueLayerEdit(
    async () => {
      await untilExchanged(shown.map((screenGuid) => ({ layerIdObj: { screenGuid, sceneType: RegionFlag.PVW } })));
      // An edit that has failed or was overtaken left no step. The one before it was not meant.
      const isKept = [...undoSteps, ...redoSteps].some(({ number }) => number === newest?.number);
      const isDone = !newest || isKept || (await newest.isDone);
      const isLost = newest && !isKept && newest.isOvertaken();
      if (isInTheWay(isLost ? 'layer-undo-overtaken' : undefined) || !isDone) return false;
      const step = findNextStep(from, shown);
      if (!step) return true;
      const { guid, edits } = step;
      if (isInTheWay(findDeviceBar(findEditorScreen(guid)))) return false;
      const drop = () => {
        // The step may be gone already, when its gesture turned out to have changed nothing.
        const at = from.indexOf(step);
        if (at >= 0) from.splice(at, 1);
      };
      if (isInTheWay(step.isOvertaken() ? 'layer-undo-overtaken' : undefined)) {
        from.splice(0, from.length, ...from.filter((one) => !shown.includes(one.guid) || !one.isOvertaken()));
        publishLayerHistory();
        return false;
      }
      // Activating a screen turns the canvas to it. That is needed even if the screen is activated already, since the
      // canvas may have been turned to other screens. But what the operator has activated since the press stays.
      const { activatedScreen: current, setActivatedScreen } = useEditorStore.getState();
      if (current === lastActivated || isEqual(current, activatedScreen)) {
        lastActivated = { guid, sceneType: RegionFlag.PVW };
        setActivatedScreen(lastActivated);
      }
      const { left, reversals } = await run(edits);
      drop();
      const isLeft = left.length > 0 && !isInTheWay(step.isOvertaken() ? 'layer-edit-overtaken' : undefined);
      if (isLeft) from.push({ ...step, edits: left });
      if (reversals.length > 0) to.push({ ...step, edits: reversals });
      publishLayerHistory();
      return left.length === 0;
    },
    snList,
    shown,
  );
}

/** Runs edits side by side, so that a silent device holds up no other. No edit of a step depends on another one. */
async function run(edits: readonly LayerEdit[]) {
  const results = await Promise.all(edits.map((edit) => edit()));
  return {
    left: edits.filter((_, at) => !results[at]?.isDone),
    reversals: results.flatMap(({ reversal }) => reversal ?? []).reverse(),
  };
}

export function publishLayerHistory(): void {
  const [canUndo, canRedo] = [Boolean(findNextStep(undoSteps)), Boolean(findNextStep(redoSteps))];
  const shown = layerHistoryAtom.get();
  if (shown.canUndo !== canUndo || shown.canRedo !== canRedo) layerHistoryAtom.set({ canUndo, canRedo });
}
