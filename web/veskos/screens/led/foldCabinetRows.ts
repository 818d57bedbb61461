/**
 * Splits a list into rows of `length`. The entries of the first row count the cabinets of those below them too: with
 * the ports paired by halves, the second row stands by for the first.
 */
export function foldCabinetRows<Entry extends { cabinetNum: number }>(
  list: readonly Entry[],
  length: number,
): Entry[][] {
  const rows: Entry[][] = [];
  for (let at = 0; at < list.length && length > 0; at += length) rows.push(list.slice(at, at + length));
  const [first, second, ...others] = rows;
  if (!first) return [];
  const folded = first.map((entry, at) => ({
    ...entry,
    cabinetNum: entry.cabinetNum + (second?.[at]?.cabinetNum ?? 0),
  }));
  return [folded, ...(second ? [second] : []), ...others];
}
