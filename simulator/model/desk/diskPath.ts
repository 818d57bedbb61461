import { isAbsolute } from 'node:path';
import { refuse } from '../Refusal';

/** The path in the form of this system. The console joins the names of a path with backslashes everywhere. */
export function toDiskPath(path: string): string {
  const slashed = path.replaceAll('\\', '/');
  return isAbsolute(slashed) ? slashed : refuse(`${path} is no absolute path`);
}

export const toConsolePath = (diskPath: string) => diskPath.replaceAll('/', '\\');
