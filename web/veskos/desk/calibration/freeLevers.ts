import { type Failure, toFailure } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { setMidiBarState } from '../../api/endpoints/stationRequests';
import { forgetHeldLevers } from '../../device/levers/heldLevers';
import { BarSendState } from '../../foundation/enums/deskConfig';

/**
 * Has the levers act on the show again: those of this small console, or else of the service's own desk. Gives the
 * failure, if there is one.
 */
export async function freeLevers(miniSn?: string): Promise<Failure | undefined> {
  const reply = await setMidiBarState({ isNotSend: BarSendState.need }, miniSn ? { sn: miniSn } : OWN_DESK);
  const failure = toFailure(reply);
  if (!failure) forgetHeldLevers(miniSn);
  return failure;
}
