export enum VersionOrder {
  less = -1,
  equal = 0,
  greater = 1,
  /** One of the texts is empty, so there is nothing to compare. */
  error = 2,
}

const DOTTED_NUMBER = /\d[\d.]*\d/;

/** Compares the first two parts of versions. When just one text has no dotted number, the answer is `less`. */
export function compareVersion(a = '', b = ''): VersionOrder {
  if (!a.trim() || !b.trim()) return VersionOrder.error;
  const [first, second] = [a, b].map((text) => DOTTED_NUMBER.exec(text)?.[0].split('.').map(Number));
  if (!first || !second) return first || second ? VersionOrder.less : VersionOrder.equal;
  const differenceAt = (part: number) => (first[part] ?? 0) - (second[part] ?? 0);
  return Math.sign(differenceAt(0) || differenceAt(1));
}
