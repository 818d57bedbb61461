/*
 * Gives the model the real file system as its `Disk`. Each method runs inside `orRefuse`, so a
 * failed call ends the request as a `Refusal` with the system's message.
 */
import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Disk } from './model/machine';
import { refuse } from './model/Refusal';

export const localDisk: Disk = {
  list: (folder) =>
    orRefuse(() =>
      readdirSync(folder).flatMap((name) => {
        const path = join(folder, name);
        // An entry that vanishes after the folder was read is left out.
        const stats = statSync(path, { throwIfNoEntry: false });
        return stats ? { path, isFolder: stats.isDirectory(), size: stats.size, modifiedAtMs: stats.mtimeMs } : [];
      }),
    ),

  read: (path) => orRefuse(() => readFileSync(path)),

  write: (path, bytes) =>
    orRefuse(() => {
      // The rename comes last, so a failed write leaves the old file whole.
      const unfinished = `${path}.part`;
      mkdirSync(dirname(path), { recursive: true });
      try {
        writeFileSync(unfinished, bytes);
        renameSync(unfinished, path);
      } finally {
        rmSync(unfinished, { force: true });
      }
    }),
};

function orRefuse<Result>(action: () => Result): Result {
  try {
    return action();
  } catch (error) {
    return refuse((error as Error).message);
  }
}
