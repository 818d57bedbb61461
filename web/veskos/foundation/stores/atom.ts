import { createStore } from 'zustand/vanilla';

/** A page-wide cell that holds one value, which is always replaced whole. */
export interface Atom<Value> {
  readonly key: string;
  get(): Value;
  set(value: Value): void;
  subscribe(listener: (value: Value, previous: Value) => void): () => void;
}

export const STATE_KEY_PREFIX = 'vesko-';

export function createAtom<Value>(name: string, initial: Value): Atom<Value> {
  const { getState, setState, subscribe } = createStore<Value>(() => initial);
  return { key: STATE_KEY_PREFIX + name, get: getState, set: (value) => setState(() => value, true), subscribe };
}
