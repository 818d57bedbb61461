// Plays a show on the virtual clock, and tells the first thing that is wrong.
import { vi } from 'vitest';
import '../drawnInProcess';
import { createRandom } from '../../../simulator/createRandom';
import { listDevicesInUse } from '../../../web/veskos/device/project/devicesInUse';
import { untilGesturesSettled } from '../../../web/veskos/layers/actions/editsUnderWay';
import { endColourPick } from '../../../web/veskos/layers/attributes/openColourPick';
import { useEditorStore } from '../../../web/veskos/layers/layerEditorStore';
import { closePresetDialog } from '../../../web/veskos/scenes/panel/presetDialog';
import { actionNotesAtom, isPast } from '../../../web/veskos/scenes/switching/actionNotes';
import { createLots, listOtherSteps, SHORT_FADE } from '../randomShow';
import { A, B } from '../showBench';
import { findCause, runFor } from './causes';
import { answersEveryPress } from './checks/answersEveryPress';
import { bringsNothingBack } from './checks/bringsNothingBack';
import { editsWhatWasMeant } from './checks/editsWhatWasMeant';
import { endsWithTheProject } from './checks/endsWithTheProject';
import { givesUpWithEscape } from './checks/givesUpWithEscape';
import { holdsWholeScreens } from './checks/holdsWholeScreens';
import { keepsCursorsOffAir } from './checks/keepsCursorsOffAir';
import { keepsTheSelection } from './checks/keepsTheSelection';
import { keysMeanWhatTheyShow } from './checks/keysMeanWhatTheyShow';
import { knowsItsDevices } from './checks/knowsItsDevices';
import { knowsTheTbar } from './checks/knowsTheTbar';
import { leavesAtOnce } from './checks/leavesAtOnce';
import { leavesStrangersAlone } from './checks/leavesStrangersAlone';
import { makesNothingTwice } from './checks/makesNothingTwice';
import { meansWhatWasChosen } from './checks/meansWhatWasChosen';
import { offersWhatIsPossible } from './checks/offersWhatIsPossible';
import { refusesForGood } from './checks/refusesForGood';
import { replacesWholeLayers } from './checks/replacesWholeLayers';
import { saysWhatFailed } from './checks/saysWhatFailed';
import { standsByRefusals } from './checks/standsByRefusals';
import { switchesWhenAsked } from './checks/switchesWhenAsked';
import { uncoversWhatIsThere } from './checks/uncoversWhatIsThere';
import { undoesOwnEdits } from './checks/undoesOwnEdits';
import { waitsAloud } from './checks/waitsAloud';
import { findWaitMs } from './coincidences';
import type { Check, MakeCheck, Side, Stage, Step, StepTable } from './Stage';
import { DESK_STEPS } from './steps/deskSteps';
import { FAULT_STEPS } from './steps/faultSteps';
import { OTHER_STEPS } from './steps/otherSteps';
import { OWN_STEPS } from './steps/ownSteps';
import { startVirtualPage } from './virtualPage';
import { isRoutine } from './virtualService';
import { pass } from './virtualTime';

const CHECKS: readonly MakeCheck[] = [
  makesNothingTwice,
  leavesAtOnce,
  meansWhatWasChosen,
  switchesWhenAsked,
  editsWhatWasMeant,
  undoesOwnEdits,
  bringsNothingBack,
  refusesForGood,
  standsByRefusals,
  offersWhatIsPossible,
  uncoversWhatIsThere,
  replacesWholeLayers,
  holdsWholeScreens,
  keysMeanWhatTheyShow,
  keepsTheSelection,
  givesUpWithEscape,
  keepsCursorsOffAir,
  saysWhatFailed,
  waitsAloud,
  answersEveryPress,
  leavesStrangersAlone,
  endsWithTheProject,
  knowsTheTbar,
  knowsItsDevices,
];

const REST_MS = 12_000;
/** So long a dialog stays open at the end of a show. */
const SEEING_MS = 2000;
/** Within this time the devices have the effect that the page has chosen. */
const TELLING_MS = 500;
/** An answer that never came is given up within this time, and the page has then looked what is true. */
const GIVING_UP_MS = 25_000;
/** What no report has told of is read again within this time, and that of a device on no chosen screen within the longer. */
const REREAD_MS = 70_000;
const IDLE_REREAD_MS = 4 * REREAD_MS;
const isLoss = ({ by, name }: Step) =>
  (by === 'fault' && /lostReports|disorder|disconnect|restart|device/.test(name)) || /tbar/i.test(name);
const isUnanswered = ({ name }: Step) => /^(lost|noAnswer|noEffect)/.test(name);
/**
 * Of two late reports on another console's edits, on a device's own state or on a request that has come twice, nobody can
 * tell which is the newer one.
 */
const comesInDisorder = (steps: readonly Step[]) =>
  steps.some(({ by, name }) => by === 'other' || /^(previewKeyFrames|repetition)$/.test(name)) &&
  steps.some(({ name }) => /^(late|doubled|stale)Reports$/.test(name));

function findRestMs(steps: readonly Step[]): number {
  const inUse = listDevicesInUse();
  if (steps.some(isLoss) || comesInDisorder(steps))
    return [A, B].every((sn) => inUse.has(sn)) ? REREAD_MS : IDLE_REREAD_MS;
  return steps.some(isUnanswered) ? GIVING_UP_MS : REST_MS;
}

export const STEP_NAMES: Record<Side, readonly string[]> = {
  own: Object.keys(OWN_STEPS),
  desk: Object.keys(DESK_STEPS),
  other: Object.keys({ ...listOtherSteps({} as never, {} as never), ...OTHER_STEPS }),
  fault: Object.keys(FAULT_STEPS),
};

export interface Outcome {
  fault?: string;
  detail?: unknown;
  /** The story of the show, with what was asked for, sent and said to the operator. */
  trace: string[];
  /** Whether an edit of layers has never ended. No later page of this process can then switch or load. */
  isStuck: boolean;
}

async function isAnyEditOpen(): Promise<boolean> {
  let settledCount = 0;
  for (const sn of [A, B]) void untilGesturesSettled(sn).then(() => settledCount++);
  await pass(1);
  return settledCount < 2;
}

/** Has the page find the click that it follows, which tells it how old that is. */
function duringClick<Result>(act: () => Result): Result {
  Object.assign(globalThis, { event: { view: null, timeStamp: performance.now() } });
  try {
    return act();
  } finally {
    Object.assign(globalThis, { event: undefined });
  }
}

/** Plays the steps and lets everything come to rest. Faults that are `muted` are not looked for. */
export async function playShow(steps: readonly Step[], isMuted = (_fault: string) => false): Promise<Outcome> {
  const page = await startVirtualPage();
  const trace: string[] = [];
  const found: { fault: string; detail?: unknown }[] = [];
  const checks: Check[] = [];
  const startMs = performance.now();
  let random = createRandom(0);
  const lots = createLots(() => random());
  /** What the operator has heard, because of which step, and how much that was at each of them. */
  const words: { text: string; cause: Step | undefined }[] = [];
  const wordCounts = new Map<Step | undefined, number>();
  const hear = (text: string) => void words.push({ text, cause: findCause() });
  page.onWords(hear);
  const stopNotes = actionNotesAtom.subscribe((notes, before) => {
    for (const note of notes) if (isPast(note) && !before.includes(note)) hear(note.reason ?? note.kind);
  });

  const stage: Stage = {
    ...page,
    lots,
    listWords(step, isBehindOthers = false) {
      const isMeant = (cause: Step | undefined) =>
        cause === step ||
        // What no press has led to, such as a lost connection, is news for all that were made before.
        (cause?.by !== 'own' && cause?.by !== 'desk') ||
        (isBehindOthers && step !== undefined && steps.indexOf(cause) < steps.indexOf(step));
      return words.slice(wordCounts.get(step)).flatMap(({ text, cause }) => (isMeant(cause) ? text : []));
    },
    note: (line) => void trace.push(`${Math.round(performance.now() - startMs)} ${line}`),
    report(fault, detail) {
      if (found.some((one) => one.fault === fault)) return;
      stage.note(`!! ${fault}`);
      if (!isMuted(fault)) found.push({ fault, detail });
    },
    wish(wish, result) {
      for (const check of checks) check.onWish?.(wish, result);
      return result as never;
    },
  };
  checks.push(...CHECKS.map((make) => make(stage)));
  page.onSend((name, body) => {
    const cause = findCause();
    const at = cause && steps.indexOf(cause);
    if (!isRoutine(name)) stage.note(`   > ${name}${at === undefined ? '' : ` for step ${at + 1}`}`);
    for (const check of checks) check.onSend?.(name, body);
  });
  page.onArrival((name, isFromOther, ...arrival) => {
    if (!isFromOther) for (const check of checks) check.onArrival?.(name, ...arrival);
  });
  page.onKey((area, key) => {
    for (const check of checks) check.onKey?.(area, key);
  });
  page.onReply((...reply) => {
    for (const check of checks) check.onReply?.(...reply);
  });
  page.onChange((change) => {
    for (const check of checks) check.onChange?.(change);
  });
  const others = { ...listOtherSteps(page, lots), ...OTHER_STEPS };
  const tables: Record<Side, StepTable> = { own: OWN_STEPS, desk: DESK_STEPS, other: others, fault: FAULT_STEPS };

  useEditorStore.setState({ switchEffect: SHORT_FADE });
  await pass(TELLING_MS);
  const running: Promise<unknown>[] = [];
  for (const step of steps) {
    const { by, name, lot } = step;
    const label = `${by}.${name}(${lot})`;
    random = createRandom(lot);
    stage.note(label);
    wordCounts.set(step, words.length);
    for (const check of checks) check.onStep?.(step);
    if (by === 'other') for (const check of checks) check.onOther?.();
    const act = () => runFor(step, () => tables[by][name]?.(stage));
    const result = by === 'own' ? duringClick(act) : act();
    if (result instanceof Promise) {
      const note = (value: unknown) => stage.note(`   ${label} -> ${JSON.stringify(value)?.slice(0, 120)}`);
      running.push(result.then(note, (error) => stage.report(`${by}.${name} throws`, String(error?.stack ?? error))));
    }
    await pass(findWaitMs(step));
  }

  page.clearFaults();
  // While a hand rests on something or a dialog asks, the page leaves that as it is.
  page.panels.letGo();
  // A busy page may open one late, and no operator closes it before he has seen it.
  setTimeout(closePresetDialog, SEEING_MS);
  endColourPick();
  await pass(findRestMs(steps));
  let isSettled = false;
  void Promise.all(running).then(() => {
    isSettled = true;
  });
  await pass(1);
  if (!isSettled) stage.report('an action never ends');
  const isStuck = await isAnyEditOpen();
  if (isStuck) stage.report('an edit of layers never ends');
  // Only the first fault is told, and these checks take long.
  for (const check of checks) {
    if (found.length > 0) break;
    try {
      await check.atRest?.();
    } catch (error) {
      stage.report('at rest: a check throws', String(error instanceof Error ? error.stack : error));
    }
  }
  for (const complaint of page.service.complaints) stage.report(`complaint: ${complaint.slice(0, 300)}`);
  stopNotes();
  await page.stop();
  // The mocked logger keeps each call, with the records of the devices in it.
  vi.clearAllMocks();
  return { ...found[0], isStuck, trace: [...trace, ...page.toasts.map((text) => `toast: ${text}`)] };
}
