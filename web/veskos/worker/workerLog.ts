import { type PostToPage, type WorkerLogLevel, WorkerMessageType } from './protocol';

export type AppLogger = (level: WorkerLogLevel, text: string) => void;

/** Making a formatter takes far longer than using one, and every key is logged. */
const LOCAL_TIME = new Intl.DateTimeFormat(undefined, { dateStyle: 'short', timeStyle: 'medium' });

/** The name is given, as the build shortens the names of classes. */
export const createAppLogger =
  (postToPage: PostToPage, name: string): AppLogger =>
  (type, text) =>
    postToPage({ type: WorkerMessageType.AppLogger, payload: { type, data: `[${name}]::${text}` } });

/** The lines of a command module tell their own time, for the page may write them much later. */
export const createModuleLogger =
  (postToPage: PostToPage, name: string): AppLogger =>
  (level, text) => {
    const now = new Date();
    createAppLogger(postToPage, `${name}][${LOCAL_TIME.format(now)} ${now.getMilliseconds()}`)(level, text);
  };

/** Starts an operation without waiting for it. Whatever it throws, now or later, ends in the log. */
export function runLogged(appLogger: AppLogger, subject: string | number, operation: () => unknown): void {
  const log = (error: unknown) => appLogger('error', `${subject} failed: ${(error as Error)?.stack ?? error}`);
  try {
    const outcome = operation();
    if (outcome instanceof Promise) outcome.catch(log);
  } catch (error) {
    log(error);
  }
}
