import { toFailure } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { setMidiBarState } from '../../api/endpoints/stationRequests';
import { areLeversHeld, giveBackLevers } from '../../device/levers/heldLevers';
import { BarSendState } from '../../foundation/enums/deskConfig';

/**
 * Has the levers act on the show again: those of this small console, or else of the service's own desk. Gives the
 * function that ends the tries.
 */
export const freeLevers = (miniSn?: string, check?: string): (() => void) =>
  giveBackLevers(miniSn, check, async () => {
    const reply = await setMidiBarState({ isNotSend: BarSendState.need }, miniSn ? { sn: miniSn } : OWN_DESK);
    const failure = toFailure(reply);
    // A service without a desk may refuse, as there is nothing to free.
    return !failure || !(failure.isUnanswered || areLeversHeld(miniSn));
  });
