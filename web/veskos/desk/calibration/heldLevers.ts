// Remembers whose levers a check holds. A page that dies in one cannot give them back, so the next page reads it here.
import { isSuccess } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { setMidiBarState } from '../../api/endpoints/stationRequests';
import { BarSendState } from '../../foundation/enums/deskConfig';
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

/** Has the levers act on the show again: those of this small console, or else of the service's own desk. */
export async function freeLevers(miniSn?: string): Promise<void> {
  const reply = await setMidiBarState({ isNotSend: BarSendState.need }, miniSn ? { sn: miniSn } : OWN_DESK);
  if (isSuccess(reply)) forgetHeldLevers(miniSn);
}
