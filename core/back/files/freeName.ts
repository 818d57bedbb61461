import { extname } from 'node:path';

/** Makes a file name of the operator's name for something, which may hold signs that no file name can have. */
export const toFileName = (name: string) =>
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what must not reach a file name
  name.replace(/[<>:"/\\|?*\u0000-\u001f]/g, '_');

/** Gives names that no earlier call has given: the second "Logo.bmp" becomes "Logo (2).bmp". */
export function createNameGiver(): (wanted: string) => string {
  const given = new Set<string>();
  return (wanted) => {
    const extension = extname(wanted);
    const stem = wanted.slice(0, wanted.length - extension.length);
    let name = wanted;
    // Capitals do not count, because most disks take "Logo" and "logo" for the same name.
    for (let count = 2; given.has(name.toLowerCase()); count++) name = `${stem} (${count})${extension}`;
    given.add(name.toLowerCase());
    return name;
  };
}
