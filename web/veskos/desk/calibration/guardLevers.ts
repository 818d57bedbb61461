import type { HeaderTarget } from '../../api/client/send';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { setMidiBarState } from '../../api/endpoints/stationRequests';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { holdControls } from '../../device/settings/deskControls';
import { BarSendState } from '../../foundation/enums/deskConfig';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { stopAll } from '../../foundation/utils/stopAll';
import { listenToVirtual } from '../windows/windowMessengers';

/**
 * Leaves the controls to the desk's window while it calibrates the levers, and has these act on the show again when a
 * window has died meanwhile: at the start of the console, and when the desk's window is gone. Gives the function that
 * ends it.
 */
export function guardLevers(): () => void {
  let held: { release(): void; miniSn: string | undefined } | undefined;
  let isDue = true;

  const free = (desk: HeaderTarget) => void setMidiBarState({ isNotSend: BarSendState.need }, desk);

  function freeAtStart(): void {
    if (!isDue || serviceConnectionAtom.get().state !== 'connected') return;
    isDue = false;
    // A window that is there sees to its levers itself.
    if (!held) free(OWN_DESK);
  }

  function letGo(): void {
    held?.release();
    held = undefined;
  }

  freeAtStart();
  return stopAll(
    letGo,
    serviceConnectionAtom.subscribe(freeAtStart),
    listenToVirtual({
      [VirtualConsoleTag.controlsHeldTag]({ isHeld, miniSn }) {
        letGo();
        if (isHeld) held = { release: holdControls(), miniSn };
      },
      [VirtualConsoleTag.virtualConsoleClose]() {
        const miniSn = held?.miniSn;
        letGo();
        free(miniSn ? { sn: miniSn } : OWN_DESK);
      },
    }),
  );
}
