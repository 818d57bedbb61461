import type { AppenderFunction, AppenderModule } from 'log4js';

/** How long to wait before a file that has failed is opened again. */
const REOPEN_PAUSE_MS = 10_000;

/** Whether the file has taken the line that is being logged. A file that has failed does not ask for its text. */
let isTaken = false;

/** The usual layout of a line, which notes that the line is being written. */
export const NOTICED_LINE = {
  type: 'pattern',
  pattern: '[%d] [%p] %c - %m%x{noticed}',
  tokens: {
    noticed() {
      isTaken = true;
      return '';
    },
  },
};

type FindFile = (name: string) => AppenderFunction & { reopen(): void };

/**
 * Keeps a log file going, whose lines must have the layout above. The library gives a file up after one failed write,
 * as on a disk that is full for a moment, and all later lines would be lost until the next start.
 */
export const lastingFile: AppenderModule = {
  configure({ file }, _layouts, findAppender) {
    const append = (findAppender as unknown as FindFile)(file);
    let lastOpened = 0;
    return (event) => {
      isTaken = false;
      append(event);
      if (isTaken || Date.now() - lastOpened < REOPEN_PAUSE_MS) return;
      lastOpened = Date.now();
      append.reopen();
    };
  },
};
