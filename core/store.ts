import Conf from 'conf';
import { warnOf } from './log';

export interface StoredValues {
  /** The key to the console's pages. It lasts, so that a browser that has it is let in after each start. */
  pageKey: string;
  /** Where browsers open the console that runs, and empty while it has windows of its own. */
  openingAddress: string;
  basePath: string;
  dataPath: string;
  exportDefaultPath: string;
  devices: unknown[];
  /** When the application last relaunched after a crash, in milliseconds since 1970. */
  crashRelaunchTimes: number[];
}

/** The shell's own store. Values that the disk does not take, because it is full, last as long as this process. */
class Store {
  private unsaved: Partial<StoredValues> = {};

  constructor(private readonly file: Conf<Partial<StoredValues>>) {}

  get<Name extends keyof StoredValues>(name: Name): StoredValues[Name] | undefined {
    return name in this.unsaved ? this.unsaved[name] : this.file.get(name);
  }

  set(values: Partial<StoredValues>): void {
    this.unsaved = { ...this.unsaved, ...values };
    try {
      this.file.set(this.unsaved);
      this.unsaved = {};
    } catch (error) {
      warnOf('[store] not saved:')(error);
    }
  }
}

let store: Store | undefined;

/** Opens the store. Nothing in it is the operator's work, so a damaged file simply starts afresh. */
export function openStore(folder: string): void {
  // The file holds the key to the pages, so only its owner may read it.
  const settings = { configName: 'shell-store', configFileMode: 0o600, clearInvalidConfig: true };
  store = new Store(new Conf({ cwd: folder, ...settings }));
}

export function getStore(): Store {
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
