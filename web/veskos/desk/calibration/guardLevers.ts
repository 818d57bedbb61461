import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { Retries } from '../../device/core/Retry';
import { areLeversHeld, readHeldLevers } from '../../device/levers/heldLevers';
import { holdControls } from '../../device/settings/deskControls';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { listenToVirtual } from '../windows/windowMessengers';
import { freeLevers } from './freeLevers';
import { reclaimControls } from './reclaimControls';

/**
 * Leaves the controls to the desk's window while it calibrates the levers, and has these act on the show again when a
 * window has died meanwhile: at the start of the console, and when the desk's window is gone. Gives the function that
 * ends it.
 */
export function guardLevers(): () => void {
  let held: { release(): void; miniSn: string | undefined } | undefined;
  let hasEnded = false;
  let isDue = true;
  /** The desks whose levers were held when the console died. A small one can be reached only once it is listed. */
  const lost = new Set(readHeldLevers());

  const retries = new Retries<string | undefined>();

  /**
   * Frees the levers of a desk. It tries until that has worked or the levers are checked anew, because a lever that
   * stays held would do nothing in the next show.
   */
  async function free(miniSn?: string): Promise<void> {
    if (held && held.miniSn === miniSn) return;
    const failure = await freeLevers(miniSn);
    // A service without a desk may refuse, as there is nothing to free.
    const isOwed = failure?.isUnanswered || areLeversHeld(miniSn);
    if (failure && isOwed && !hasEnded) retries.of(miniSn).later(() => free(miniSn));
    else retries.of(miniSn).reset();
  }

  function freeAtStart(): void {
    if (!isDue || serviceConnectionAtom.get().state !== 'connected') return;
    isDue = false;
    // While the desk's window is there, it frees its levers itself.
    if (!held) void free();
  }

  function freeLostMinis(): void {
    const { allDeviceList } = useDeviceListStore.getState();
    for (const { sn, online } of allDeviceList) {
      if (online === DeviceOnlineState.online && lost.delete(sn)) void free(sn);
    }
  }

  function letGo(): void {
    held?.release();
    held = undefined;
  }

  freeAtStart();
  freeLostMinis();
  return stopAll(
    () => {
      hasEnded = true;
      retries.reset();
    },
    letGo,
    // Another application may have been closed in the middle of a check, without freeing the levers.
    reclaimControls(() => void (held || free())),
    serviceConnectionAtom.subscribe(freeAtStart),
    watchFields(useDeviceListStore, ['allDeviceList'], freeLostMinis),
    listenToVirtual({
      [VirtualConsoleTag.controlsHeldTag]({ isHeld, miniSn }) {
        letGo();
        if (isHeld) held = { release: holdControls(), miniSn };
      },
      [VirtualConsoleTag.virtualConsoleClose]() {
        const miniSn = held?.miniSn;
        letGo();
        void free(miniSn);
      },
    }),
  );
}
