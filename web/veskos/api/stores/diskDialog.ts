import { createStore } from 'zustand/vanilla';
import { ReplyCode } from '../../foundation/enums/replyCodes';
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

  /** Opens the dialog. Gives false when no disk is present, and the page then says so. */
  async function open(): Promise<boolean> {
    const { code, data: disks } = await fetchUDiskList();
    if (code !== ReplyCode.success || !disks?.length) return false;
    store.setState({ isOpen: true, disks });
    void putSoftwareLogEnable({ enable: true });
    return true;
  }

  /** Takes the new list of disks when one was plugged in or pulled out. */
  function setDisks(disks: readonly UDiskEntry[]): void {
    const before = store.getState();
    store.setState({ disks });
    const isPresenceChanged = (before.disks.length === 0) !== (disks.length === 0);
    if (before.isOpen && isPresenceChanged) void putSoftwareLogEnable({ enable: true });
  }

  /** Closes the dialog, after a finished import as well as when it was cancelled. */
  function close(): void {
    store.setState({ isOpen: false });
    void putSoftwareLogEnable({ enable: false });
  }

  return { store, open, setDisks, close };
}
