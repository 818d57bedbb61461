import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { writeLog } from '../../core/writeLog';

/** Whether a request brings log lines. The threads of the pages have this address built in. */
export const isLogRequest = ({ method, url }: IncomingMessage) => method === 'POST' && url === '/shell-log';

/** Writes the log lines of a page's own threads, which have no bridge. Their page must not wait for them. */
export async function takeLogLines(request: IncomingMessage, response: ServerResponse): Promise<void> {
  try {
    writeLog(String(request.headers['x-log-level']), await text(request));
    response.writeHead(204).end();
  } catch {
    // The page has gone while it was sending its lines.
    response.destroy();
  }
}
