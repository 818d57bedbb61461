import { ownedBy } from '../../api/stores/owners';
import { tagSequence } from '../../foundation/ids/tagSequence';

type IsAhead = (sn: string) => boolean;

const sources = new Set<IsAhead>(); // @owner page

/** A gesture that is not over or not answered. `from` is the first number that its requests can have. */
interface Gesture {
  from: number;
  settled: Promise<unknown>;
}

/** The gestures on settings, by serial number. */
const gestures: Map<string, Set<Gesture>> = ownedBy('device', new Map());

/** Keeps what a gesture on the settings of these devices has drawn until it is over and answered. */
export function holdRereadsUntil(snList: readonly string[], settled: Promise<unknown>): void {
  const gesture = { from: tagSequence.newest() + 1, settled };
  for (const sn of snList) gestures.set(sn, (gestures.get(sn) ?? new Set()).add(gesture));
  void settled.then(() => {
    for (const sn of snList) gestures.get(sn)?.delete(gesture);
  });
}

/**
 * Keeps what this page has drawn on a device while `isAhead` gives true for it. The page is ahead of a device when it
 * shows a change that the device has not answered yet. Returns a function that ends this.
 */
export function holdRereadsWhile(isAhead: IsAhead): () => void {
  sources.add(isAhead);
  return () => void sources.delete(isAhead);
}

/**
 * Gives the first request that may carry what gestures on settings have drawn and this device has not answered yet. Gives
 * nothing without such a gesture.
 */
export function findUnanswered(sn: string): number | undefined {
  const own = [...(gestures.get(sn) ?? [])].map(({ from }) => from);
  return own.length > 0 ? Math.min(...own) : undefined;
}

/** Waits until these devices have answered all that gestures on settings have drawn. */
export async function untilAnswered(snList: readonly string[]): Promise<void> {
  const open = snList.flatMap((sn) => [...(gestures.get(sn) ?? [])]);
  if (open.length === 0) return;
  await Promise.all(open.map(({ settled }) => settled));
  await untilAnswered(snList);
}

/** Whether the page is ahead of this device. */
export const isDrawnAhead = (sn: string) =>
  findUnanswered(sn) !== undefined || [...sources].some((isAhead) => isAhead(sn));
