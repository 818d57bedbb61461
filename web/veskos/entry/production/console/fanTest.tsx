import { isRecord } from '../../../../common/isRecord';
import { StateMark, type Tone } from '../../../../kit/controls/smallControls';
import { ConsoleFan } from '../../../foundation/enums/consoleTests';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { FormatMessage, MessageId } from '../../../foundation/messages/lookup';
import type { ConsoleReading, FanReading } from '../../../foundation/types/consoleTests';
import { followProductionReadings } from '../requests/productionProtocol';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { type FanSpeed, isFanNormal } from './judgeFan';
import { startOnConsole } from './openConsoleTest';
import './console.css';

const GEARS = [
  [1, 'production-fans-gear1'],
  [3, 'production-fans-gear2'],
  [5, 'production-fans-gear3'],
] as const;

/** A fan needs this long to come to the speed of its gear. */
const GEAR_MS = 20_000;
const READING_LIMIT_MS = 10_000;

/** By gear, what was read of each fan. The computer's fan is the last one. */
type Readings = readonly (readonly GearReading[])[];

interface GearReading extends FanSpeed {
  name: FanName;
}

type FanName = Pick<FanReading, 'index'> & { kind: ConsoleFan | 'x86' };

/** Reads the fan of the console's computer, which the shell knows. */
async function readComputerFan(run: TestRun<never>): Promise<GearReading> {
  const info = await window.desktopBridge?.handleGetConsoleMonitorInfo().catch(() => undefined);
  const [fan] = Array.isArray(info?.fans) ? info.fans : [];
  const { speedRpm, temperature } = isRecord(fan) ? fan : {};
  if (typeof speedRpm !== 'number' || typeof temperature !== 'number')
    return run.fail(`${formatProductionText({ id: 'production-fans-x86Fan' })}: ${noAnswer()}`);
  return { name: { kind: 'x86', index: 1 }, speed: speedRpm, temperature };
}

const noAnswer = () => formatProductionText({ id: 'production-test-no-answer' });

async function readGear(run: TestRun<never>, wanted: number): Promise<GearReading[]> {
  await run.wait(GEAR_MS);
  // Only what is told from now on was read at this speed.
  const { fans } = await run.until<ConsoleReading<Item.fans_test>>(
    (onReading) => followProductionReadings(Item.fans_test, onReading),
    ({ gear }) => gear === wanted,
    READING_LIMIT_MS,
  );
  if (fans.length === 0) run.fail(noAnswer());
  return [...fans.map(({ kind, index, ...fan }) => ({ name: { kind, index }, ...fan })), await readComputerFan(run)];
}

/** Has the shell read the computer's fan until the run ends. */
export async function watchComputerFan(run: TestRun<never>): Promise<void> {
  run.atEnd(() => window.desktopBridge?.handleCloseConsoleMonitor());
  await window.desktopBridge?.handleStartConsoleMonitor().catch(() => false);
}

/** Has the fans turn in each gear, and fails the test with the names of those that were abnormal in one. */
export async function checkFans(run: TestRun<never>, show: (readings: Readings) => void): Promise<void> {
  const abnormal = new Set<string>();
  const readings: GearReading[][] = [];
  show(readings);
  for (const [gear] of GEARS) {
    await startOnConsole(run, Item.fans_test, { gear });
    const fans = await readGear(run, gear);
    readings.push(fans);
    show([...readings]);
    for (const [at, fan] of fans.entries()) {
      if (isFanNormal(fan)) continue;
      abnormal.add(nameFan(fan.name, formatProductionText));
      run.log('production-test-log-fanSpeedAbnormal', { index: at + 1, stepIndex: gear });
    }
  }
  if (abnormal.size > 0) run.fail([...abnormal].join(', '));
}

function nameFan({ kind, index }: FanName, format: FormatMessage): string {
  if (kind === ConsoleFan.mcu) return format({ id: 'production-fans-mcuFan' }, { count: index });
  return format({ id: kind === ConsoleFan.fpga ? 'production-fans-fpgaFan' : 'production-fans-x86Fan' });
}

export const fanTest = productionTest<Readings>({
  key: 'fans_test',
  titleId: 'production-fan-name',
  stepIds: [
    'production-fans-desc-step1',
    'production-fans-desc-step2',
    'production-fans-desc-step3',
    'production-fans-test-tip',
  ],
  judge: 'operatorAtEnd',
  async run(run) {
    await watchComputerFan(run);
    await checkFans(run, run.show);
  },
  Live: FanTable,
});

/** Before the first reading, it is not known which fans there are. */
function FanTable({ state }: { state: Readings | undefined }) {
  const format = useProductionText();
  if (!state) return null;
  const fans = state.at(-1) ?? [];
  const listSpeeds = (at: number) => state.flatMap((gear) => gear[at] ?? []);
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
        {fans.map(({ name, speed }, at) => (
          <tr key={nameFan(name, format)}>
            <td>{nameFan(name, format)}</td>
            <td>{speed}</td>
            {GEARS.map(([gear], step) => (
              <td key={gear} data-normal={state[step]?.[at] && isFanNormal(state[step][at])}>
                {formatReading(state[step]?.[at])}
              </td>
            ))}
            <td>
              <FanState readings={listSpeeds(at)} />
            </td>
          </tr>
        ))}
        <tr>
          <td colSpan={2 + GEARS.length}>{format({ id: 'production-fans-whole-check' })}</td>
          <td>
            <FanState readings={state.flat()} gearCount={state.length} />
          </td>
        </tr>
      </tbody>
    </table>
  );
}

const formatReading = (fan: GearReading | undefined) => (fan ? `${fan.speed} / ${fan.temperature} °C` : '–');

/** Of one fan, which has a reading for each gear, or of all together. */
function FanState({ readings, gearCount = readings.length }: { readings: readonly FanSpeed[]; gearCount?: number }) {
  const format = useProductionText();
  const [tone, id] = describeFan(readings, gearCount);
  return <StateMark tone={tone}>{format({ id })}</StateMark>;
}

function describeFan(readings: readonly FanSpeed[], gearCount: number): readonly [Tone, MessageId] {
  if (!readings.every(isFanNormal)) return ['error', 'production-yeijing-test-abnormal'];
  if (gearCount === GEARS.length) return ['good', 'production-fans-self-success'];
  return gearCount === 0 ? ['quiet', 'production-fans-wait-check'] : ['active', 'production-fans-self-checking'];
}
