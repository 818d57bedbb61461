import { access } from 'node:fs/promises';

/** Whether there is a file or folder. Its disk may take a minute to answer, and nothing else waits for that. */
export const isThere = (path: string): Promise<boolean> =>
  access(path).then(
    () => true,
    () => false,
  );
