import { createStore } from 'zustand/vanilla';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { fetchUDiskList, putSoftwareLogEnable, type UDiskEntry } from '../endpoints/logs';

export interface DiskDialogState {
  isOpen: boolean;
  disks: readonly UDiskEntry[];
}

/** The choice of a removable disk. The service is told for as long as the page waits for one or shows one. */
export function createDiskDialog() {
  const store = createStore<DiskDialogState>(() => ({ isOpen: false, disks: [] }));

  /** False when no disk is present, which the page then says. */
  async function open(): Promise<boolean> {
    const { code, data: disks } = await fetchUDiskList();
    if (code !== ReplyCode.success || !disks?.length) return false;
    store.setState({ isOpen: true, disks });
    void putSoftwareLogEnable({ enable: true });
    return true;
  }

  /** For disks that are plugged in or pulled out. */
  function setDisks(disks: readonly UDiskEntry[]): void {
    const before = store.getState();
    store.setState({ disks });
    const isPresenceChanged = (before.disks.length === 0) !== (disks.length === 0);
    if (before.isOpen && isPresenceChanged) void putSoftwareLogEnable({ enable: true });
  }

  /** For a cancelled dialog and a finished import alike. */
  function close(): void {
    store.setState({ isOpen: false });
    void putSoftwareLogEnable({ enable: false });
  }

  return { store, open, setDisks, close };
}
