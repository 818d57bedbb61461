import type { StoreApi } from 'zustand/vanilla';

/** Calls back when one of the fields holds another value. Gives the function that ends it. */
export const watchFields = <State>(store: StoreApi<State>, fields: readonly (keyof State)[], onChange: () => void) =>
  store.subscribe((now, before) => {
    if (fields.some((field) => now[field] !== before[field])) onChange();
  });

/** Wakes nobody when every field holds its value already. */
export function writeChangedFields<State extends object>(store: StoreApi<State>, fields: Partial<State>): void {
  const state = store.getState();
  if ((Object.keys(fields) as (keyof State)[]).some((field) => fields[field] !== state[field])) store.setState(fields);
}
