import { readFileSync } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { warnOf } from './log';
import { isRecord } from './packagedConfig';
import { replaceFile } from './tool/replaceFile';

/** A file of the operator's that is being written, or is not there. */
export interface UnsavedFile {
  path: string;
  /** Where what there is of it lies until it is complete. Only the shell's own files have such a place. */
  unfinished?: string;
  /** Why it is not there. Without a reason it is being written, or was when the console ended. */
  reason?: string;
}

export interface StoredValues {
  /** The key to the console's pages. It lasts, so that a browser that has it is let in after each start. */
  pageKey: string;
  /** Where browsers open the console that runs, and empty while it has windows of its own. */
  openingAddress: string;
  basePath: string;
  dataPath: string;
  exportDefaultPath: string;
  devices: unknown[];
  /** Whether the device service runs for this application, which then has to stop it at its quit. */
  usesDeviceService: boolean;
  /** When the application last relaunched after a crash, in milliseconds since 1970. */
  crashRelaunchTimes: number[];
  /** The files that are being written, and those that are not there, until the operator knows of them. */
  unsavedFiles: UnsavedFile[];
  /** The title and the text of the box about a console that keeps crashing, until the operator has read it. */
  crashBox: readonly [title: string, text: string] | undefined;
}

/** The values that each start finds anew. A second launch has them too, and must not write to the file of the first. */
const FOUND_ANEW: (keyof StoredValues)[] = ['basePath', 'dataPath', 'exportDefaultPath'];

/**
 * The shell's own store. It answers from memory and saves in the background, since a disk may take long. Values that the
 * disk does not take, because it is full, are saved with the next ones.
 */
class Store {
  private isChanged = false;
  private saving: Promise<void> | undefined;

  constructor(
    private readonly values: Partial<StoredValues> = {},
    private readonly path = '',
  ) {}

  get<Name extends keyof StoredValues>(name: Name): StoredValues[Name] | undefined {
    return this.values[name];
  }

  set(values: Partial<StoredValues>): void {
    Object.assign(this.values, values);
    if (Object.keys(values).every((name) => FOUND_ANEW.includes(name as keyof StoredValues))) return;
    this.isChanged = true;
    if (this.path) this.saving ??= this.save();
  }

  /** Resolves when the disk has taken or refused all values. */
  async finish(): Promise<void> {
    await this.saving;
  }

  private async save(): Promise<void> {
    while (this.isChanged) {
      this.isChanged = false;
      // The file holds the key to the pages, so only its owner may read it.
      const text = new TextEncoder().encode(JSON.stringify(this.values, null, 2));
      await mkdir(dirname(this.path), { recursive: true })
        .then(() => replaceFile(this.path, text, { mode: 0o600 }))
        .catch(warnOf('[store] not saved:'));
    }
    this.saving = undefined;
  }
}

/** Until it is opened, the store only remembers. */
let store = new Store();

/**
 * Opens the store, or reads it again after another process has had it. Nothing in it is the operator's work, so a damaged
 * file simply starts afresh.
 */
export function openStore(folder: string): void {
  const path = join(folder, 'shell-store.json');
  const found = Object.fromEntries(FOUND_ANEW.map((name) => [name, store.get(name)]));
  store = new Store({ ...readValues(path), ...found }, path);
}

function readValues(path: string): Partial<StoredValues> {
  try {
    const values: unknown = JSON.parse(readFileSync(path, 'utf8'));
    return isRecord(values) ? values : {};
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') warnOf('[store] starts afresh:')(error);
    return {};
  }
}

export const getStore = (): Store => store;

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
