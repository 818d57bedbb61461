import { create } from 'zustand';
import { isRecord } from '../../../../common/isRecord';
import { pause } from '../../../../common/pause';
import { toast } from '../../../../kit/toast/toast';
import { openReply } from '../../../api/changes/openReply';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type AnyReply, isSuccess, type ServiceReply, toFailure } from '../../../api/client/serviceReply';
import { TestResultStatus } from '../../../foundation/enums/productionTests';
import { logger } from '../../../foundation/logging/logger';
import { colon } from '../../../foundation/messages/colon';
import type { MessageId } from '../../../foundation/messages/lookup';
import { needCards } from '../device/lostCards';
import {
  joinSession,
  listTests,
  markTestItemTesting,
  setTestResult,
  type TestResultEntry,
  useBenchSession,
} from './benchSession';
import { logFor, logProduction, ProductionMessageType, writeProductionLog } from './productionLog';
import type { Follow, ProductionTest, TestRun } from './productionTest';
import { formatProductionText } from './productionText';
import { countCableUses, countTest } from './testStatistics';

export type TestOutcome = 'passed' | 'failed' | 'stopped';

export interface TestRunState {
  /** The test that runs, or that ran last, and its page. */
  test?: ProductionTest;
  page?: string;
  isRunning: boolean;
  /** Whether the run is being put back: lights, ports and the like. */
  isEnding: boolean;
  /** Whether the operator has seen enough of the test to pass it. */
  isJudged: boolean;
  /** Whether the test waits for the operator to press Next. */
  isNextAsked: boolean;
  /** What the test says that it does or waits for. */
  toldId?: MessageId;
  /** What the test has shown last. */
  live?: unknown;
  outcome?: TestOutcome;
  reason?: string;
}

const IDLE: TestRunState = { isRunning: false, isEnding: false, isJudged: false, isNextAsked: false };

/** The one run of the page: two tests at a time would disturb each other on the same device. */
export const useTestRun = create<TestRunState>(() => IDLE);

/** How long the operator sees what a verdict is about before it counts. A double click is over by then. */
const SEEN_MS = 800;

/** How long the cards of a device may take to come back after a restart. */
const CARDS_LIMIT_MS = 60_000;

/** How long a run that has ended may hold on to its last request before things are put back. */
const LAST_REQUEST_LIMIT_MS = 3000;

class TestFailure extends Error {}
class RunEnded extends Error {}

interface Running {
  test: ProductionTest;
  end: AbortController;
  putBacks: (() => unknown)[];
  /** What the test has come to so far. */
  soFar?: Ending;
  isStopped?: boolean;
  /** Whether the test has said that there is something to judge. */
  isShown?: boolean;
  judge(ending: Ending): void;
  next?(): void;
}

let running: Running | undefined;

/** Rejects as soon as the run has ended. */
function unlessEnded<Value>({ signal }: AbortController, work: (resolve: (value: Value) => void) => () => void) {
  return new Promise<Value>((resolve, reject) => {
    if (signal.aborted) {
      reject(new RunEnded());
      return;
    }
    let stop = () => {};
    const settle = (answer: () => void) => {
      signal.removeEventListener('abort', onEnd);
      // What is followed may answer at once, before it has given the function that ends it.
      queueMicrotask(() => stop());
      answer();
    };
    const onEnd = () => settle(() => reject(new RunEnded()));
    signal.addEventListener('abort', onEnd);
    stop = work((value) => settle(() => resolve(value)));
  });
}

function openRun(sn: string, own: Running): TestRun {
  const { end } = own;
  const fail = (reason: string): never => {
    throw new TestFailure(reason);
  };
  const wait = (ms: number) =>
    unlessEnded<void>(end, (resolve) => {
      const timer = setTimeout(resolve, ms);
      return () => clearTimeout(timer);
    });
  const say = (text: string) => {
    if (!end.signal.aborted) writeProductionLog(text);
  };
  return {
    sn,
    signal: end.signal,
    log: (id, values) => say(formatProductionText({ id }, values)),
    note: say,
    tell(toldId) {
      if (end.signal.aborted) return;
      useTestRun.setState({ toldId });
      say(formatProductionText({ id: toldId }));
    },
    show(live) {
      if (!end.signal.aborted) useTestRun.setState({ live });
    },
    wait,
    async until<Value>(follow: Follow<Value>, isEnough: (value: Value) => boolean, limitMs?: number) {
      const found = await unlessEnded<{ value: Value } | undefined>(end, (resolve) => {
        const timer = limitMs === undefined ? undefined : setTimeout(() => resolve(undefined), limitMs);
        const stop = follow((value) => isEnough(value) && resolve({ value }));
        return () => {
          clearTimeout(timer);
          stop();
        };
      });
      return found ? found.value : fail(formatProductionText({ id: 'production-test-no-answer' }));
    },
    async untilNext() {
      // The press that has led here may have been a double click.
      await wait(SEEN_MS);
      await unlessEnded<void>(end, (resolve) => {
        own.next = resolve;
        useTestRun.setState({ isNextAsked: true });
        return () => {
          own.next = undefined;
        };
      });
      useTestRun.setState({ isNextAsked: false });
    },
    askForVerdict(toldId) {
      if (end.signal.aborted || own.isShown) return;
      own.isShown = true;
      useTestRun.setState({ toldId });
      void letJudge(wait);
    },
    async need<Data>(answer: AnyReply<Data> | Promise<AnyReply<Data>>) {
      const reply = openReply(await answer);
      if (end.signal.aborted) throw new RunEnded();
      return isSuccess(reply) ? reply.data : fail(describeRefusal(reply));
    },
    async change(send) {
      const failure = await repeatChange(send, { isStillMeant: () => !end.signal.aborted });
      if (end.signal.aborted) throw new RunEnded();
      return failure;
    },
    fail,
    settle(isPassed, reason, findFault) {
      own.soFar = { ...toEnding(isPassed), reason, findFault };
    },
    atEnd(putBack) {
      if (!end.signal.aborted) {
        own.putBacks.push(putBack);
        return;
      }
      // The run has ended while this was being set up. What comes next would begin after its own end.
      void putBackOne(putBack);
      throw new RunEnded();
    },
  };
}

/** Lets the operator judge, as soon as they have seen what there is to judge. */
const letJudge = (wait: TestRun['wait']) =>
  wait(SEEN_MS).then(
    () => useTestRun.setState({ isJudged: true }),
    () => {},
  );

/** Forgets what the last run has shown, since it says nothing of the next device. */
export function forgetLastRun(): void {
  if (!running) useTestRun.setState(IDLE, true);
}

/** Runs a test on a device, or with the console's own number on the console. Resolves when all is put back. */
export async function startTest(test: ProductionTest, sn: string, page?: string): Promise<TestOutcome> {
  if (running) {
    toast.warning(formatProductionText({ id: 'production-test-card-testing' }));
    return 'stopped';
  }
  const end = new AbortController();
  let judge = (_ending: Ending) => {};
  const judged = unlessEnded<Ending>(end, (resolve) => {
    judge = resolve;
    return () => {};
  });
  judged.catch(() => {});
  const own: Running = { test, end, putBacks: [], judge };
  running = own;
  useTestRun.setState({ ...IDLE, test, page, isRunning: true }, true);
  logFor({ sn });
  joinSession(sn);
  listTests(page, [test]);
  const sessionId = useBenchSession.getState().id;
  void markTestItemTesting(test.key, page);
  countCableUses(test.cables ?? 0);
  if (test.partId) logProduction(test.partId);
  writeLine(test.startId, test, 'production-btn-start', ProductionMessageType.info);

  const startedAt = performance.now();
  const work = runWhole(test, openRun(sn, own), judged);
  const ending = await Promise.race([work, judged.catch(toStop)]);
  // From here on no verdict, no log line and no timer of the run counts any more.
  end.abort();
  useTestRun.setState({ isEnding: true, isNextAsked: false });
  await Promise.race([work, pause(LAST_REQUEST_LIMIT_MS)]);
  for (const putBack of own.putBacks.splice(0).reverse()) await putBackOne(putBack);
  const fault = await ending.findFault?.();
  const { outcome, reason }: Ending = fault ? { outcome: 'failed', reason: fault } : ending;

  const isPassed = outcome === 'passed';
  if (own.isStopped || outcome === 'stopped') {
    writeLine(test.stopId, test, 'production-operation-end', ProductionMessageType.info);
  }
  // The operator may have signed out while things were put back, and the next one may have scanned.
  const note = (result: Partial<TestResultEntry>) =>
    useBenchSession.getState().id === sessionId && void setTestResult({ testKey: test.key, page, ...result });
  if (outcome === 'stopped') {
    note({});
  } else {
    note({ testStatus: isPassed ? TestResultStatus.passed : TestResultStatus.failed, ...(reason && { reason }) });
    countTest({ isPassed, durationMs: performance.now() - startedAt });
    writeLine(
      isPassed ? test.passId : test.failId,
      test,
      isPassed ? 'production-test-result-pass' : 'production-test-result-fail',
      isPassed ? ProductionMessageType.passed : ProductionMessageType.failed,
      reason,
    );
  }
  running = undefined;
  useTestRun.setState({ ...IDLE, test, page, live: useTestRun.getState().live, outcome, reason }, true);
  return outcome;
}

interface Ending {
  outcome: TestOutcome;
  reason?: string;
  /** Looks once more at what a run has passed that was stopped. */
  findFault?(): Promise<string | undefined>;
}

const toEnding = (isPassed: boolean): Ending => ({ outcome: isPassed ? 'passed' : 'failed' });
const toStop = (): Ending => ({ outcome: 'stopped' });

async function runWhole(test: ProductionTest, run: TestRun, judged: Promise<Ending>): Promise<Ending> {
  try {
    if (run.signal.aborted) return toStop();
    if (!test.restartsDevice) await needCards(run);
    await test.run(run);
    if (test.restartsDevice) await needCards(run, CARDS_LIMIT_MS);
    if (run.signal.aborted) return toStop();
    if (test.judge === 'test') return toEnding(true);
    await letJudge(run.wait);
    return await judged;
  } catch (error) {
    if (error instanceof RunEnded || run.signal.aborted) return toStop();
    if (error instanceof TestFailure) return { outcome: 'failed', reason: error.message };
    logger.error('[production] a test has broken off', test.key, error);
    return { outcome: 'failed', reason: String(error) };
  }
}

async function putBackOne(putBack: () => unknown): Promise<void> {
  try {
    const answer = await putBack();
    const refusal = isRecord(answer) && 'code' in answer ? toFailure(answer as unknown as ServiceReply) : undefined;
    if (refusal) throw new Error(describeRefusal(refusal));
  } catch (error) {
    const reason = error instanceof Error ? error.message : String(error);
    writeProductionLog(formatProductionText({ id: 'production-test-not-put-back' }, { reason }), {
      msgType: ProductionMessageType.failed,
    });
  }
}

function writeLine(
  id: MessageId | undefined,
  { titleId }: ProductionTest,
  fallbackId: MessageId,
  msgType: ProductionMessageType,
  reason?: string,
): void {
  const text = id
    ? formatProductionText({ id })
    : `${formatProductionText({ id: titleId })}${colon()}${formatProductionText({ id: fallbackId })}`;
  writeProductionLog(reason ? `${text} ${reason}` : text, { msgType });
}

/**
 * Whether this verdict can be given now. A test can be passed only after the operator has seen what it is about. Where it
 * waits for the operator, it can be failed before.
 */
export const mayJudge = ({ waitsForOperator }: ProductionTest, isPassed: boolean): boolean =>
  useTestRun.getState().isJudged || (!isPassed && waitsForOperator === true);

/** The operator's verdict. */
export function judgeTest(isPassed: boolean): void {
  if (running && mayJudge(running.test, isPassed)) running.judge(toEnding(isPassed));
}

export const confirmNextStep = () => running?.next?.();

/** Ends the run, with a verdict only where the test has one so far. */
export function stopTest(): void {
  if (!running) return;
  running.isStopped = true;
  if (running.soFar) running.judge(running.soFar);
  else running.end.abort();
}

/** Puts everything back at once when the window closes, as nobody waits for answers any more. */
export function stopTestAtClosing(): void {
  if (!running) return;
  running.end.abort();
  for (const putBack of running.putBacks.splice(0).reverse()) void putBackOne(putBack);
}

/** Resolves when no test runs any more, at the latest after this time. */
export const untilIdle = (limitMs: number) =>
  new Promise<void>((resolve) => {
    const end = () => {
      stop();
      clearTimeout(limit);
      resolve();
    };
    const limit = setTimeout(end, limitMs);
    const stop = useTestRun.subscribe(({ isRunning }) => !isRunning && end());
    if (!useTestRun.getState().isRunning) end();
  });

/**
 * Ends the run when the device under test has gone, or one of its cards. Whatever it was busy with, that is a fault of
 * it.
 */
export function noteLostDevice(lostCards?: string): void {
  // The operator lets the device go by leaving a test, which is then still being put back.
  if (!running || running.end.signal.aborted || running.test.restartsDevice) return;
  const text = lostCards ?? formatProductionText({ id: running.test.lostId ?? 'production-log1' });
  toast.error(text);
  const found = running.soFar?.outcome === 'failed' ? running.soFar.reason : undefined;
  running.judge({ outcome: 'failed', reason: found ? `${text} ${found}` : text });
}

/**
 * Ends the run when the service has gone. Nothing can be reached then, which says nothing of what is under test, but a
 * fault that was found before counts.
 */
export function noteLostService(): void {
  if (!running) return;
  const text = formatProductionText({ id: 'production-log1' });
  toast.error(text);
  writeProductionLog(text, { msgType: ProductionMessageType.failed });
  if (running.soFar?.outcome === 'failed') running.judge(running.soFar);
  else running.end.abort();
}
