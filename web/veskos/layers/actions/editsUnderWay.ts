import { logger } from '../../foundation/logging/logger';
import { within } from '../../foundation/utils/within';
import { isAnyWindowAhead } from './windowsAhead';

const SETTLE_WAIT_MS = 2000;

let last: Promise<unknown> = Promise.resolve();
let unfinishedCount = 0;
let failureCount = 0;

export const hasUnfinishedEdits = () => unfinishedCount > 0;

/** An edit that was drawn does not reach its device. */
export const noteFailedEdit = () => void failureCount++;

/** The page's layer edits run one at a time, in the order in which they were made. False when one breaks. */
export function enqueueLayerEdit(edit: () => Promise<boolean>): Promise<boolean> {
  unfinishedCount++;
  const result = last
    .then(edit)
    .catch((error) => {
      logger.error('[LayerManage] an edit broke off', error);
      return false;
    })
    .finally(() => unfinishedCount--);
  last = result;
  return result;
}

/** For whoever is about to use the look that the operator sees. False: a part of it is unanswered or was refused. */
export async function layerEditsSettled(): Promise<boolean> {
  if (unfinishedCount === 0) return !isAnyWindowAhead();
  const failureCountBefore = failureCount;
  const isSettled = (await within(SETTLE_WAIT_MS, untilEmpty())) ?? false;
  return isSettled && failureCount === failureCountBefore && !isAnyWindowAhead();
}

async function untilEmpty(): Promise<true> {
  while (unfinishedCount > 0) await last;
  return true;
}
