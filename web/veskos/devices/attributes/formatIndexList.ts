/** Writes the numbers of several parts in little room: "3", "3/5", or "3-7" for more. */
export function formatIndexList(numbers: readonly number[]): string {
  if (numbers.length === 0) return '-';
  return numbers.length <= 2 ? numbers.join('/') : `${numbers[0]}-${numbers.at(-1)}`;
}
