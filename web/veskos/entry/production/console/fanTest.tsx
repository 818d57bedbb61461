/*
 * Takes the fans of the console and of its computer through three gears, judges their readings and
 * shows them in a live table. The run first has the shell watch the computer's fan, then starts
 * each gear on the console, lets the speeds settle and takes one final reading per fan. Each step
 * hands a new FanState to the runner, from which FanTable draws its rows and marks. An abnormal
 * fan fails the test only after the last gear, and otherwise the verdict is the operator's.
 */
import { isRecord } from '../../../../common/isRecord';
import { StateMark, type Tone } from '../../../../kit/controls/smallControls';
import { ConsoleFan } from '../../../foundation/enums/consoleTests';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import { colon } from '../../../foundation/messages/colon';
import type { FormatMessage, MessageId } from '../../../foundation/messages/lookup';
import type { FanReading } from '../../../foundation/types/consoleTests';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { type FanSpeed, isFanNormal } from './judgeFan';
import { followConsoleTest, startOnConsole } from './openConsoleTest';
import './console.css';

/**
 * The gear number is what the console is sent and reports back. Columns go by position instead, so
 * the readings of gear 5 are in gears[2].
 */
const GEARS = [
  [1, 'production-fans-gear1'],
  [3, 'production-fans-gear2'],
  [5, 'production-fans-gear3'],
] as const;

/** How long a fan needs to come to the speed of its gear. */
const GEAR_MS = 20_000;
/**
 * Counts from the end of the settling time, so a silent console holds a gear up for about 30
 * seconds.
 */
const READING_LIMIT_MS = 10_000;

/** The readings of each fan, by gear. The computer's fan is the last one. */
type Readings = readonly (readonly GearReading[])[];

interface FanState {
  /**
   * Holds finished gears only, so its length tells how far the test is. The inner index is the
   * fan's row, which must be the same in every gear.
   */
  gears: Readings;
  /** How the fans turn now. */
  now: readonly GearReading[];
}

interface GearReading extends FanSpeed {
  name: FanName;
}

/**
 * Kept as data rather than text, because the table and the failure message format it with
 * different functions.
 */
type FanName = Pick<FanReading, 'index'> & { kind: ConsoleFan | 'x86' };

/** Reads the fan of the console's computer, which the shell knows. */
async function readComputerFan(run: TestRun<never>): Promise<GearReading> {
  // A missing bridge and a rejected call both give undefined, which ends below as no answer.
  const info = await window.desktopBridge?.handleGetConsoleMonitorInfo().catch(() => undefined);
  const [fan] = Array.isArray(info?.fans) ? info.fans : [];
  const { speedRpm, temperature } = isRecord(fan) ? fan : {};
  // A speed of 0 is an answer too and passes here. Whether the fan may stand still is for
  // isFanNormal to decide.
  if (typeof speedRpm !== 'number' || typeof temperature !== 'number')
    return run.fail(`${formatProductionText({ id: 'production-fans-x86Fan' })}${colon()}${noAnswer()}`);
  // Without a standard speed the fan is judged by temperature: 0 r/min is normal at 38 °C but
  // abnormal at 55 °C.
  return { name: { kind: 'x86', index: 1 }, speed: speedRpm, temperature };
}

const noAnswer = () => formatProductionText({ id: 'production-test-no-answer' });

const toGearReading = ({ kind, index, ...fan }: FanReading): GearReading => ({ name: { kind, index }, ...fan });

/**
 * Shows passing values while the fans change speed, then returns the settled ones, with the
 * computer's fan last.
 */
async function readGear(
  run: TestRun<never>,
  wanted: number,
  showNow: (fans: readonly GearReading[]) => void,
): Promise<GearReading[]> {
  const follow = followConsoleTest(Item.fans_test);
  // Read once for the live rows, which repeat this value until the gear is finished.
  const computerFan = await readComputerFan(run);
  const stopShowing = follow(({ gear, fans }) => {
    // Reports that still belong to another gear are left out.
    if (gear === wanted) showNow([...fans.map(toGearReading), computerFan]);
  });
  // The live display also stops when the wait is rejected.
  await run.wait(GEAR_MS).finally(stopShowing);
  // Only values that are reported from now on were read at this speed.
  const { fans } = await run.until(follow, ({ gear }) => gear === wanted, READING_LIMIT_MS);
  if (fans.length === 0) run.fail(noAnswer());
  // Read anew, since the first reading was taken before the wait.
  return [...fans.map(toGearReading), await readComputerFan(run)];
}

/** Has the shell read the computer's fan until the run ends. */
export async function watchComputerFan(run: TestRun<never>): Promise<void> {
  // Registered before the start, so the monitor is closed even if starting it fails.
  run.atEnd(() => window.desktopBridge?.handleCloseConsoleMonitor());
  await window.desktopBridge?.handleStartConsoleMonitor().catch(() => false);
}

/** Has the fans turn in each gear, and fails the test with the names of those that were abnormal in one. */
export async function checkFans(run: TestRun<never>, show: (state: FanState) => void): Promise<void> {
  // A set, so that a fan which is abnormal in several gears is named once.
  const abnormal = new Set<string>();
  let gears: Readings = [];
  show({ gears, now: [] });
  for (const [gear] of GEARS) {
    await startOnConsole(run, Item.fans_test, { gear });
    const fans = await readGear(run, gear, (now) => show({ gears, now }));
    gears = [...gears, fans];
    show({ gears, now: fans });
    for (const [at, fan] of fans.entries()) {
      if (isFanNormal(fan)) continue;
      abnormal.add(nameFan(fan.name, formatProductionText));
      // The log counts fans from 1, while stepIndex is the gear number 1, 3 or 5 and not its
      // position.
      run.log('production-test-log-fanSpeedAbnormal', { index: at + 1, stepIndex: gear });
    }
  }
  // Waits for all gears, so that the message names every abnormal fan.
  if (abnormal.size > 0) run.fail([...abnormal].join(', '));
}

function nameFan({ kind, index }: FanName, format: FormatMessage): string {
  if (kind === ConsoleFan.mcu) return format({ id: 'production-fans-mcuFan' }, { count: index });
  return format({ id: kind === ConsoleFan.fpga ? 'production-fans-fpgaFan' : 'production-fans-x86Fan' });
}

export const fanTest = productionTest<FanState>({
  key: 'fans_test',
  titleId: 'production-fan-name',
  stepIds: [
    'production-fans-desc-step1',
    'production-fans-desc-step2',
    'production-fans-desc-step3',
    'production-fans-test-tip',
  ],
  judge: 'operator',
  async run(run) {
    await watchComputerFan(run);
    await checkFans(run, run.show);
  },
  Live: FanTable,
});

/** The fans with their readings. Before the first reading, it is not known which there are. */
function FanTable({ state }: { state: FanState | undefined }) {
  const format = useProductionText();
  if (!state) return null;
  const { gears, now } = state;
  // One fan's readings across the finished gears. A gear without this fan adds nothing, so the fan
  // cannot reach the full count.
  const listSpeeds = (at: number) => gears.flatMap((gear) => gear[at] ?? []);
  return (
    <table className="fan-table">
      <thead>
        <tr>
          <th>{format({ id: 'production-fan-list-name' })}</th>
          <th>{format({ id: 'production-fan-list-speed' }, { speed: '(r/min)' })}</th>
          {GEARS.map(([gear, id]) => (
            <th key={gear}>{format({ id })}</th>
          ))}
          <th />
        </tr>
      </thead>
      <tbody>
        {now.map(({ name, speed }, at) => (
          <tr key={nameFan(name, format)}>
            <td>{nameFan(name, format)}</td>
            <td>{speed}</td>
            {GEARS.map(([gear], step) => (
              <td key={gear} data-normal={gears[step]?.[at] && isFanNormal(gears[step][at])}>
                {formatReading(gears[step]?.[at])}
              </td>
            ))}
            <td>
              <FanMark readings={listSpeeds(at)} />
            </td>
          </tr>
        ))}
        <tr>
          <td colSpan={2 + GEARS.length}>{format({ id: 'production-fans-whole-check' })}</td>
          <td>
            <FanMark readings={gears.flat()} gearCount={gears.length} />
          </td>
        </tr>
      </tbody>
    </table>
  );
}

const formatReading = (fan: GearReading | undefined) => (fan ? `${fan.speed} / ${fan.temperature} °C` : '–');

/** The mark for one fan, which has a reading for each gear, or for all fans together. */
function FanMark({ readings, gearCount = readings.length }: { readings: readonly FanSpeed[]; gearCount?: number }) {
  const format = useProductionText();
  const isRunning = useTestRun((run) => run.isRunning);
  const [tone, id] = describeFan(readings, gearCount, isRunning);
  return <StateMark tone={tone}>{format({ id })}</StateMark>;
}

/**
 * An abnormal reading wins at once, even while later gears are outstanding. An empty list counts
 * as normal, so before the first gear the mark says checking or waiting. The row for all fans
 * passes its gear count separately: four fans after two gears give 8 readings, but the count
 * compared with 3 is 2.
 */
function describeFan(readings: readonly FanSpeed[], gearCount: number, isRunning: boolean): readonly [Tone, MessageId] {
  if (!readings.every(isFanNormal)) return ['error', 'production-yeijing-test-abnormal'];
  if (gearCount === GEARS.length) return ['good', 'production-fans-self-success'];
  return isRunning ? ['active', 'production-fans-self-checking'] : ['quiet', 'production-fans-wait-check'];
}
