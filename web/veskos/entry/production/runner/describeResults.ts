import type { MessageId } from '../../../foundation/messages/lookup';
import { hasVerdict, isTestItemPassed, listUntested, type TestResultEntry } from './benchSession';
import { formatProductionText } from './productionText';

/** Counts results in words. Failures come first, since the end of a long line may be cut off. */
export function describeResults(results: readonly TestResultEntry[]): string {
  const passed = results.filter(isTestItemPassed).length;
  const counts: readonly (readonly [number, MessageId])[] = [
    [results.filter(hasVerdict).length - passed, 'production-test-result-fail'],
    [listUntested(results).length, 'production-check-results-not-started'],
    [passed, 'production-test-result-pass'],
  ];
  const shown = counts.filter(([count]) => count > 0);
  return (shown.length > 0 ? shown : counts.slice(-1))
    .map(([count, id]) => `${count} × ${formatProductionText({ id })}`)
    .join(' · ');
}
