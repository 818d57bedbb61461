/*
 * Gathers the file handlers of the separate areas, all built on one host, into a single set for
 * the bridge, and keeps a few disk handlers apart for callers within the program.
 */
import { createDiskRequests } from './diskRequests';
import { createDocumentRequests } from './documentFiles';
import type { FileHost } from './fileHost';
import type { FileRequests } from './fileRequests';
import { createInterfaceRequests } from './interfaceFiles';
import { createKeyConfigRequests } from './keyConfigFiles';
import { createLutRequests } from './lutFiles';
import { createPackageRequests } from './packageFiles';
import { createPictureRequests } from './pictureFiles';
import { createProjectRequests } from './projectFiles';
import { createWallRequests } from './wallFiles';

export function createFileHandlers(host: FileHost) {
  // Named here to keep them out of `...disks`. A further disk handler that pages must not reach
  // has to be added to this list, or the spread below offers it to them.
  const { getListedDisks, initializeSystemDisks, refreshSystemDisksCache, saveUint8ArrayFile, ...disks } =
    createDiskRequests(host);
  return {
    requests: {
      ...createPackageRequests(host),
      ...createProjectRequests(host),
      ...createInterfaceRequests(host),
      ...createLutRequests(host),
      ...createWallRequests(host),
      ...createKeyConfigRequests(host),
      ...createPictureRequests(host),
      ...createDocumentRequests(host),
      ...disks,
    } satisfies FileRequests,
    /** The handlers that the bridge does not offer to pages. */
    unbridged: { initializeSystemDisks, refreshSystemDisksCache, saveUint8ArrayFile },
    getListedDisks,
  };
}
