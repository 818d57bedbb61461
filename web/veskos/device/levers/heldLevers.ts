// Remembers whose levers checks hold. If the page dies or a desk leaves during a check, its levers are given back later.
import { pageStorage } from '../../foundation/storage/pageStorage';

const HELD_KEY = 'held-levers';

/** The name of the service's own desk. A small console has its serial number. */
export const OWN_LEVERS = 'own';

/** Gives the names of all desks whose levers are held. There may be several, because a desk can leave in its check. */
export const readHeldLevers = (): string[] => pageStorage.getItem(HELD_KEY)?.split(' ') ?? [];

export const areLeversHeld = (miniSn = OWN_LEVERS) => readHeldLevers().includes(miniSn);

export const rememberHeldLevers = (miniSn = OWN_LEVERS) =>
  pageStorage.setItem(HELD_KEY, [...new Set([...readHeldLevers(), miniSn])].join(' '));

/** Forgets the held levers of this desk. Those of others stay remembered. */
export function forgetHeldLevers(miniSn = OWN_LEVERS): void {
  const others = readHeldLevers().filter((name) => name !== miniSn);
  if (others.length > 0) pageStorage.setItem(HELD_KEY, others.join(' '));
  else pageStorage.removeItem(HELD_KEY);
}
