/**
 * Gives the entry after the present one, and after the last the first. Gives nothing if the present one is not in the
 * list, or is the only one.
 */
export function nextAfter<Entry>(list: readonly Entry[], present: Entry | undefined): Entry | undefined {
  const place = list.indexOf(present as Entry);
  const next = list[(place + 1) % list.length];
  return place < 0 || next === present ? undefined : next;
}
