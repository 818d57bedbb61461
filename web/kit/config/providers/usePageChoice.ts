import { useLayoutEffect, useState, useSyncExternalStore } from 'react';

export interface PageChoice<Value> {
  get(): Value;
  subscribe(listener: () => void): () => void;
  apply(value: Value, options: { isChoice: boolean }): void;
}

/**
 * Gives the page's theme or language. A given value is applied whenever it is a new one. Otherwise the result follows
 * every switch, from wherever it comes, so that no part of the page stays behind.
 */
export function usePageChoice<Value>(choice: PageChoice<Value>, given: Value | undefined, isChoice: boolean): Value {
  const current = useSyncExternalStore(choice.subscribe, choice.get);
  const [applied, setApplied] = useState<Value>();
  // This comes before the first paint, so that the page never flashes without colours.
  useLayoutEffect(() => {
    choice.apply(given ?? choice.get(), { isChoice });
    setApplied(given);
  }, [choice, given, isChoice]);
  return given !== undefined && given !== applied ? given : current;
}
