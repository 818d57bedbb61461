import { create } from 'zustand';
import { isRecord } from '../../../../common/isRecord';
import { toast } from '../../../../kit/toast/toast';
import { TestResultStatus } from '../../../foundation/enums/productionTests';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage } from '../../../foundation/messages/lookup';
import { DBManager } from '../../../foundation/storage/dbManager';

/** What came of one test of a device. Without a status the test has not run, or was stopped. */
export interface TestResultEntry {
  testKey: string;
  testStatus?: TestResultStatus;
  linkStatus?: number | boolean;
  /** Why it was not passed. */
  reason?: string;
}

const DATABASE_KEY = 'production-results:';
const NO_RESULTS: readonly TestResultEntry[] = [];

/** The results by serial number. The page's database keeps them, so that a failed upload can be repeated. */
export const useTestResultStore = create<{
  results: Readonly<Record<string, readonly TestResultEntry[] | undefined>>;
}>(() => ({ results: {} }));

export const getTestResults = (deviceKey: string) => useTestResultStore.getState().results[deviceKey] ?? NO_RESULTS;

export const useTestResults = (deviceKey: string) =>
  useTestResultStore(({ results }) => results[deviceKey] ?? NO_RESULTS);

const readStored = (stored: unknown): readonly TestResultEntry[] =>
  isRecord(stored) && Array.isArray(stored.testResults) ? stored.testResults : [];

/**
 * Shows the list at once and then keeps it. A list that cannot be kept is told, because a restart would lose it. What is
 * stored but not listed could not be read when the device was chosen, and stays.
 */
export async function saveTestResults(deviceKey: string, testResults: readonly TestResultEntry[]): Promise<void> {
  useTestResultStore.setState(({ results }) => ({ results: { ...results, [deviceKey]: testResults } }));
  try {
    await DBManager.getInstance().changeItem(DATABASE_KEY + deviceKey, (stored) => {
      const isMissing = ({ testKey }: TestResultEntry) => !testResults.some((entry) => entry.testKey === testKey);
      return { testResults: [...readStored(stored).filter(isMissing), ...testResults] };
    });
  } catch (error) {
    logger.error('[production] the results cannot be kept', error);
    toast.error(formatMessage({ id: 'production-results-not-kept' }));
  }
}

/** Fetches what was kept of a device, and gives each of these tests an entry. */
export async function openTestResults(deviceKey: string, testKeys: readonly string[]): Promise<void> {
  const kept = useTestResultStore.getState().results[deviceKey];
  const stored = kept ? undefined : await DBManager.getInstance().getItem(DATABASE_KEY + deviceKey);
  useTestResultStore.setState(({ results }) => {
    // A test may have begun meanwhile. A page that was closed in a test has left no result of it.
    const old =
      results[deviceKey] ??
      readStored(stored).map((entry) =>
        entry.testStatus === TestResultStatus.testing ? { testKey: entry.testKey } : entry,
      );
    const missing = testKeys.filter((testKey) => !old.some((entry) => entry.testKey === testKey));
    return { results: { ...results, [deviceKey]: [...old, ...missing.map((testKey) => ({ testKey }))] } };
  });
}

const replaceEntry = (deviceKey: string, testKey: string, change: (entry: TestResultEntry) => TestResultEntry) =>
  saveTestResults(
    deviceKey,
    getTestResults(deviceKey).map((entry) => (entry.testKey === testKey ? change(entry) : entry)),
  );

export const markTestItemTesting = (deviceKey: string, testKey: string) =>
  replaceEntry(deviceKey, testKey, (entry) => ({ ...entry, testStatus: TestResultStatus.testing }));

/** Replaces what an earlier run has left, whole. */
export const setTestResult = (deviceKey: string, result: TestResultEntry) =>
  replaceEntry(deviceKey, result.testKey, () => result);

/**
 * Whether an entry counts as passed. A connection that is there does not make up for a test that has failed or is still
 * running.
 */
export const isTestItemPassed = ({ testStatus, linkStatus }: TestResultEntry) =>
  testStatus === TestResultStatus.passed ||
  (testStatus !== TestResultStatus.failed &&
    testStatus !== TestResultStatus.testing &&
    (linkStatus === 1 || linkStatus === true));
