import { createReadStream } from 'node:fs';
import { realpath } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { extname } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { isInside } from '../../../utils/isInside';
import { sendText } from '../../../utils/staticResourceServer/sendFile';
import { serveRoute } from '../../../utils/staticResourceServer/shellRoutes';
import { SMART_SCREEN_IMAGE_EXTENSIONS } from '../../tool/folderContents';
import type { UDiskEntry } from './fileRequests';
import { toLocalPath } from './localPath';
import { getPictureType, readHead } from './pictureFiles';

/** A page shows the picture at a path on a disk by this address and the path, encoded with `encodeURIComponent`. */
export const DISK_PICTURE_ROUTE = '/shell/disk-pictures/';

/** Hands out the pictures on the disks that the operator can choose from, and nothing else of this machine. */
export function serveDiskPictures(getListedDisks: () => readonly UDiskEntry[]): void {
  serveRoute(DISK_PICTURE_ROUTE, (encoded, response) => {
    send(encoded, getListedDisks(), response).catch(() => {
      if (!response.headersSent) sendText(response, 404, 'Not found');
      else response.destroy();
    });
  });
}

/** The real path of a file on one of these disks. Nothing when it lies elsewhere or is of another kind. */
export async function findOnDisks(
  encoded: string,
  disks: readonly UDiskEntry[],
  extensions: readonly string[],
): Promise<string | undefined> {
  // A link on a disk may lead anywhere.
  const path = await realpath(toLocalPath(decodeURIComponent(encoded)));
  const roots = await Promise.all(disks.map((disk) => realpath(toLocalPath(disk.path)).catch(() => undefined)));
  const isListed = roots.some((root) => root !== undefined && isInside(root, path));
  return isListed && extensions.includes(extname(path).toLowerCase()) ? path : undefined;
}

async function send(encoded: string, disks: readonly UDiskEntry[], response: ServerResponse): Promise<void> {
  const path = await findOnDisks(encoded, disks, SMART_SCREEN_IMAGE_EXTENSIONS);
  const type = path && getPictureType((await readHead(path)).head);
  if (!path || !type) throw new Error('No picture of a disk.');

  response.writeHead(200, {
    'Content-Type': type,
    'Cache-Control': 'no-store',
    'X-Content-Type-Options': 'nosniff',
  });
  await pipeline(createReadStream(path), response);
}
