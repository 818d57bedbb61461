import { access } from 'node:fs/promises';
import { parse } from 'node:path';

const isTaken = (path: string) =>
  access(path).then(
    () => true,
    () => false,
  );

/** The path, or one beside it with a number when a file lies there already. */
export async function findFreePath(wanted: string): Promise<string> {
  const { dir, name, ext } = parse(wanted);
  let path = wanted;
  for (let count = 2; await isTaken(path); count++) path = `${dir}/${name} (${count})${ext}`;
  return path;
}
