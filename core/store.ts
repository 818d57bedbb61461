import Conf from 'conf';

export interface StoredValues {
  basePath: string;
  dataPath: string;
  exportDefaultPath: string;
  devices: unknown[];
  /** When the application last relaunched after a crash, in milliseconds since 1970. */
  crashRelaunchTimes: number[];
}

let store: Conf<Partial<StoredValues>> | undefined;

/** Opens the shell's own store. Nothing in it is the operator's work, so a damaged file simply starts afresh. */
export function openStore(folder: string): void {
  store = new Conf({ cwd: folder, configName: 'shell-store', clearInvalidConfig: true });
}

export function getStore(): Conf<Partial<StoredValues>> {
  if (!store) throw new Error('The store has not been opened.');
  return store;
}

export enum WindowSlot {
  main = 1,
  virtualConsole = 4,
  companionManage = 5,
  companionSetting = 6,
  orlanMini = 7,
  userManual = 8,
}

/** The id of the window in each slot. Ids mean nothing to another process, so they stay in memory. */
export const WindowSlotMap = new Map<WindowSlot, number | null>();
