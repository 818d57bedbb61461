import { ownedBy } from '../../api/stores/owners';
import { untilAnswered } from './drawnAhead';

/** What waits to be read, each with the reasons. A reason may have ceased by the time of the reading. */
const waiting = ownedBy('device', new Map<string, Set<() => boolean>>());

const isAlwaysOpen = () => true;

/** Whether something of this name is yet to be read. */
export const isReadLater = (name: string): boolean => waiting.has(name);

/**
 * Has something read in the background, once nothing is under way on its host: a reading would come too early to tell how
 * that ends. Nothing is read when `isOpen` then says that the reason is gone. All who ask meanwhile share one reading.
 */
export function readLater(name: string, host: string, read: () => unknown, isOpen = isAlwaysOpen, pauseMs = 0): void {
  const reasons = waiting.get(name) ?? new Set();
  const isFirst = reasons.size === 0;
  reasons.add(isOpen);
  waiting.set(name, reasons);
  if (!isFirst) return;
  const readOnce = async () => {
    await untilAnswered([host]);
    // All of a device that holds something else by now is read anyway.
    if (waiting.get(name) !== reasons) return;
    waiting.delete(name);
    if ([...reasons].some((isNeeded) => isNeeded())) read();
  };
  // Whoever asks may be about to change the same, which must not count as a change during the reading.
  if (pauseMs > 0) setTimeout(readOnce, pauseMs);
  else queueMicrotask(readOnce);
}
