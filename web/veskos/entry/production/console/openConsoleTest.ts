import { isSuccess, type ServiceReply } from '../../../api/client/serviceReply';
import { getVideoStationAgingtestResult } from '../../../api/endpoints/productionTests';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import type { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import type { ConsoleReading, ReportedTest } from '../../../foundation/types/consoleTests';
import { followProductionReadings, notifyProductionTest, START_DELAY_MS } from '../requests/productionProtocol';
import type { Follow, TestRun } from '../runner/productionTest';
import { createConsoleLog } from './consoleLog';
import { endTest, noteTest } from './leftOnConsole';

const { start, reset } = ProductionTestCommand;

/** Within this time a console that is at work on a test tells something. */
export const ANSWER_LIMIT_MS = 10_000;

/** The tests that the console has to end with a run. One may be started many times in a run of hours. */
const endings = new WeakMap<AbortSignal, Set<Item>>();

/** Has the console begin a test, and end it with the run. A console that refuses fails the test. */
export async function startOnConsole(run: TestRun<never>, operationType: Item, details: object = {}): Promise<void> {
  const ending = endings.get(run.signal) ?? new Set();
  endings.set(run.signal, ending);
  if (!ending.has(operationType)) run.atEnd(() => endTest(operationType));
  ending.add(operationType);
  noteTest(operationType);
  await needTaken(run, await notifyProductionTest({ action: start, operationType, ...details }));
}

/** Fails the test when the console refuses. Without an answer it may have done it all the same, as it then tells or shows. */
async function needTaken(run: TestRun<never>, reply: ServiceReply | undefined): Promise<void> {
  if (reply && (isSuccess(reply) || !reply.isUnanswered)) await run.need(reply);
}

const ASK_EVERY_MS = 2000;

/**
 * Follows what the console tells of a test that runs. A report may get lost, and some things are told only once, so the
 * console is asked from time to time as well.
 */
export const followConsoleTest =
  <Test extends ReportedTest>(operationType: Test): Follow<ConsoleReading<Test>> =>
  (onReading) => {
    let reportCount = 0;
    let isAsking = false;
    let isOver = false;
    const stopReports = followProductionReadings<ConsoleReading<Test>>(operationType, (reading) => {
      reportCount++;
      onReading(reading);
    });
    async function ask(): Promise<void> {
      const before = reportCount;
      const reply = await getVideoStationAgingtestResult({ operationType });
      // A report that has come meanwhile is newer than this answer.
      if (isOver || reportCount !== before || !isSuccess(reply)) return;
      const reading = reply.data as ConsoleReading<Test>;
      if (reading.operationType === operationType) onReading(reading);
    }
    const timer = setInterval(() => {
      if (isAsking) return;
      isAsking = true;
      void ask().finally(() => {
        isAsking = false;
      });
    }, ASK_EVERY_MS);
    return () => {
      isOver = true;
      clearInterval(timer);
      stopReports();
    };
  };

/**
 * Starts a test and gives its readings, beginning with the newest. The console may report before its answer to the
 * start has arrived, and still may report of the test before while this one waits to be started.
 */
export async function openConsoleTest<Test extends ReportedTest>(
  run: TestRun<never>,
  operationType: Test,
  details?: object,
): Promise<Follow<ConsoleReading<Test>>> {
  const startsAt = performance.now() + START_DELAY_MS;
  let newest: ConsoleReading<Test> | undefined;
  const log = createConsoleLog();
  const listeners = new Set<(reading: ConsoleReading<Test>) => void>();
  const take = (reading: ConsoleReading<Test>) => {
    if (performance.now() < startsAt) return;
    newest = reading;
    log(reading);
    for (const listener of [...listeners]) listener(reading);
  };
  const follow: Follow<ConsoleReading<Test>> = (onReading) => {
    listeners.add(onReading);
    if (newest) onReading(newest);
    return () => listeners.delete(onReading);
  };
  const stopEarly = followProductionReadings(operationType, take);
  await startOnConsole(run, operationType, details).finally(stopEarly);
  run.atEnd(followConsoleTest(operationType)(take));
  await run.until(follow, () => true, ANSWER_LIMIT_MS);
  return follow;
}

/** Has the console clear what a part of the run has left. The run itself goes on. */
export async function clearOnConsole(run: TestRun<never>, operationType: Item): Promise<void> {
  await needTaken(run, await notifyProductionTest({ action: reset, operationType }));
}
