import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import { sendText } from '../../../utils/staticResourceServer/sendFile';
import { serveRoute } from '../../../utils/staticResourceServer/shellRoutes';
import { findOnDisks } from './diskPictures';
import type { UDiskEntry } from './fileRequests';

/** A page reads a file for cabinets by this address and the path, encoded with `encodeURIComponent`. */
export const DISK_CABINET_FILE_ROUTE = '/shell/disk-cabinet-files/';

const EXTENSIONS = ['.bcp', '.rcfgx', '.zip', '.rar', '.brf', '.vglcx'];

/**
 * Hands out the files for cabinets on the disks that the operator can choose from. A hardware console has no dialog in
 * which a page could get them from the browser.
 */
export function serveDiskCabinetFiles(getListedDisks: () => readonly UDiskEntry[]): void {
  serveRoute(DISK_CABINET_FILE_ROUTE, (encoded, response) => {
    send(encoded, getListedDisks(), response).catch(() => {
      if (!response.headersSent) sendText(response, 404, 'Not found');
      else response.destroy();
    });
  });
}

async function send(encoded: string, disks: readonly UDiskEntry[], response: ServerResponse): Promise<void> {
  const path = await findOnDisks(encoded, disks, EXTENSIONS);
  if (!path) throw new Error('No file for cabinets on a disk.');
  response.writeHead(200, {
    'Content-Type': 'application/octet-stream',
    'Content-Length': (await stat(path)).size,
    'Cache-Control': 'no-store',
    'X-Content-Type-Options': 'nosniff',
  });
  await pipeline(createReadStream(path), response);
}
