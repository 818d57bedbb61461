import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { localDisk } from './localDisk';
import type { Files } from './model/machine';

const KEPT_PATH = /^files\/[0-9a-f]{32}\.[a-z0-9]+$/;

/**
 * Files under the digest of their content: in the data folder, or in memory where there is none. What the simulator can
 * make anew lies under the digest of its name, and only in memory.
 */
export class KeptFiles implements Files {
  private readonly inMemory = new Map<string, Uint8Array>();
  private readonly unmade = new Map<string, () => Uint8Array>();

  constructor(private readonly dataFolder?: string) {}

  keep(bytes: Uint8Array, extension: string): string {
    const path = getPath(bytes, extension);
    if (!this.dataFolder) this.inMemory.set(path, bytes);
    else if (!existsSync(join(this.dataFolder, path))) localDisk.write(join(this.dataFolder, path), bytes);
    return path;
  }

  keepUnmade(name: string, extension: string, make: () => Uint8Array): string {
    const path = getPath(name, extension);
    this.unmade.set(path, make);
    return path;
  }

  read(path: string): Uint8Array | undefined {
    const make = this.unmade.get(path);
    if (make) return make();
    if (!this.dataFolder || !KEPT_PATH.test(path)) return this.inMemory.get(path);
    const file = join(this.dataFolder, path);
    return existsSync(file) ? readFileSync(file) : undefined;
  }
}

function getPath(content: Uint8Array | string, extension: string): string {
  const suffix = extension.toLowerCase().replace(/[^a-z0-9]/g, '') || 'bin';
  return `files/${createHash('md5').update(content).digest('hex')}.${suffix}`;
}
