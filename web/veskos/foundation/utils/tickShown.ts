/** Whether everything that a list shows is ticked. An empty list has nothing to tick. */
export const areAllTicked = <Id>(ticked: readonly Id[], shown: readonly Id[]) =>
  shown.length > 0 && shown.every((id) => ticked.includes(id));

/**
 * Ticks everything that a list shows, or removes all those ticks. Items that a search hides keep theirs, because nobody
 * expects them to be deleted with the rest.
 */
export function tickShown<Id>(ticked: readonly Id[], shown: readonly Id[]): Id[] {
  const hidden = ticked.filter((id) => !shown.includes(id));
  return areAllTicked(ticked, shown) ? hidden : [...hidden, ...shown];
}
