import { useState } from 'react';
import { isEqual, keepIfEqual } from '../../common/isEqual';

/** Gives the same item in each place for as long as it says the same. */
export function useSteady<Item>(items: readonly Item[]): readonly Item[] {
  const [steady, setSteady] = useState(items);
  if (isEqual(steady, items)) return steady;
  const next = items.map((item, at) => keepIfEqual(steady[at], item));
  setSteady(next);
  return next;
}
