import { useState } from 'react';

export interface LiveState<State> {
  get(): State;
  set(next: State): void;
}

/**
 * Gives state whose newest value can be read before the next rendering. Fields need that: a key can move the focus, and
 * the blur then runs within the same event.
 */
export function useLiveState<State>(initial: State): [State, LiveState<State>] {
  const [rendered, render] = useState(initial);
  const [live] = useState(() => {
    let newest = initial;
    return {
      get: () => newest,
      set(next: State) {
        newest = next;
        render(next);
      },
    };
  });
  return [rendered, live];
}
