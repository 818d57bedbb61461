import * as v from 'valibot';
import { rgb } from '../../../web/veskos/api/contract/fields';
import { ProductionTestCommand } from '../../../web/veskos/foundation/enums/consoleSettings';
import { ProductionTestItem as Item } from '../../../web/veskos/foundation/enums/productionTests';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { ReportedTest } from '../../../web/veskos/foundation/types/consoleTests';
import type { Step } from '../transact';
import { isReportedTest, readConsoleTest } from './consoleReadings';

/** How often a running test tells its reading. It also does so at once when something happens on the bench. */
const REPORT_EVERY_MS = 500;

interface Notice {
  action: ProductionTestCommand;
  operationType?: unknown;
  gear?: unknown;
  color?: unknown;
}

/** Starts or ends a test of the console. Tests without a reading are only shown there. */
export function commandConsoleTest(step: Step, { action, operationType, gear, color }: Notice): void {
  const { consoleBench } = step.state;
  if (operationType === Item.screen_bad_spot) {
    consoleBench.screenColour = action === ProductionTestCommand.start ? v.parse(v.optional(rgb), color) : undefined;
  }
  if (!isReportedTest(operationType)) return;
  const test = Number(operationType) as ReportedTest;
  delete consoleBench.tests[test];
  if (action !== ProductionTestCommand.start) return;
  const run = ++consoleBench.runCount;
  consoleBench.tests[test] = { sinceMs: step.machine.now(), run, ...(typeof gear === 'number' && { gear }) };
  if (test === Item.keyboard) consoleBench.keys = [];
  if (test === Item.interface_test) consoleBench.swipeCount = 0;
  followTest(step, test, run);
}

/** Reports a running test again and again. This only reads, so it does not have the state saved all the time. */
function followTest(step: Step, test: ReportedTest, run: number): void {
  if (step.state.consoleBench.tests[test]?.run !== run) return;
  reportTest(step, test);
  step.later(REPORT_EVERY_MS, (then) => followTest(then, test, run));
}

/** Reports all running tests, because something has happened on the bench. */
export function reportConsoleTests(step: Step): void {
  for (const test of Object.keys(step.state.consoleBench.tests)) reportTest(step, Number(test) as ReportedTest);
}

function reportTest(step: Step, test: ReportedTest): void {
  step.report(null, DeviceReportTag.productionProtocolTag, readConsoleTest(step, test));
}
