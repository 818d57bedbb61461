// Remembers whose levers a check holds. If the page dies during the check, the next page can give them back.
import { pageStorage } from '../../foundation/storage/pageStorage';

const HELD_KEY = 'held-levers';

/** The name of the service's own desk. A small console has its serial number. */
export const OWN_LEVERS = 'own';

export const readHeldLevers = () => pageStorage.getItem(HELD_KEY) ?? undefined;

export const rememberHeldLevers = (miniSn = OWN_LEVERS) => pageStorage.setItem(HELD_KEY, miniSn);

/** Forgets the held levers of this desk. Those of another one, which may be held since then, stay remembered. */
export function forgetHeldLevers(miniSn = OWN_LEVERS): void {
  if (readHeldLevers() === miniSn) pageStorage.removeItem(HELD_KEY);
}
