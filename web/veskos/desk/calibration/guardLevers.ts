import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { freeLostLevers, noteLostLevers } from '../../device/levers/heldLevers';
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
  let isDue = true;
  /** Ends the tries to free levers, by their desk. */
  const endings = new Map<string | undefined, () => void>();

  /** Frees the levers of a desk, unless the desk's window has them, which frees them itself. */
  function free(miniSn?: string, check?: string): void {
    if (held && held.miniSn === miniSn) return;
    endings.get(miniSn)?.();
    endings.set(miniSn, freeLevers(miniSn, check));
  }

  function freeAtStart(): void {
    if (!isDue || serviceConnectionAtom.get().state !== 'connected') return;
    isDue = false;
    // While the desk's window is there, it frees its levers itself.
    if (!held) free();
  }

  function freeLostMinis(): void {
    const { allDeviceList } = useDeviceListStore.getState();
    for (const { sn, online } of allDeviceList) {
      if (online === DeviceOnlineState.online) freeLostLevers(sn, (check) => free(sn, check));
    }
  }

  function letGo(): void {
    held?.release();
    held = undefined;
  }

  freeAtStart();
  noteLostLevers();
  freeLostMinis();
  return stopAll(
    () => {
      for (const end of endings.values()) end();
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
        free(miniSn);
      },
    }),
  );
}
