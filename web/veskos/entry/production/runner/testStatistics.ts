import { create } from 'zustand';
import { isRecord } from '../../../../common/isRecord';
import { logger } from '../../../foundation/logging/logger';
import { DBManager } from '../../../foundation/storage/dbManager';

/** What the station has done since the operator signed in. The cables wear, so theirs is counted on and on. */
export interface TestStatistics {
  total: number;
  failed: number;
  /** The duration of all tests together. */
  durationMs: number;
  cableUses: number;
}

const DATABASE_KEY = 'production-statistics';
const NONE: TestStatistics = { total: 0, failed: 0, durationMs: 0, cableUses: 0 };

export const useTestStatistics = create<TestStatistics>(() => NONE);

export async function loadTestStatistics(): Promise<void> {
  const stored = await DBManager.getInstance().getItem(DATABASE_KEY);
  if (isRecord(stored)) useTestStatistics.setState(stored);
}

/** Changes what is shown and what is stored, each by itself: the stored numbers may not have been read yet. */
function change(make: (old: TestStatistics) => TestStatistics): void {
  useTestStatistics.setState(make);
  DBManager.getInstance()
    .changeItem(DATABASE_KEY, (stored) => make({ ...NONE, ...(isRecord(stored) && stored) }))
    .catch((error: unknown) => logger.error('[production] the statistics cannot be kept', error));
}

export const beginStatistics = () => change(({ cableUses }) => ({ ...NONE, cableUses }));

export function countCableUses(cables: number): void {
  if (cables > 0) change((old) => ({ ...old, cableUses: old.cableUses + cables }));
}

/** Counts a test that has come to a verdict. One that was stopped says nothing of its device. */
export function countTest({ isPassed, durationMs }: { isPassed: boolean; durationMs: number }): void {
  change((old) => ({
    ...old,
    total: old.total + 1,
    failed: old.failed + (isPassed ? 0 : 1),
    durationMs: old.durationMs + durationMs,
  }));
}
