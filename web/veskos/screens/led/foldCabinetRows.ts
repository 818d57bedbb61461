/**
 * Splits a list of ports into rows of `length`. With the ports paired by halves, the second row is the backup of the
 * first, so each port of the first row also counts the cabinets of its backup, and those of them that hang on the wall.
 */
export function foldCabinetRows<Entry extends { cabinetNum: number; placedNum: number }>(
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
    placedNum: entry.placedNum + (second?.[at]?.placedNum ?? 0),
  }));
  return [folded, ...(second ? [second] : []), ...others];
}
