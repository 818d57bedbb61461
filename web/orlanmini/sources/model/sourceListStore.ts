import { createStore, type StoreApi } from 'zustand/vanilla';
import type { GroupNode, SourceThumb } from './records';

export interface ListedSources {
  groups: readonly GroupNode[];
  /** The sources of all groups, by source key. */
  sources: ReadonlyMap<string, SourceThumb>;
}

/** What one source list shows. The page puts everything in anew for each change, and the list draws what is different. */
export type SourceListStore = StoreApi<ListedSources>;

export const createSourceListStore = (): SourceListStore =>
  createStore<ListedSources>(() => ({ groups: [], sources: new Map() }));
