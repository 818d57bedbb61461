import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { within } from '../../foundation/utils/within';
import { isAnyWindowAhead } from './windowsAhead';

const SETTLE_WAIT_MS = 2000;

/** After this time without an answer, the operator is told which device is waited for. */
const OVERDUE_MS = 2000;

/** The layer edits of one device. */
interface EditQueue {
  last: Promise<unknown>;
  unfinishedCount: number;
  failureCount: number;
}

const queues = new Map<string, EditQueue>();

/** The serial numbers of the devices that have owed the answer to an edit for longer than usual. */
export const overdueDevicesAtom = createAtom<readonly string[]>('overdue-edits', []);

function getQueue(sn: string): EditQueue {
  const queue = queues.get(sn) ?? { last: Promise.resolve(), unfinishedCount: 0, failureCount: 0 };
  queues.set(sn, queue);
  return queue;
}

export const hasUnfinishedEdits = (sn: string) => getQueue(sn).unfinishedCount > 0;

/**
 * Notes that a device has not taken an edit which the page had drawn. Whoever waits in `layerEditsSettled` then learns
 * that the look is not the one that the operator saw.
 */
export const noteFailedEdit = (sn: string) => void getQueue(sn).failureCount++;

/**
 * Puts an edit into the edit queues of its devices. The edits of one device run one at a time, in the order in which the
 * operator made them, so that each builds on the result of the one before. A silent device thus holds up only its own
 * edits. An edit that names no devices waits for all of them. False when the edit fails.
 */
export function enqueueLayerEdit(edit: () => Promise<boolean>, snList: Iterable<string> = queues.keys()) {
  const own = [...new Set(snList)].map(getQueue);
  for (const queue of own) queue.unfinishedCount++;
  const result = Promise.all(own.map(({ last }) => last))
    .then(edit)
    .catch((error) => {
      logger.error('[LayerManage] an edit broke off', error);
      return false;
    })
    .finally(() => {
      for (const queue of own) queue.unfinishedCount--;
    });
  for (const queue of own) queue.last = result;
  return result;
}

/** Waits for the answer to an edit that may take long, and notes the device as overdue meanwhile. */
export async function awaitAnswer<Reply>(sn: string, reply: Promise<Reply>): Promise<Reply> {
  const timer = setTimeout(() => overdueDevicesAtom.set([...overdueDevicesAtom.get(), sn]), OVERDUE_MS);
  try {
    return await reply;
  } finally {
    clearTimeout(timer);
    const others = overdueDevicesAtom.get().filter((other) => other !== sn);
    if (others.length < overdueDevicesAtom.get().length) overdueDevicesAtom.set(others);
  }
}

/**
 * Waits until all edits of these devices are answered. A take or a load calls it first, because it uses the look that
 * the operator sees. False when a part of that look was refused or is still unanswered.
 */
export async function layerEditsSettled(snList: readonly string[] = [...queues.keys()]): Promise<boolean> {
  const own = snList.map(getQueue);
  const isBusy = () => own.some(({ unfinishedCount }) => unfinishedCount > 0);
  if (!isBusy()) return !isAnyWindowAhead(snList);

  const countFailures = () => own.reduce((sum, { failureCount }) => sum + failureCount, 0);
  const failureCountBefore = countFailures();
  async function untilEmpty(): Promise<true> {
    while (isBusy()) await Promise.all(own.map(({ last }) => last));
    return true;
  }
  const isSettled = (await within(SETTLE_WAIT_MS, untilEmpty())) ?? false;
  return isSettled && countFailures() === failureCountBefore && !isAnyWindowAhead(snList);
}
