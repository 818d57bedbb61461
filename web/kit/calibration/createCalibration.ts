import { createStore, type StoreApi } from 'zustand/vanilla';
import { createQueue } from '../../common/createQueue';
import { rateLimit } from '../../common/rateLimit';
import type {
  CalibrationSensitivity,
  CalibrationSignal,
  LeverDirection,
} from '../../veskos/foundation/enums/deskConfig';
import type { LeverPosition, LeverTolerance } from '../../veskos/foundation/types/deskConfig';
import { countLitSegments, FADER_VALUE_SCALE, getTbarTravelPx, TBAR_TRAVEL_PX, UPWARDS } from './leverPicture';

/** The last of six steps, which are counted from 0. */
export const CALIBRATION_LAST_STEP_INDEX = 5;
/** After how long the lights beside a T-bar that rests at its end go out. */
export const CALIBRATION_DEBOUNCE_MS = 1000;
const SENSITIVITY_PAUSE_MS = 300;

const TBAR = 0;
const MOST_SENSITIVE: CalibrationSensitivity.high = 5;

export interface CheckedLever {
  /** The number of the lever: 0 is the T-bar, 1 to 8 are the faders. */
  key: number;
  /** The message id of the lever's name. */
  value: string;
}

/** What the operator is told in a dialog. */
export type CalibrationNotice = 'inProgress' | 'abnormal' | { failure: string };

/** The desk says whether the lever was where it should be, unless the request itself fails. */
export type CalibrationAnswer = 'good' | Exclude<CalibrationNotice, 'inProgress'>;

export interface CalibrationBody {
  id: number;
  signal: `${CalibrationSignal}`;
  tolerance: CalibrationSensitivity;
}

/** What a desk reports of its levers. */
export interface LeverEvents {
  tbar(position: LeverPosition): void;
  push(lever: number, percent: number): void;
  /** Somebody has changed how sensitive the levers are. */
  sensitivities(levels: readonly LeverTolerance[]): void;
}

/** The desk whose levers are calibrated. Each page has its own way to one. */
export interface CalibratedDesk {
  /** Begins to report the movements of all levers. Gives the function that ends it. */
  follow(on: LeverEvents): () => void;
  /** Reads where the levers stand. Gives nothing when that fails, which the page logs. */
  readPositions(): Promise<readonly LeverPosition[] | undefined>;
  readSensitivities(): Promise<readonly LeverTolerance[] | undefined>;
  calibrate(body: CalibrationBody): Promise<CalibrationAnswer>;
  /** Keeps the levers from acting on the show, or has them act again. */
  holdLevers(isHeld: boolean): Promise<'good' | { failure: string }>;
}

export interface CalibrationState {
  lever: number;
  /** How far the lever stands above its lower end, in pixels. */
  bottomPos: number;
  lightPosition: number;
  direction: LeverDirection;
  sensitivity: CalibrationSensitivity;
  /** The step that is due. Before the start there is none, and after the last step it is the next number. */
  step: number | undefined;
  isChecking: boolean;
  isFinished: boolean;
  notice: CalibrationNotice | undefined;
  /** What has spoilt the last check. */
  fault: Exclude<CalibrationNotice, 'inProgress'> | undefined;
}

export interface Calibration {
  store: StoreApi<CalibrationState>;
  /** Begins to follow the levers. Gives the function that ends it, together with a check that runs. */
  open(): () => void;
  choose(lever: number): void;
  setSensitivity(level: CalibrationSensitivity): void;
  start(): void;
  /** Takes the step that is due. The operator says by this that the lever is where the step wants it. */
  takeStep(): void;
  tell(notice: CalibrationNotice | undefined): void;
}

const AT_REST = { step: undefined, isChecking: false, isFinished: false, notice: undefined, fault: undefined } as const;

/**
 * Takes a desk's levers through their calibration. While one is checked, none of them acts on the show. A check is
 * finished only when the desk has found each of its steps good.
 */
export function createCalibration(
  desk: CalibratedDesk,
  onCheckStateChange?: (isChecking: boolean) => void,
  firstLever = TBAR,
): Calibration {
  const store = createStore<CalibrationState>(() => ({
    lever: firstLever,
    bottomPos: 0,
    lightPosition: 0,
    direction: UPWARDS,
    sensitivity: MOST_SENSITIVE,
    ...AT_REST,
  }));
  const { getState: get, setState: set } = store;
  const tell = (notice: CalibrationNotice | undefined) => set({ notice });

  let sensitivities: readonly LeverTolerance[] = [];
  /** The answers of the desk to the steps of the running check, also those still to come. */
  let answers: Promise<CalibrationAnswer>[] = [];
  /** The reading with which the check has begun. */
  let reading = Promise.resolve();
  let moveCount = 0;
  let darkening: ReturnType<typeof setTimeout> | undefined;

  const readLevel = (lever: number) => sensitivities.find(({ index }) => index === lever)?.tolerance ?? MOST_SENSITIVE;

  function showPosition(position: LeverPosition): void {
    const { direction } = position;
    set({ bottomPos: getTbarTravelPx(position), lightPosition: countLitSegments(position), direction });
  }

  /** Reads the desk. What the operator has moved or chosen meanwhile stays, because it is newer than the answer. */
  async function readDesk(): Promise<void> {
    const { lever, sensitivity } = get();
    const countBefore = moveCount;
    const [positions, levels] = await Promise.all([desk.readPositions(), desk.readSensitivities()]);
    if (levels) sensitivities = levels;
    if (get().lever !== lever) return;
    if (levels && get().sensitivity === sensitivity) set({ sensitivity: readLevel(lever) });
    const position = positions?.find(({ index }) => index === lever);
    if (position && moveCount === countBefore) showPosition(position);
  }

  function followTbar(position: LeverPosition): void {
    if (get().lever !== TBAR) return;
    moveCount++;
    showPosition(position);
    clearTimeout(darkening);
    if (position.mapValue === position.maxValue) {
      darkening = setTimeout(() => set({ lightPosition: 0 }), CALIBRATION_DEBOUNCE_MS);
    }
  }

  function followPush(lever: number, percent: number): void {
    if (get().lever !== lever) return;
    moveCount++;
    set({ bottomPos: (percent / FADER_VALUE_SCALE) * TBAR_TRAVEL_PX });
  }

  /** Takes in new levels. One that the operator has just set here is newer, and stays. */
  function followSensitivities(levels: readonly LeverTolerance[]): void {
    if (get().sensitivity !== readLevel(get().lever)) return;
    sensitivities = levels;
    set({ sensitivity: readLevel(get().lever) });
  }

  /** Asks the desk. An answer to a check that has ended no longer counts. */
  async function ask(signal: CalibrationBody['signal'], id = get().lever, tolerance = get().sensitivity) {
    const run = answers;
    const answer = await desk.calibrate({ id, signal, tolerance });
    if (answers !== run) return answer;
    tell(answer === 'good' ? undefined : answer);
    if (signal !== 'tolerance' && answer !== 'good') set({ fault: answer });
    return answer;
  }

  const inTurn = createQueue();
  const sendSensitivity = rateLimit(
    (lever: number, level: CalibrationSensitivity) => {
      void inTurn(async () => {
        const isTaken = typeof (await ask('tolerance', lever, level)) === 'string';
        if (isTaken) {
          const others = sensitivities.filter(({ index }) => index !== lever);
          sensitivities = [...others, { index: lever, tolerance: level }];
        }
        // A refused level is taken back, unless the operator has chosen another one meanwhile.
        else if (get().lever === lever && get().sensitivity === level) set({ sensitivity: readLevel(lever) });
      });
    },
    SENSITIVITY_PAUSE_MS,
    { leading: false },
  );

  /** Takes a step of the check. Each sets how sensitive the lever is, too, and must not change that unread. */
  async function askStep(signal: CalibrationBody['signal']): Promise<CalibrationAnswer> {
    const run = answers;
    await reading;
    return answers === run ? ask(signal) : 'good';
  }

  /** Ends the check that runs. What has spoilt it stays in view. */
  async function end(outcome: Partial<CalibrationState>): Promise<void> {
    answers = [];
    set({ isChecking: false, ...outcome });
    onCheckStateChange?.(false);
    const released = await desk.holdLevers(false);
    if (released !== 'good') tell(released);
  }

  function start(): void {
    if (get().isChecking) return;
    sendSensitivity.flush();
    set({ ...AT_REST, step: 0, isChecking: true });
    onCheckStateChange?.(true);
    answers = [];
    const run = answers;
    reading = inTurn(readDesk);
    // Without a start the check would come to nothing, and levers that are not held would act on the show.
    const giveUp = (answer: CalibrationAnswer) => {
      if (answers === run && typeof answer === 'object') void end({ step: undefined, notice: answer, fault: answer });
    };
    run.push(desk.holdLevers(true), askStep('start'));
    for (const answer of run) void answer.then(giveUp);
  }

  async function takeStep(): Promise<void> {
    const { step, isChecking } = get();
    if (!isChecking || step === undefined || step > CALIBRATION_LAST_STEP_INDEX) return;
    set({ step: step + 1 });
    const run = answers;
    run.push(askStep(step % 2 === 0 ? 'top' : 'bottom'));
    if (step < CALIBRATION_LAST_STEP_INDEX) return;
    const isFinished = (await Promise.all(run)).every((answer) => answer === 'good');
    if (answers === run) await end({ isFinished });
  }

  return {
    store,
    tell,
    open() {
      const unfollow = desk.follow({ tbar: followTbar, push: followPush, sensitivities: followSensitivities });
      void readDesk();
      return () => {
        sendSensitivity.flush();
        clearTimeout(darkening);
        unfollow();
        const wasChecking = get().isChecking;
        answers = [];
        set(AT_REST);
        if (wasChecking) onCheckStateChange?.(false);
        void desk.holdLevers(false);
      };
    },
    choose(lever) {
      if (get().isChecking) return tell('inProgress');
      sendSensitivity.flush();
      clearTimeout(darkening);
      set({ ...AT_REST, lever, sensitivity: readLevel(lever) });
      void readDesk();
    },
    setSensitivity(sensitivity) {
      if (get().isChecking) return;
      set({ sensitivity });
      sendSensitivity(get().lever, sensitivity);
    },
    start,
    takeStep: () => void takeStep(),
  };
}
