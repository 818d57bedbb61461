/*
 * Plays two light sequences for the operator to judge: the brightness of the screens, and the
 * lamps with their levels and colours. Both tests obtain a setter from takeLights, play one full
 * round, ask for the verdict and then repeat the round. Each step is shown on the page, sent to
 * the console and held for its time before the next one. The repeating loops have no exit of their
 * own, so they end only when a call inside them throws or rejects.
 */
import { LightType } from '../../../foundation/enums/consoleSettings';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import { toCssColour } from '../../../foundation/utils/cssColours';
import { productionTest, type TestRun } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { BRIGHTNESS_LEVELS, LEVEL_MS, type SetLights, STRIP_COLOURS, takeLights } from './lights';
import { startOnConsole } from './openConsoleTest';
import './console.css';

/** Takes all screens together through the levels, once. */
export async function brightenScreens(
  run: TestRun<never>,
  setLights: SetLights,
  show: (brightness: number) => void,
): Promise<void> {
  for (const brightness of BRIGHTNESS_LEVELS) {
    show(brightness);
    // One call addresses the screens as a single light, which is why one number describes them
    // all.
    await setLights({ brightness }, LightType.screen);
    // The hold begins after the setter has finished, so a slow reply does not shorten the time a
    // level is seen.
    await run.wait(LEVEL_MS);
  }
}

/**
 * Names for the display only. Each is listed with the same level.
 */
const SCREEN_IDS = ['production-screen-main', 'production-screen-keyboard', 'production-screen-wisdom'] as const;

/** The test in which all screens of the console grow brighter together, over and over. */
export const brightnessTest = productionTest<number>({
  key: 'screen_test',
  titleId: 'production-test-screen-brightness',
  stepIds: [
    'production-screen-brightness-desc-step1',
    'production-screen-brightness-desc-step2',
    'production-screen-brightness-desc-step3',
  ],
  startId: 'production-screen-brightness-test-start',
  passId: 'production-screen-brightness-test-pass',
  failId: 'production-screen-brightness-test-fail',
  judge: 'operator',
  waitsForOperator: true,
  async run(run) {
    await startOnConsole(run, Item.screen_test);
    // Taken once for all rounds, and before the first level is set.
    const setLights = await takeLights(run, [LightType.screen]);
    await brightenScreens(run, setLights, run.show);
    // Asked after a full round, when the operator has seen every level once.
    run.askForVerdict();
    for (;;) await brightenScreens(run, setLights, run.show);
  },
  Live: function ScreenLevels({ state }) {
    const format = useProductionText();
    // Compared with undefined because a level of 0 would also be falsy.
    if (state === undefined) return null;
    return (
      <ul className="light-levels">
        {SCREEN_IDS.map((id) => (
          <li key={id}>
            {format({ id })} <Level percent={state} />
          </li>
        ))}
      </ul>
    );
  },
});

export const Level = ({ percent }: { percent: number }) => (
  <>
    <meter min={0} max={100} value={percent} /> <output>{percent} %</output>
  </>
);

/**
 * One step of the lamp sequence, used both to set the light and to describe it on the page.
 */
export interface LampStep {
  light: LightType;
  nameId: MessageId;
  /**
   * Only the fields named here are passed to the setter, so a plain level step says nothing about
   * colour or the switch.
   */
  change: Partial<LightRecord>;
  forMs: number;
}

const QUICK_LEVEL_MS = 1000;
const WIDE_LEVELS = [0, 20, 40, 60, 80, 100];

/**
 * Makes one step per level in the order given: [50, 100] at 1000 ms becomes two steps that last
 * two seconds together.
 */
const levelsOf = (light: LightType, nameId: MessageId, levels: readonly number[], forMs: number): LampStep[] =>
  levels.map((brightness) => ({ light, nameId, forMs, change: { brightness } }));

/** The lights in the order in which the operator is told to watch them. */
const LAMP_STEPS: readonly LampStep[] = [
  ...levelsOf(LightType.power, 'production-peripheral-lamp-power', [50, 100], QUICK_LEVEL_MS),
  ...[OnOff.off, OnOff.on].map(
    (onOff): LampStep => ({
      light: LightType.logo,
      nameId: 'production-peripheral-lamp-logo',
      forMs: QUICK_LEVEL_MS,
      change: { onOff, brightness: onOff === OnOff.on ? 100 : 0 },
    }),
  ),
  ...levelsOf(LightType.gooseneck, 'production-peripheral-lamp-gooseneck', WIDE_LEVELS, LEVEL_MS),
  ...levelsOf(LightType.atmosphere, 'production-peripheral-lamp-atmosphere', WIDE_LEVELS, LEVEL_MS),
  ...STRIP_COLOURS.map(
    ([, color]): LampStep => ({
      light: LightType.atmosphere,
      nameId: 'production-peripheral-lamp-atmosphere',
      forMs: LEVEL_MS,
      change: { brightness: 100, color },
    }),
  ),
];

/**
 * Serves both to take the lights and to darken them at the start of a round. A light added to
 * LAMP_STEPS has to be added here too, or it is neither taken nor darkened.
 */
export const LAMPS = [LightType.power, LightType.logo, LightType.gooseneck, LightType.atmosphere];

/** Plays the whole sequence of lights once. It begins in the dark, so that each light is seen by itself. */
export async function playLamps(
  run: TestRun<never>,
  setLights: SetLights,
  show: (step: LampStep) => void,
): Promise<void> {
  // Set one after another without a hold, so the first step follows as soon as the last light is
  // dark.
  for (const light of LAMPS) await setLights({ onOff: OnOff.off, brightness: 0 }, light);
  for (const step of LAMP_STEPS) {
    show(step);
    // Nothing is darkened between steps. The power light, for example, is sent nothing more after
    // its 100 until the next round begins.
    await setLights(step.change, step.light);
    await run.wait(step.forMs);
  }
}

export const lampTest = productionTest<LampStep>({
  key: 'peripheral_light',
  titleId: 'production-test-peripheral-light',
  stepIds: [
    'production-peripheral-lamp-step1',
    'production-peripheral-lamp-step1-1',
    'production-peripheral-lamp-step1-2',
    'production-peripheral-lamp-step1-3',
    'production-peripheral-lamp-step1-4',
    'production-peripheral-lamp-step1-5',
    'production-peripheral-lamp-step2',
    'production-peripheral-lamp-step3',
  ],
  startId: 'production-peripheral-lamp-test-start',
  passId: 'production-peripheral-lamp-test-pass',
  failId: 'production-peripheral-lamp-test-fail',
  judge: 'operator',
  waitsForOperator: true,
  async run(run) {
    // Unlike brightnessTest, this run does not start a console test of its own and works through
    // the setter alone.
    const setLights = await takeLights(run, LAMPS);
    await playLamps(run, setLights, run.show);
    run.askForVerdict();
    for (;;) await playLamps(run, setLights, run.show);
  },
  Live: function LampState({ state }) {
    const format = useProductionText();
    if (!state) return null;
    // The page shows what was asked of the light, not a value read back from the console.
    const { nameId, change } = state;
    return (
      <p className="light-levels">
        {format({ id: nameId })} <Level percent={change.brightness ?? 0} />
        {change.color && <Swatch color={change.color} />}
      </p>
    );
  },
});

/**
 * Takes the colour as the light record holds it and converts it for CSS, so callers pass it on
 * unchanged.
 */
export const Swatch = ({ color }: Pick<LightRecord, 'color'>) => (
  <span className="light-colour" style={{ background: toCssColour(color) }} />
);
