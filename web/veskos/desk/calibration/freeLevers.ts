import { isSuccess } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { setMidiBarState } from '../../api/endpoints/stationRequests';
import { forgetHeldLevers } from '../../device/levers/heldLevers';
import { BarSendState } from '../../foundation/enums/deskConfig';

/** Has the levers act on the show again: those of this small console, or else of the service's own desk. */
export async function freeLevers(miniSn?: string): Promise<void> {
  const reply = await setMidiBarState({ isNotSend: BarSendState.need }, miniSn ? { sn: miniSn } : OWN_DESK);
  if (isSuccess(reply)) forgetHeldLevers(miniSn);
}
