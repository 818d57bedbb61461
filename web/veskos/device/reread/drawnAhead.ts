import { ownedBy } from '../../api/stores/owners';
import { tagSequence } from '../../foundation/ids/tagSequence';

/** What the page is doing on a device, until that is over and answered. `from` is the first number of its requests. */
interface Work {
  from: number;
  settled: Promise<unknown>;
}

/** What is under way, by serial number. */
const underWay: Map<string, Set<Work>> = ownedBy('device', new Map());

/**
 * Keeps what is drawn on these devices from now on, such as by a gesture, until it is over and answered. Meanwhile nobody
 * reads them without need. An edit or a load builds on what a reading tells. It gives `Infinity` as `from`, which keeps
 * nothing.
 */
export function holdRereadsUntil(
  snList: readonly string[],
  settled: Promise<unknown>,
  from = tagSequence.newest() + 1,
): void {
  const work = { from, settled };
  for (const sn of snList) underWay.set(sn, (underWay.get(sn) ?? new Set()).add(work));
  const end = () => {
    for (const sn of snList) underWay.get(sn)?.delete(work);
  };
  void settled.then(end, end);
}

/**
 * Gives the first request that may carry what is drawn and this device has not answered yet. Gives nothing when nothing is
 * under way there.
 */
export function findUnanswered(sn: string): number | undefined {
  const own = [...(underWay.get(sn) ?? [])].map(({ from }) => from);
  return own.length > 0 ? Math.min(...own) : undefined;
}

/** Waits until nothing is under way on these devices. */
export async function untilAnswered(snList: readonly string[]): Promise<void> {
  const open = snList.flatMap((sn) => [...(underWay.get(sn) ?? [])]);
  if (open.length === 0) return;
  await Promise.allSettled(open.map(({ settled }) => settled));
  await untilAnswered(snList);
}
