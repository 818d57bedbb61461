/**
 * Sorts items by the place of their ids in a list. Those that the list does not name come last, in the order that they
 * had.
 */
export function sortByPlaceIn<Item, Id>(ids: readonly Id[], items: readonly Item[], idOf: (item: Item) => Id): Item[] {
  const places = new Map(ids.map((id, place) => [id, place]));
  const placeOf = (item: Item) => places.get(idOf(item)) ?? ids.length;
  return items.toSorted((a, b) => placeOf(a) - placeOf(b));
}
