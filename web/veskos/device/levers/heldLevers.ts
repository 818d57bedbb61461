// Remembers which checks hold whose levers, for all windows. If a window dies or a desk leaves during a check, its levers
// are given back later.
import { randomInt } from '../../foundation/ids/random';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { retryUntilDone } from '../core/Retry';

const HELD_KEY = 'held-levers';

/** The name of the service's own desk. A small console has its serial number. */
export const OWN_LEVERS = 'own';

/**
 * Gives the checks that hold levers, by the name of their desk. There may be several, because a desk can leave in its
 * check.
 */
export const readLeverChecks = (): Map<string, string | undefined> =>
  new Map(
    pageStorage
      .getItem(HELD_KEY)
      ?.split(' ')
      .map((entry) => entry.split('=') as [string, string | undefined]),
  );

export const readHeldLevers = (): string[] => [...readLeverChecks().keys()];

export const areLeversHeld = (miniSn = OWN_LEVERS) => readLeverChecks().has(miniSn);

function store(checks: ReturnType<typeof readLeverChecks>): void {
  if (checks.size > 0) pageStorage.setItem(HELD_KEY, [...checks].map((entry) => entry.join('=')).join(' '));
  else pageStorage.removeItem(HELD_KEY);
}

/** Notes that a new check holds the levers of this desk. Gives the name of the check. */
export function rememberHeldLevers(miniSn = OWN_LEVERS): string {
  const check = String(randomInt(2 ** 32));
  store(readLeverChecks().set(miniSn, check));
  return check;
}

/** Forgets the held levers of this desk. Those of others stay remembered. */
export function forgetHeldLevers(miniSn = OWN_LEVERS): void {
  const checks = readLeverChecks();
  checks.delete(miniSn);
  store(checks);
}

/**
 * Has levers that this check has held act on the show again, since they would do nothing in the next one. `free` is
 * tried until it gives true, or until a new check holds the levers, which gives them back at its own end. Gives the
 * function that ends it sooner.
 */
export function giveBackLevers(
  miniSn: string | undefined,
  check: string | undefined,
  free: () => Promise<boolean>,
): () => void {
  const isLast = () => readLeverChecks().get(miniSn ?? OWN_LEVERS) === check;
  return retryUntilDone(async () => {
    if (!isLast()) return true;
    if (!(await free())) return false;
    if (isLast()) forgetHeldLevers(miniSn);
    return true;
  });
}
