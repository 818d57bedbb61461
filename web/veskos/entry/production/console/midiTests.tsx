import { fetchTbarPosition, sendBindRequest } from '../../../api/endpoints/stationRequests';
import { listenToServiceReports } from '../../../device/reports/reportBus';
import { LightType } from '../../../foundation/enums/consoleSettings';
import { ControlKind, KnobPushRodIndex } from '../../../foundation/enums/desk';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import type { PageReport } from '../../../foundation/types/pageReport';
import { type ProductionTest, productionTest, type TestRun } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { judgeTest } from '../runner/testRunner';
import { BRIGHTNESS_LEVELS, LEVEL_MS, type SetLights, STRIP_COLOURS, takeLights } from './lights';
import { Level, Swatch } from './lightTests';
import { type TrackedControl, trackControlRange } from './trackControlRange';
import './console.css';

interface Movement {
  unique: string;
  /** The place of a fader in per cent, or the movement of a knob in steps or as a fraction of a turn. */
  value: number;
}

interface MidiState {
  controls: readonly TrackedControl[];
  lights?: Partial<LightRecord>;
}

const RANGE = { min: 0, max: 100 };
const STEPS_PER_TURN = 20;
/** How finely turns are added up. Many small fractions make a whole turn, however they are rounded. */
const FINENESS = 1e6;

const isWhole = ({ isLeft, isRight }: TrackedControl) => isLeft && isRight;

/**
 * Gives the place to which a knob has been turned. A turn is a way like that of a fader: once round to the right, and
 * back again.
 */
function turnOn(from: number, value: number): number {
  const turns = Number.isInteger(value) ? value / STEPS_PER_TURN : value;
  const to = Math.round((from + turns * RANGE.max) * FINENESS) / FINENESS;
  return Math.min(Math.max(to, RANGE.min), RANGE.max);
}

interface MidiArea {
  kind: ControlKind.knob | ControlKind.pushRod;
  light: LightType;
  first: KnobPushRodIndex;
  count: number;
  /** Set where the instructions have the operator go on by the button for the next step. */
  nextPasses?: true;
}

const KNOBS: MidiArea = {
  kind: ControlKind.knob,
  light: LightType.midiknob,
  first: KnobPushRodIndex.knob1,
  count: 4,
  nextPasses: true,
};
const FADERS: MidiArea = {
  kind: ControlKind.pushRod,
  light: LightType.midibar,
  first: KnobPushRodIndex.pushRod1,
  count: 8,
};

/** Binds the controls, since the desk reports only those that are bound to something. Here they move nothing else. */
async function bindControls(run: TestRun<never>, { kind, first, count }: MidiArea): Promise<readonly string[]> {
  const bindings = Array.from({ length: count }, (_, at) => ({
    unique: `production-${kind}-${at + 1}`,
    type: kind,
    index: first + at,
  }));
  run.atEnd(() => sendBindRequest({ attributes: [] }));
  await run.need(sendBindRequest({ attributes: bindings }));
  return bindings.map(({ unique }) => unique);
}

/** Reads where the controls stand. A fader may stand at its top already, and then has to go down first. */
async function readStarts(run: TestRun<never>, { kind, count }: MidiArea): Promise<readonly number[]> {
  if (kind === ControlKind.knob) return Array.from({ length: count }, () => RANGE.min);
  const levers = await run.need(fetchTbarPosition());
  return Array.from({ length: count }, (_, at) => levers.find(({ index }) => index === at + 1)?.percent ?? RANGE.min);
}

async function followControls(run: TestRun<MidiState>, area: MidiArea): Promise<readonly TrackedControl[]> {
  const starts = await readStarts(run, area);
  let controls: readonly TrackedControl[] = [];
  const follow = (onMove: (controls: readonly TrackedControl[]) => void) =>
    listenToServiceReports({
      [DeviceReportTag.knobMoveTag]({ protocolData }: PageReport<Movement>) {
        const old = controls.find(({ unique }) => unique === protocolData?.unique);
        if (!protocolData || !old) return;
        const value = area.kind === ControlKind.knob ? turnOn(old.value, protocolData.value) : protocolData.value;
        controls = trackControlRange(controls, { unique: old.unique, value }, RANGE);
        onMove(controls);
      },
    });
  const uniques = await bindControls(run, area);
  controls = uniques.map((unique, at) => {
    const value = starts[at] ?? RANGE.min;
    return { unique, value, isLeft: false, isRight: false, startValue: value === RANGE.max ? RANGE.max : RANGE.min };
  });
  run.show({ controls });
  return run.until(follow, (moved) => {
    run.show({ controls: moved });
    return moved.every(isWhole);
  });
}

/** Goes through the steps over and over, until the run ends or something has happened. */
async function repeat(
  run: TestRun<MidiState>,
  steps: readonly Partial<LightRecord>[],
  show: (lights: Partial<LightRecord>) => unknown,
  end?: Promise<unknown>,
): Promise<void> {
  let isOver = false;
  const ended = end?.then(() => {
    isOver = true;
  });
  while (!isOver) {
    for (const step of steps) {
      await show(step);
      const rest = run.wait(LEVEL_MS);
      await (ended ? Promise.race([rest, ended]) : rest);
      if (isOver) return;
    }
  }
}

const LEVELS = BRIGHTNESS_LEVELS.map((brightness) => ({ brightness }));
const COLOURS = STRIP_COLOURS.map(([, color]) => ({ brightness: 100, color }));

/**
 * Runs the test of one area: first every control goes through its whole range, then the operator watches brightness and
 * colours of its light.
 */
async function runMidiTest(run: TestRun<MidiState>, area: MidiArea): Promise<void> {
  const controls = await followControls(run, area);
  const setLights: SetLights = await takeLights(run, [area.light]);
  const show = (lights: Partial<LightRecord>) => {
    run.show({ controls, lights });
    return setLights(lights);
  };
  await repeat(run, LEVELS, show, run.untilNext());
  // The colours go on while the operator judges them.
  void repeat(run, COLOURS, show).catch((error: unknown) => run.note(String(error)));
  if (area.nextPasses)
    void run.untilNext().then(
      () => judgeTest(true),
      () => {},
    );
}

const midiTest = (area: MidiArea, texts: Pick<ProductionTest, 'key' | 'titleId' | 'stepIds'>) =>
  productionTest<MidiState>({
    ...texts,
    startId: 'production-midi-test-start',
    passId: 'production-midi-test-pass',
    failId: 'production-midi-test-fail',
    judge: 'operator',
    waitsForOperator: true,
    run: (run) => runMidiTest(run, area),
    Live: MidiView,
  });

function MidiView({ state }: { state: MidiState | undefined }) {
  const format = useProductionText();
  if (!state) return null;
  const { controls, lights } = state;
  return (
    <section>
      <h3 className="group-title">{format({ id: 'production-test-midi-area' })}</h3>
      <ul className="midi-controls">
        {controls.map((control, at) => (
          <li key={control.unique} data-whole={isWhole(control)}>
            {at + 1} <meter min={RANGE.min} max={RANGE.max} value={control.value} /> {control.isRight ? '▲' : '△'}
            {control.isLeft ? '▼' : '▽'}
          </li>
        ))}
      </ul>
      {lights && (
        <p className="light-levels">
          <Level percent={lights.brightness ?? 0} /> {lights.color && <Swatch color={lights.color} />}
        </p>
      )}
    </section>
  );
}

export const knobTest = midiTest(KNOBS, {
  key: 'midi_knob',
  titleId: 'production-midi-desc-knob',
  stepIds: [
    'production-midi-desc-knob-step1',
    'production-midi-desc-knob-step2',
    'production-midi-desc-knob-step3',
    'production-midi-desc-knob-step4',
  ],
});

export const faderTest = midiTest(FADERS, {
  key: 'midi_push',
  titleId: 'production-midi-desc-push',
  stepIds: [
    'production-midi-desc-push-step1',
    'production-midi-desc-push-step2',
    'production-midi-desc-push-step3',
    'production-midi-desc-push-step4',
  ],
});
