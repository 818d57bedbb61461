import { type PostToPage, type WorkerLogLevel, WorkerMessageType } from './protocol';

export type AppLogger = (level: WorkerLogLevel, text: string) => void;

/** The format of the time in the log. It is made only once, because that takes long and every key is logged. */
const LOCAL_TIME = new Intl.DateTimeFormat(undefined, { dateStyle: 'short', timeStyle: 'medium' });

/** Makes the log function of a class. The name is given as a text, because the build shortens the names of classes. */
export const createAppLogger =
  (postToPage: PostToPage, name: string): AppLogger =>
  (type, text) =>
    postToPage({ type: WorkerMessageType.AppLogger, payload: { type, data: `[${name}]::${text}` } });

/** Makes the log function of a command module. Its lines carry their own time, since the page writes them later. */
export const createModuleLogger =
  (postToPage: PostToPage, name: string): AppLogger =>
  (level, text) => {
    const now = new Date();
    createAppLogger(postToPage, `${name}][${LOCAL_TIME.format(now)} ${now.getMilliseconds()}`)(level, text);
  };

/** Starts an operation without waiting for it, and logs its errors, now or later. */
export function runLogged(appLogger: AppLogger, subject: string | number, operation: () => unknown): void {
  const log = (error: unknown) => appLogger('error', `${subject} failed: ${(error as Error)?.stack ?? error}`);
  try {
    const outcome = operation();
    if (outcome instanceof Promise) outcome.catch(log);
  } catch (error) {
    log(error);
  }
}
