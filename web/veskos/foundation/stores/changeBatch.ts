import { logger } from '../logging/logger';

let openBatches = 0;
const waiting = new Set<() => void>();

/**
 * Runs changes that belong together, such as the reports that have arrived within one frame of the display. The stores
 * change with each of them, so that the next one finds the result of the one before. Views and followers that use
 * `afterBatch` are told once, at the end. A press that must reach the devices at once is a batch too: its request leaves
 * before any view is told.
 */
export function changeInBatch<Result>(change: () => Result): Result {
  openBatches++;
  try {
    return change();
  } finally {
    openBatches--;
    if (openBatches === 0) tellAll();
  }
}

/** Runs a function at the end of the batch, or at once outside of one. It runs once, however often it is passed. */
export function afterBatch(tell: () => void): void {
  if (openBatches > 0) waiting.add(tell);
  else tell();
}

/** Makes a follower that runs at the end of the batch, once for each thing that has changed in it. */
export function eachAfterBatch<Thing>(update: (thing: Thing) => void): (thing: Thing) => void {
  const updates = new Map<Thing, () => void>();
  return (thing) => {
    const updateIt = updates.get(thing) ?? (() => update(thing));
    updates.set(thing, updateIt);
    afterBatch(updateIt);
  };
}

function tellAll(): void {
  const due = [...waiting];
  waiting.clear();
  for (const tell of due) {
    try {
      tell();
    } catch (error) {
      logger.error('[changeBatch] a follower failed', error);
    }
  }
}
