import { isAbsolute, relative, sep } from 'node:path';

/** Whether a path lies strictly below a folder. Links are not looked at. */
export function isInside(folder: string, path: string): boolean {
  const way = relative(folder, path);
  return way !== '' && way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way);
}
