import { createStore } from 'zustand/vanilla';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { repeatChange } from '../changes/repeatChange';
import { fetchUDiskList, putSoftwareLogEnable, type UDiskEntry } from '../endpoints/logs';

export interface DiskDialogState {
  isOpen: boolean;
  disks: readonly UDiskEntry[];
}

/**
 * Makes the dialog in which the operator chooses a removable disk. The service is told for as long as the page waits
 * for a disk or shows one.
 */
export function createDiskDialog() {
  const store = createStore<DiskDialogState>(() => ({ isOpen: false, disks: [] }));

  /** Tells the service whether the page looks at disks, and again if no answer comes while that is still so. */
  const tellService = (enable: boolean) =>
    void repeatChange(() => putSoftwareLogEnable({ enable }), {
      isStillMeant: () => store.getState().isOpen === enable,
    });

  /** Opens the dialog. Gives false when no disk is present, and the page then says so. */
  async function open(): Promise<boolean> {
    const { code, data: disks } = await fetchUDiskList();
    if (code !== ReplyCode.success || !disks?.length) return false;
    store.setState({ isOpen: true, disks });
    tellService(true);
    return true;
  }

  /** Takes the new list of disks when one was plugged in or pulled out. */
  function setDisks(disks: readonly UDiskEntry[]): void {
    const before = store.getState();
    store.setState({ disks });
    const isPresenceChanged = (before.disks.length === 0) !== (disks.length === 0);
    if (before.isOpen && isPresenceChanged) tellService(true);
  }

  /** Closes the dialog, after a finished import as well as when it was cancelled. */
  function close(): void {
    store.setState({ isOpen: false });
    tellService(false);
  }

  return { store, open, setDisks, close };
}
