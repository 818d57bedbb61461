import { ProductionTestCommand } from '../../../web/veskos/foundation/enums/consoleSettings';
import { MachineTestState } from '../../../web/veskos/foundation/enums/diagnostics';
import { isPresent } from '../nodes/lookups';
import type { DeviceState } from '../state';
import { BOARD_TESTS } from './boardTests';

interface Command {
  action?: unknown;
}

/** How many steps somebody must take at the front LCD. */
const LCD_STEP_COUNT = 4;

/** Judges a test for which a device has no fault of its own: it passes while all cards work. */
export const judgeCards = (device: DeviceState) => ({
  state: device.subcardList.every(isPresent) ? MachineTestState.pass : MachineTestState.fail,
});

const LINKED = 1;

/** What the device does for one `testKey` of the factory's requests. */
const TESTS: Partial<Record<string, (device: DeviceState, action: unknown) => object>> = {
  ...BOARD_TESTS,
  link({ baseInfo: { linkIOStatus = [] } }) {
    const isWhole = linkIOStatus.length > 0 && linkIOStatus.every((status) => status === LINKED);
    return { state: isWhole ? MachineTestState.pass : MachineTestState.fail };
  },
};

export function runFactoryTest(
  device: DeviceState,
  { testKey, action }: Command & { testKey?: unknown },
): Record<string, unknown> {
  const run = Object.hasOwn(TESTS, String(testKey)) ? TESTS[String(testKey)] : undefined;
  return { ...(run?.(device, action) ?? judgeCards(device)) };
}

/** Runs the test at the front LCD. A start begins a round, and no action asks how far it has come. */
export function runLcdTest({ bench }: DeviceState, { action }: Command) {
  if (action === ProductionTestCommand.start) bench.lcdSteps = Array.from({ length: LCD_STEP_COUNT }, () => ({}));
  else if (action !== undefined) bench.lcdSteps = [];
  return { steps: bench.lcdSteps.map(toStepState) };
}

function toStepState({ isGood }: DeviceState['bench']['lcdSteps'][number]): MachineTestState {
  if (isGood === undefined) return MachineTestState.testing;
  return isGood ? MachineTestState.pass : MachineTestState.fail;
}
