import { realpath } from 'node:fs/promises';
import { extname } from 'node:path';
import { serveRoute } from '../../../utils/staticResourceServer/shellRoutes';
import { SMART_SCREEN_IMAGE_EXTENSIONS } from '../../tool/folderContents';
import { isInside } from '../../tool/isInside';
import type { UDiskEntry } from './fileRequests';
import { toLocalPath } from './localPath';
import { getPictureType, readHead } from './pictureFiles';

interface Offer {
  extensions: readonly string[];
  /** The media type of a file. A file without one is not handed out. */
  readType(path: string): Promise<string | undefined>;
}

/**
 * What pages may read, by the start of the address at which they ask for it. The path of the file follows there,
 * encoded with `encodeURIComponent`.
 */
const OFFERS: Readonly<Record<string, Offer>> = {
  'disk-pictures': {
    extensions: SMART_SCREEN_IMAGE_EXTENSIONS,
    readType: async (path) => getPictureType((await readHead(path)).head),
  },
  'disk-cabinet-files': {
    extensions: ['.bcp', '.rcfgx', '.zip', '.rar', '.brf', '.vglcx'],
    readType: async () => 'application/octet-stream',
  },
};

/**
 * Hands out pictures and the files for cabinets on the disks that the operator can choose from, and nothing else of
 * this machine. A hardware console has no dialog in which a page could get them from the browser.
 */
export function serveDiskFiles(getListedDisks: () => readonly UDiskEntry[]): void {
  for (const [route, offer] of Object.entries(OFFERS)) {
    serveRoute(`/shell/${route}/`, (encoded) => find(encoded, getListedDisks(), offer));
  }
}

async function find(encoded: string, disks: readonly UDiskEntry[], { extensions, readType }: Offer) {
  // The real path is what counts, because a link on a disk may lead anywhere.
  const path = await realpath(toLocalPath(decodeURIComponent(encoded)));
  const roots = await Promise.all(disks.map((disk) => realpath(toLocalPath(disk.path)).catch(() => undefined)));
  const isListed = roots.some((root) => root !== undefined && isInside(root, path));
  const isOffered = isListed && extensions.includes(extname(path).toLowerCase());
  const type = isOffered ? await readType(path) : undefined;
  return type ? { type, path } : undefined;
}
