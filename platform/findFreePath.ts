import { existsSync } from 'node:fs';
import { parse } from 'node:path';

/** The path, or one beside it with a number when a file lies there already. */
export function findFreePath(wanted: string): string {
  const { dir, name, ext } = parse(wanted);
  let path = wanted;
  for (let count = 2; existsSync(path); count++) path = `${dir}/${name} (${count})${ext}`;
  return path;
}
