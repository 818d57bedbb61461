/** Whether everything that a list shows is ticked. An empty list has nothing to tick. */
export const areAllTicked = (ticked: readonly number[], shown: readonly number[]) =>
  shown.length > 0 && shown.every((id) => ticked.includes(id));

/**
 * Ticks all that a list shows, or takes all those ticks away. What a search hides stays as it is: nobody expects it to be
 * deleted with the rest.
 */
export function tickShown(ticked: readonly number[], shown: readonly number[]): number[] {
  const hidden = ticked.filter((id) => !shown.includes(id));
  return areAllTicked(ticked, shown) ? hidden : [...hidden, ...shown];
}
