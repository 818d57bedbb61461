import { runFactoryTest } from '../../../api/endpoints/productionTests';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import { MachineTestState } from '../../../foundation/enums/diagnostics';
import type { TestRun } from '../runner/productionTest';
import { readUntil } from './followDevice';

const { start, stop } = ProductionTestCommand;

const isDone = ({ state }: Record<string, unknown>) => state !== MachineTestState.testing;

/**
 * Has the device run one of the tests that it knows itself, and gives what it has found. It is told when the test ends.
 * While it is still busy, it is asked again without an action.
 */
export async function runDeviceTest(
  run: Pick<TestRun, 'sn' | 'need' | 'atEnd' | 'wait'>,
  testKey: string,
  limitMs = 60_000,
): Promise<Record<string, unknown>> {
  const { sn, need, atEnd } = run;
  atEnd(() => runFactoryTest({ testKey, action: stop }, { sn }));
  const first = await need(runFactoryTest({ testKey, action: start }, { sn }));
  return isDone(first) ? first : readUntil(run, () => need(runFactoryTest({ testKey }, { sn })), isDone, limitMs);
}

/** No answer, or one that says nothing, is no pass. */
export const hasPassed = ({ state }: Record<string, unknown>) => state === MachineTestState.pass;
