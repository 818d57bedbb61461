import { OWN_DESK } from '../../api/contract/desk/addressees';
import { setMidiBarState } from '../../api/endpoints/stationRequests';
import { giveBackLevers } from '../../device/levers/heldLevers';

/**
 * Has the levers act on the show again: those of this small console, or else of the service's own desk. Gives the
 * function that ends the tries.
 */
export const freeLevers = (miniSn?: string, check?: string): (() => void) =>
  giveBackLevers(miniSn, check, (body) => setMidiBarState(body, miniSn ? { sn: miniSn } : OWN_DESK));
