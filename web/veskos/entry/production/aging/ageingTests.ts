/*
 * Defines the ageing tests on offer: the set-up, a single round, an endless loop, and an automatic
 * test in which the device's own ageing is watched as well. They share one set of texts and the
 * live view, and the three that show rounds end up in runAgeingRounds. The automatic test first
 * goes through the boards and the connectors, and only a run without a fault there reaches the
 * rounds.
 */
import { isSuccess } from '../../../api/client/serviceReply';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import { MachineTestState } from '../../../foundation/enums/diagnostics';
import { checkConnectors } from '../device/deviceStateChecks';
import { commandBoard, readBoard } from '../requests/boardReadings';
import { findFault } from '../runner/findFault';
import { logProduction } from '../runner/productionLog';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { AgeingView } from './AgeingView';
import { type AgeingRound, runAgeingRounds } from './ageingRounds';
import { AGEING_SET_UP } from './setUpAgeing';

/**
 * Spread first into each test, so that whatever a test lists after it wins. The automatic test
 * replaces the steps and several texts this way, but keeps the stop and lost texts, the judging
 * and the live view.
 */
const AGEING_RUN = {
  stepIds: ['production-aging-run-step1', 'production-aging-run-step2'],
  startId: 'production-aging-test-start',
  passId: 'production-burn-in-complete-click-start',
  failId: 'production-log62',
  stopId: 'production-log62',
  lostId: 'production-log33',
  runningId: 'production-burn-in-testing-wait',
  judge: 'test',
  confirmsStop: true,
  wayOf: 'ageing',
  Live: AgeingView,
} as const;

/** Ageing a device: its set-up first, then one round or as many as the operator wants. */
export const AGEING_TESTS = [
  AGEING_SET_UP,
  productionTest<AgeingRound>({
    ...AGEING_RUN,
    key: 'agingOnce',
    titleId: 'production-burn-in-single-test',
    // With a limit of 1 the loop ends after its first pass, and faults gathered on the way fail
    // the run only then.
    run: (run) => runAgeingRounds(run, 1),
  }),
  productionTest<AgeingRound>({
    ...AGEING_RUN,
    key: 'agingLoop',
    titleId: 'production-burn-in-cycle-test',
    // Without a count the rounds default to infinity, so the result is settled anew after each
    // round instead of at an end that never comes.
    run: (run) => runAgeingRounds(run),
  }),
] as const;

/**
 * The device ages itself, while its connectors are checked once and its sources and presets shown until it is stopped.
 */
async function runAlone(run: TestRun<AgeingRound>): Promise<void> {
  const { sn, log, fail, atEnd } = run;
  log('production-agingAutoTest-starting');
  // Registered before the first board is read, so that the stop command is also sent when one of
  // the checks below ends the run.
  atEnd(async () => {
    logProduction('production-agingAutoTest-stopStart');
    const reply = await commandBoard(sn, 'aging', ProductionTestCommand.stop);
    logProduction(isSuccess(reply) ? 'production-agingAutoTest-stopDone' : 'production-agingAutoTest-stopFailed');
    return reply;
  });
  const refusal = await findFault(run, async (part) => {
    // Only the fail state counts as a fault here. Any other state lets the check go on.
    const { state } = await readBoard(part, 'aging', 'state');
    if (state === MachineTestState.fail) part.fail(formatProductionText({ id: 'production-test-result-fail' }));
  });
  if (refusal) fail(`${formatProductionText({ id: 'production-agingAutoTest-startFailed' })} ${refusal}`);

  log('production-agingAutoTest-interfaceCheckStart');
  // Runs once, before the first round. A fault ends the run here, so no source or preset is shown
  // on a device whose connectors have failed.
  const fault = await findFault(run, checkConnectors);
  if (fault) fail(`${formatProductionText({ id: 'production-agingAutoTest-checkFailed' })} ${fault}`);
  log('production-agingAutoTest-interfaceCheckDone');
  await runAgeingRounds(run);
}

export const AGEING_AUTO_TEST = productionTest<AgeingRound>({
  ...AGEING_RUN,
  key: 'agingAutoTest',
  titleId: 'nav-console-agingAutoTest',
  stepIds: ['production-aging-auto-testDesc', ...AGEING_RUN.stepIds],
  startId: 'production-agingAutoTest-start',
  passId: 'production-aging-auto-success',
  failId: 'production-aging-auto-failed',
  runningId: 'production-aging-auto-testing',
  run: runAlone,
});
