import { isAbsolute } from 'node:path';
import { refuse } from '../Refusal';

/** The console joins the names of a path with backslashes on every system. */
export function toDiskPath(path: string): string {
  const slashed = path.replaceAll('\\', '/');
  return isAbsolute(slashed) ? slashed : refuse(`${path} is no absolute path`);
}

export const toConsolePath = (diskPath: string) => diskPath.replaceAll('/', '\\');
