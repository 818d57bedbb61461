import { useCallback, useSyncExternalStore } from 'react';
import type { Atom } from './atom';
import { afterBatch } from './changeBatch';

/** Gives a view the value of an atom. As with the stores, a view hears of a batch at its end. */
export function useAtomValue<Value>(atom: Atom<Value>): Value {
  const watch = useCallback((onChange: () => void) => atom.subscribe(() => afterBatch(onChange)), [atom]);
  return useSyncExternalStore(watch, atom.get);
}
