// Remembers whose levers a check holds. A page that dies in one cannot give them back, so the next page reads it here.
import { pageStorage } from '../../foundation/storage/pageStorage';

const HELD_KEY = 'held-levers';

/** Stands for the service's own desk. A small console has its serial number. */
export const OWN_LEVERS = 'own';

export const readHeldLevers = () => pageStorage.getItem(HELD_KEY) ?? undefined;

export const rememberHeldLevers = (miniSn = OWN_LEVERS) => pageStorage.setItem(HELD_KEY, miniSn);

/** Those of another desk, which may be held since then, stay remembered. */
export function forgetHeldLevers(miniSn = OWN_LEVERS): void {
  if (readHeldLevers() === miniSn) pageStorage.removeItem(HELD_KEY);
}
