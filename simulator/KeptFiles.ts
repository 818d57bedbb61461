import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { localDisk } from './localDisk';
import type { Files } from './model/machine';

const KEPT_PATH = /^files\/[0-9a-f]{32}\.[a-z0-9]+$/;

/** Keeps files under the digest of their content: in the data folder, or in memory where there is none. */
export class KeptFiles implements Files {
  private readonly inMemory = new Map<string, Uint8Array>();

  constructor(private readonly dataFolder?: string) {}

  keep(bytes: Uint8Array, extension: string): string {
    const suffix = extension.toLowerCase().replace(/[^a-z0-9]/g, '') || 'bin';
    const path = `files/${createHash('md5').update(bytes).digest('hex')}.${suffix}`;
    if (!this.dataFolder) this.inMemory.set(path, bytes);
    else if (!existsSync(join(this.dataFolder, path))) localDisk.write(join(this.dataFolder, path), bytes);
    return path;
  }

  read(path: string): Uint8Array | undefined {
    if (!this.dataFolder || !KEPT_PATH.test(path)) return this.inMemory.get(path);
    const file = join(this.dataFolder, path);
    return existsSync(file) ? readFileSync(file) : undefined;
  }
}
