import type { StoreApi } from 'zustand/vanilla';

/** Calls back when one of the fields gets another value. Gives the function that ends this. */
export const watchFields = <State>(store: StoreApi<State>, fields: readonly (keyof State)[], onChange: () => void) =>
  store.subscribe((now, before) => {
    if (fields.some((field) => now[field] !== before[field])) onChange();
  });

/** Writes fields into a store. If they all have their values already, no subscriber is called. */
export function writeChangedFields<State extends object>(store: StoreApi<State>, fields: Partial<State>): void {
  const state = store.getState();
  if ((Object.keys(fields) as (keyof State)[]).some((field) => fields[field] !== state[field])) store.setState(fields);
}
