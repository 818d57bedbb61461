import { flushTrailingCalls } from '../../../kit/controls/useTrailingCall';
import type { GestureRecord } from '../../../kit/form/setting';
import { trackBusiness } from '../../foundation/logging/businessTracker';
import { logger } from '../../foundation/logging/logger';
import { within } from '../../foundation/utils/within';
import { isAnyWindowAhead } from './windowsAhead';

const SETTLE_WAIT_MS = 2000;

let last: Promise<unknown> = Promise.resolve();
let unfinishedCount = 0;
let failureCount = 0;

/** The gestures on settings of layers that are not over, or whose last value is not answered yet. */
const gestures = new Set<Pick<GestureRecord<never, never>, 'end' | 'settled'>>();

export const hasUnfinishedEdits = () => unfinishedCount > 0;

/**
 * Notes that a device has not taken an edit which the page had drawn. Whoever waits in `layerEditsSettled` then learns
 * that the look is not the one that the operator saw.
 */
export const noteFailedEdit = () => void failureCount++;

/**
 * Puts an edit into the edit queue. The page's layer edits run one at a time, in the order in which the operator made
 * them, so that each builds on the result of the one before. False when the edit fails.
 */
export function enqueueLayerEdit(edit: () => Promise<boolean>): Promise<boolean> {
  unfinishedCount++;
  const result = last
    .then(() => {
      const endTracking = trackBusiness('layer edit');
      return edit().finally(endTracking);
    })
    .catch((error) => {
      logger.error('[LayerManage] an edit broke off', error);
      return false;
    })
    .finally(() => unfinishedCount--);
  last = result;
  return result;
}

/** Lets a take, a load or a save end this gesture and wait for its last value. */
export function noteLayerGesture(gesture: Pick<GestureRecord<never, never>, 'end' | 'settled'>): void {
  gestures.add(gesture);
  void gesture.settled.then(() => gestures.delete(gesture));
}

/** Ends the gestures on settings of layers where they are now, though the operator's hand may still be on a control. */
export function endLayerGestures(): void {
  // A control may hold its newest value back for a moment.
  flushTrailingCalls();
  for (const { end } of gestures) void end();
}

/**
 * Waits until all edits are answered. A take or a load calls it first, because it uses the look that the operator sees.
 * False when a part of that look was refused or is still unanswered.
 */
export async function layerEditsSettled(): Promise<boolean> {
  const failureCountBefore = failureCount;
  endLayerGestures();
  if (unfinishedCount === 0 && gestures.size === 0) return !isAnyWindowAhead();
  const answers = Promise.all([untilEmpty(), ...[...gestures].map(({ settled }) => settled)]);
  const isSettled = (await within(SETTLE_WAIT_MS, answers))?.every(Boolean) ?? false;
  return isSettled && failureCount === failureCountBefore && !isAnyWindowAhead();
}

async function untilEmpty(): Promise<true> {
  while (unfinishedCount > 0) await last;
  return true;
}
