const normalizePictureName = (name: string | undefined) => (name ?? '').trim().toLowerCase();

/** Gives the first numbered name that no item has, such as "Capture-2". */
export function makeUniqueName(items: readonly { name?: string }[], prefix: string, separator = '-'): string {
  const taken = new Set(items.map(({ name }) => normalizePictureName(name)));
  let number = 1;
  while (taken.has(normalizePictureName(`${prefix}${separator}${number}`))) number += 1;
  return `${prefix}${separator}${number}`;
}
