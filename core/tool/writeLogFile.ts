/*
 * Turns requests into timestamped lines and writes them to a log file, strictly in the order of
 * the calls. The returned function hangs each request on the end of `queue`; `write` then picks
 * the file, creates its folder and writes. A failure comes back as code -1, not as a rejection.
 */
import { appendFile, mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { messageOf } from '../log';
import { isInside } from './isInside';

export interface LogFileRequest {
  filePath?: string;
  /** The path of the file, below the folder that `appType` names. */
  fileName?: string;
  textArray?: { msg: string }[];
  isClear?: boolean;
  appType?: string;
}

/** Writes plain log files for the pages. A request that names no file is added to the file of the one before. */
export function createWriteLogFile(getPath: (name: string) => string, now: () => number) {
  // Set only after a successful write, so a failed request does not redirect later ones that name
  // no file.
  let target: string | undefined;
  let queue: Promise<unknown> = Promise.resolve();

  async function write({ filePath, fileName, textArray, isClear, appType = 'documents' }: LogFileRequest) {
    const base = getPath(appType);
    if (fileName && !isInside(base, join(base, fileName))) throw new Error(`${fileName} lies outside its folder`);
    const named = fileName ? join(base, fileName) : filePath;
    const file = named || target || join(base, 'PageLog.log');

    const stamp = formatLocalTime(new Date(now()));
    const lines = (Array.isArray(textArray) ? textArray : []).map(({ msg }) => `${stamp} ${msg}\n`);
    await mkdir(dirname(file), { recursive: true });
    // Clearing needs a name in the request itself; without one `isClear` has no effect and the
    // lines are added.
    await (named && isClear ? writeFile : appendFile)(file, lines.join(''));
    target = file;
  }

  return function writeLogFile(request: LogFileRequest = {}): Promise<{ code: 0 | -1; msg: string }> {
    const result = queue
      .then(() => write(request))
      .then(
        () => ({ code: 0 as const, msg: 'success' }),
        (error) => ({ code: -1 as const, msg: messageOf(error) }),
      );
    // Errors have become values here, so a failed request does not hold up the next.
    queue = result;
    return result;
  };
}

function formatLocalTime(time: Date): string {
  // `toISOString` prints UTC, so the time is shifted first: at UTC+8 the offset is -480, which
  // adds eight hours.
  const shifted = new Date(time.getTime() - time.getTimezoneOffset() * 60_000);
  return shifted.toISOString().slice(0, 19).replace('T', ' ');
}
