import { create } from 'zustand';
import { isRecord } from '../../../../common/isRecord';
import { toast } from '../../../../kit/toast/toast';
import { TestResultStatus } from '../../../foundation/enums/productionTests';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage } from '../../../foundation/messages/lookup';
import { DBManager } from '../../../foundation/storage/dbManager';
import type { SourceDrop } from '../aging/sourceDrops';
import type { InterfaceListName } from '../device/interfaceTools';
import { type FactoryLogin, operatorAtom } from '../shell/operator';
import { ProductionMessageType, writeProductionLog } from './productionLog';
import { formatProductionText } from './productionText';

/** What came of one test. Without a status the test has not run, or was stopped. */
export interface TestResultEntry {
  testKey: string;
  /** The page of the test, since some pages have tests in common. */
  page?: string;
  testStatus?: TestResultStatus;
  linkStatus?: number | boolean;
  /** Why it was not passed. */
  reason?: string;
  /** What several tests are ways of. One of them is enough then. */
  wayOf?: string;
}

/**
 * All that is known of one device at the bench, or of one console: who tests it, and what came of that. It begins with
 * the scan and ends with the hand-in or the next scan, so that no result is ever taken for that of another device, of
 * another day or of another operator.
 */
export interface BenchSession {
  /** Grows with each scan. The views begin anew with it. */
  id: number;
  sn: string;
  operator: FactoryLogin | undefined;
  results: readonly TestResultEntry[];
  handIn?: 'failed' | 'done';
  /**
   * The slots in which the device has had a card since it came to the bench. One that drops out is a fault, whichever test
   * finds it, and a further scan does not mend it.
   */
  slots: readonly number[];
  /** What the interface tests have got to. */
  connectors: Readonly<Record<InterfaceListName, readonly number[]>>;
  /** The connectors that have lost their signal in the ageing run that was started last. */
  drops: readonly SourceDrop[];
  /** Whether the device runs the factory's program in place of its own, with which it must not leave. */
  hasTestProgram: boolean;
  /** Whether nothing can be added any more. The next test then begins with no results. */
  isOver: boolean;
}

const NO_SESSION: BenchSession = {
  id: 0,
  sn: '',
  operator: undefined,
  results: [],
  connectors: { inputIds: [], overInputIds: [], outputIds: [], overOutputIds: [] },
  drops: [],
  slots: [],
  hasTestProgram: false,
  isOver: false,
};

/** The one session of the bench. */
export const useBenchSession = create<BenchSession>(() => NO_SESSION);

const read = useBenchSession.getState;
const DATABASE_KEY = 'production-results:';

/** Keeps the session on this computer. When that fails the operator hears of it, because a restart would lose it. */
async function keep({ sn, operator, results, handIn }: BenchSession): Promise<void> {
  try {
    await DBManager.getInstance().changeItem(DATABASE_KEY + sn, () => ({ testResults: results, operator, handIn }));
  } catch (error) {
    logger.error('[production] the results cannot be kept', error);
    toast.error(formatMessage({ id: 'production-results-not-kept' }));
  }
}

/** Shows the results at once and then keeps them. */
async function saveResults(results: readonly TestResultEntry[]): Promise<void> {
  useBenchSession.setState({ results });
  await keep(read());
}

const isSameOperator = (stored: unknown, operator: FactoryLogin | undefined) =>
  JSON.stringify(stored) === JSON.stringify(operator);

/** Replaces the session by that of this device, and says what the one before leaves behind. */
function turnTo(sn: string, next: Partial<BenchSession>): void {
  const { sn: oldSn, hasTestProgram, slots } = read();
  const isSameDevice = oldSn === sn;
  if (hasTestProgram && !isSameDevice) {
    const text = formatProductionText({ id: 'production-left-with-test-program' }, { sn: oldSn });
    writeProductionLog(text, { msgType: ProductionMessageType.failed });
    toast.alarm(text);
  }
  useBenchSession.setState({ ...NO_SESSION, sn, ...(isSameDevice && { hasTestProgram, slots }), ...next }, true);
}

/**
 * Begins the session of a device or console that was scanned. Results that could not be handed in are shown to their
 * operator again, who can then try once more.
 */
export async function beginSession(sn: string): Promise<void> {
  const operator = operatorAtom.get();
  const id = read().id + 1;
  turnTo(sn, { id, operator });
  const stored = await DBManager.getInstance().getItem(DATABASE_KEY + sn);
  const isWaiting = isRecord(stored) && stored.handIn === 'failed' && isSameOperator(stored.operator, operator);
  if (!isWaiting || !Array.isArray(stored.testResults)) return;
  // A test may have begun meanwhile.
  if (read().id !== id || read().results.some(({ testStatus }) => testStatus)) return;
  useBenchSession.setState({ results: stored.testResults, handIn: 'failed', isOver: true });
}

export const endSession = () => turnTo('', { id: read().id + 1 });

export function noteTestProgram(sn: string, hasTestProgram: boolean): void {
  if (read().sn === sn) useBenchSession.setState({ hasTestProgram });
}

const isOf = (page: string | undefined, testKey: string) => (entry: TestResultEntry) =>
  entry.testKey === testKey && entry.page === page;

const toUntested = ({ testKey, page, wayOf }: TestResultEntry): TestResultEntry => ({ testKey, page, wayOf });

/** Gives each test of a page an entry, so that those that have not run can be told from those that do not exist. */
export function listTests(page: string | undefined, tests: readonly { key: string; wayOf?: string }[]): void {
  const { results } = read();
  const missing = tests.filter(({ key }) => !results.some(isOf(page, key)));
  if (missing.length === 0) return;
  const entries = missing.map(({ key, wayOf }) => ({ testKey: key, page, wayOf }));
  useBenchSession.setState({ results: [...results, ...entries] });
}

/** Has a test of this device belong to the session. Where that is over, or of another device, a new one begins. */
export function joinSession(sn: string): void {
  const { id, sn: oldSn, isOver, results } = read();
  if (oldSn === sn && !isOver) return;
  turnTo(sn, { id, operator: operatorAtom.get(), results: results.map(toUntested) });
}

/** Forgets what came of a page's tests, which are all run anew. */
export const forgetResults = (page: string | undefined) =>
  saveResults(read().results.map((entry) => (entry.page === page ? toUntested(entry) : entry)));

const change = (page: string | undefined, testKey: string, changeEntry: (entry: TestResultEntry) => TestResultEntry) =>
  saveResults(read().results.map((entry) => (isOf(page, testKey)(entry) ? changeEntry(entry) : entry)));

export const markTestItemTesting = (testKey: string, page?: string) =>
  change(page, testKey, (entry) => ({ ...toUntested(entry), testStatus: TestResultStatus.testing }));

/** Replaces what an earlier run of the test has left, whole. */
export const setTestResult = ({ testKey, page, ...result }: TestResultEntry) =>
  change(page, testKey, (entry) => ({ ...toUntested(entry), ...result }));

/**
 * Whether an entry counts as passed. A connection that is there does not make up for a test that has failed or is still
 * running.
 */
export const isTestItemPassed = ({ testStatus, linkStatus }: TestResultEntry) =>
  testStatus === TestResultStatus.passed ||
  (testStatus !== TestResultStatus.failed &&
    testStatus !== TestResultStatus.testing &&
    (linkStatus === 1 || linkStatus === true));

export const hasVerdict = ({ testStatus }: TestResultEntry) =>
  testStatus === TestResultStatus.passed || testStatus === TestResultStatus.failed;

/** The tests that are still missing on the pages where the device was tested. */
export function listUntested(results: readonly TestResultEntry[]): TestResultEntry[] {
  const tested = results.filter(hasVerdict);
  return results.filter(
    (entry) =>
      !hasVerdict(entry) &&
      tested.some(({ page }) => page === entry.page) &&
      !tested.some(({ page, wayOf }) => page === entry.page && wayOf !== undefined && wayOf === entry.wayOf),
  );
}

/** Gives the session that is handed in. A test that begins from now on belongs to the next one. */
export async function beginHandIn(): Promise<BenchSession> {
  const handed = read();
  useBenchSession.setState({ isOver: true });
  // The page may be closed before the answer comes.
  await keep({ ...handed, handIn: 'failed' });
  return handed;
}

/** Notes what became of a hand-in. Another device may be under test by then, or this one may be tested anew. */
export async function noteHandIn(handed: BenchSession, handIn: 'failed' | 'done'): Promise<void> {
  const now = read();
  if (now.sn === handed.sn && now.isOver) {
    useBenchSession.setState({ handIn, isOver: handIn === 'done' || handed.isOver || now.id !== handed.id });
    await keep(read());
  } else if (now.sn !== handed.sn) await keep({ ...handed, handIn });
}
