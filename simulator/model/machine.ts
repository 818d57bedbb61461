export interface DiskEntry {
  path: string;
  isFolder: boolean;
  size: number;
  modifiedAtMs: number;
}

/** The computer's own files, for the requests that browse them or export into them. A failure is a `Refusal`. */
export interface Disk {
  list(folder: string): DiskEntry[];
  read(path: string): Uint8Array;
  /** The file is there whole or not at all. Missing folders are made. */
  write(path: string, bytes: Uint8Array): void;
}

/** In the address of a file: after how many milliseconds it is served. */
export const FILE_DELAY = 'delayMs';

/** Pictures, fonts and other bytes that are too large for the state, which holds their paths. */
export interface Files {
  /** Gives the path under which the bytes are served on every address, such as "files/0cc175b9.png". */
  keep(bytes: Uint8Array, extension: string): string;
  /** The same for bytes that are made when they are first read. Their name stands for them. */
  keepUnmade(name: string, extension: string, make: () => Uint8Array): string;
  read(path: string): Uint8Array | undefined;
}

/** All that the model gets from outside. */
export interface Machine {
  /** Of the user "admin" on every device. */
  password: string;
  now(): number;
  disk: Disk;
  files: Files;
}
