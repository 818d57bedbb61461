import { useState } from 'react';

/**
 * The ticked entries of a list by their ids, and the function that changes them. Without a choice under way there are
 * none. An entry that another console deletes loses its tick for good, since the next new one may get its id.
 * `first` are ticked from the start.
 */
export function useTicks<Id extends number | string>(present: readonly Id[], first?: readonly Id[]) {
  const [ticked, tick] = useState(first);
  const remaining = ticked?.filter((id) => present.includes(id));
  if (ticked && ticked.length !== remaining?.length) tick(remaining);
  return [remaining, tick] as const;
}
